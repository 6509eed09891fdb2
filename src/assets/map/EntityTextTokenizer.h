#pragma once

#include <cstddef>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

using KeyValuePairs = std::vector<std::pair<std::string, std::string>>;

// Reads a map's entity text block by block: { "key" "value" ... }.
class EntityTextTokenizer {
public:
    explicit EntityTextTokenizer(std::span<const std::byte> text);

    // The next block's pairs in text order, keys in lower case; of a repeated key the last value. False when there is
    // no further block.
    bool ReadBlock(KeyValuePairs& pairs);
    bool HasMore() const { return hasMore; }

private:
    char NextCharacter();
    bool SkipToBlock();
    std::optional<std::string_view> ReadToken();

    std::string_view text;
    size_t position = 0;
    bool hasMore = false;
};
