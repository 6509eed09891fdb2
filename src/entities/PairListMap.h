#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

// The key/value block that an entity was spawned from, in the order of the map's text. Saves keep it, since a load
// makes the entity from it again.
class PairListMap {
public:
    using Pair = std::pair<std::string, std::string>;

    PairListMap() = default;
    explicit PairListMap(std::vector<Pair> pairs) : pairs(std::move(pairs)) {}

    // Empty when the key is absent.
    std::string_view Get(std::string_view key) const {
        for (const Pair& pair : pairs)
            if (pair.first == key) return pair.second;
        return {};
    }
    bool IsEmpty() const { return pairs.empty(); }
    auto begin() const { return pairs.begin(); }
    auto end() const { return pairs.end(); }

private:
    std::vector<Pair> pairs;
};
