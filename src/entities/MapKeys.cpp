/*
 * Reads typed values out of an entity's key/value block. Get finds the key, and the type of the
 * fallback picks the ReadMapValue overload. A BadMapValue from there knows only the reason, so Get
 * throws it anew with the key and its text.
 */
#include "entities/MapKeys.h"

#include "foundation/Numbers.h"

#include <algorithm>
#include <fmt/format.h>
#include <optional>

namespace {

template <class T> T Need(std::optional<T> value) {
    if (!value) throw BadMapValue("isn't a number that fits");
    return *value;
}

} // namespace

void ReadMapValue(std::string_view text, int32_t& value) {
    value = Need(ParseInt32(text));
}

void ReadMapValue(std::string_view text, float& value) {
    value = Need(ParseFloat(text));
}

void ReadMapValue(std::string_view text, Vector3& value) {
    for (int i = 0; i < 3; ++i) {
        size_t end = text.find(' ');
        value[i] = Need(ParseFloat(text.substr(0, end)));
        if (end == std::string_view::npos && i < 2) throw BadMapValue("needs three numbers");
        // After the last number end is npos, end + 1 wraps to 0 and nothing is removed. A fourth
        // number is ignored: "1 2 3 4" gives 1, 2, 3.
        text.remove_prefix(std::min(text.size(), end + 1));
    }
}

void ReadMapValue(std::string_view text, std::string& value) {
    value = text;
}

BadMapValue BadValueOf(const MapKeys::Pair& pair, const BadMapValue& reason) {
    return BadMapValue(fmt::format("\"{}\" \"{}\" {}", pair.first, pair.second, reason.what()));
}

// The view points into pairs or is the caller's fallback, so it must not outlive either.
std::string_view MapKeys::Text(std::string_view key, std::string_view usual) const {
    const auto found = std::ranges::find(pairs, key, &Pair::first);
    return found == pairs.end() ? usual : found->second;
}

template <class Value> Value MapKeys::Get(std::string_view key, Value usual) const {
    const auto found = std::ranges::find(pairs, key, &Pair::first);
    if (found == pairs.end()) return usual;
    try {
        ReadMapValue(found->second, usual);
    } catch (const BadMapValue& reason) {
        throw BadValueOf(*found, reason);
    }
    return usual;
}

int32_t MapKeys::Int(std::string_view key, int32_t usual) const {
    const int32_t written = Get(key, usual);
    // With a usual of 5, a written 0 gives 5: a block can't ask for 0 here.
    return written == 0 ? usual : written;
}

float MapKeys::Float(std::string_view key, float usual) const {
    const float written = Get(key, usual);
    return written == 0 ? usual : written;
}

Vector3 MapKeys::Vector(std::string_view key, Vector3 usual) const {
    return Get(key, usual);
}
