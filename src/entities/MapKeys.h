#pragma once

#include "foundation/Vector.h"

#include <cstdint>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// A value in a map block that can't be read; costs this block only.
struct BadMapValue : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// The key/value block that an entity is made from, in the order of the map's text. Saves keep it, since a load makes
// the entity from it again.
class MapKeys {
public:
    using Pair = std::pair<std::string, std::string>;

    MapKeys() = default;
    explicit MapKeys(std::vector<Pair> pairs) : pairs(std::move(pairs)) {}

    // What the block says of a key, or else `usual`, as for a number of 0. All but texts throw a BadMapValue for what
    // they can't read.
    std::string_view Text(std::string_view key, std::string_view usual = {}) const;
    int32_t Int(std::string_view key, int32_t usual = 0) const;
    float Float(std::string_view key, float usual = 0) const;
    Vector3 Vector(std::string_view key, Vector3 usual = {}) const;

    bool IsEmpty() const { return pairs.empty(); }
    auto begin() const { return pairs.begin(); }
    auto end() const { return pairs.end(); }

private:
    template <class Value> Value Get(std::string_view key, Value usual) const;

    std::vector<Pair> pairs;
};

// A value as a block writes it.
void ReadMapValue(std::string_view text, int32_t& value);
void ReadMapValue(std::string_view text, float& value);
void ReadMapValue(std::string_view text, Vector3& value);
void ReadMapValue(std::string_view text, std::string& value);
BadMapValue BadValueOf(const MapKeys::Pair& pair, const BadMapValue& reason);

// Whether any kind of thing takes it from its block.
bool IsMapKey(std::string_view key);
