/*
 * Reads numbers strictly and does small work on text that knows only ASCII letters. The parsers
 * trim, drop one plus sign, hand the rest to std::from_chars and accept the result only if it used
 * up the whole text.
 */
#include "foundation/Numbers.h"

#include <algorithm>
#include <charconv>

namespace {

// One plus sign may stand before a number; std::from_chars takes only the minus.
std::string_view DropPlus(std::string_view text) {
    // A plus before a minus stays, so "+-5" fails later on.
    return text.size() > 1 && text[0] == '+' && text[1] != '-' ? text.substr(1) : text;
}

template <class Integer> std::optional<Integer> ParseInteger(std::string_view text) {
    text = DropPlus(Trim(text));
    Integer value;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // "12x" stops early and "99999999999" doesn't fit, so both give none, as does an empty text.
    if (error != std::errc() || end != text.data() + text.size()) return {};
    return value;
}

} // namespace

std::string_view Trim(std::string_view text) {
    constexpr std::string_view blanks = " \t\n\v\f\r";
    size_t first = text.find_first_not_of(blanks);
    if (first == text.npos) return {};
    return text.substr(first, text.find_last_not_of(blanks) - first + 1);
}

std::optional<float> ParseFloat(std::string_view text) {
    text = Trim(text);
    // Compared before the plus is dropped: "+Infinity" is refused because of its letters.
    if (text == "Infinity") return std::numeric_limits<float>::infinity();
    if (text == "-Infinity") return -std::numeric_limits<float>::infinity();
    if (text == "NaN") return std::numeric_limits<float>::quiet_NaN();
    text = DropPlus(text);
    // from_chars also reads names such as `inf`
    if (text.find_first_not_of("0123456789+-.,eE") != text.npos) return {};

    std::string digits;
    if (text.find(',') != text.npos) {
        size_t fraction = text.find_first_of(".eE");
        // Commas may stand only before the point or exponent, and not first: "1,234.5" reads as
        // 1234.5, while "1.2,3" and ",5" give none.
        if (text.front() == ',' || text.find(',', std::min(fraction, text.size())) != text.npos) return {};
        std::remove_copy(text.begin(), text.end(), std::back_inserter(digits), ',');
        // From here on text looks into digits, which therefore has to live until the parse is
        // done.
        text = digits;
    }
    float value;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc() || end != text.data() + text.size()) return {};
    return value;
}

std::optional<int32_t> ParseInt32(std::string_view text) {
    return ParseInteger<int32_t>(text);
}

std::optional<uint32_t> ParseUInt32(std::string_view text) {
    return ParseInteger<uint32_t>(text);
}

std::string ToLower(std::string_view text) {
    std::string lower(text);
    for (char& c : lower)
        if (c >= 'A' && c <= 'Z') c += 'a' - 'A';
    return lower;
}

std::string ToUpper(std::string_view text) {
    std::string upper(text);
    for (char& c : upper)
        if (c >= 'a' && c <= 'z') c -= 'a' - 'A';
    return upper;
}

void ReplaceAll(std::string& text, std::string_view old, std::string_view replacement) {
    // The search goes on behind the replacement, so turning "a" into "aa" comes to an end.
    for (size_t at = 0; (at = text.find(old, at)) != text.npos; at += replacement.size())
        text.replace(at, old.size(), replacement);
}
