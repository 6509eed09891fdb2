/*
 * Reads pairs of keys and values from a map's entity text, one block in braces at a time.
 * ReadBlock skips to the opening brace, then takes quoted tokens in twos until ReadToken gives
 * none. They share `position` and `hasMore`, so each call goes on where the last one stopped.
 * Tokens are views into the text, while the pairs hold copies.
 */
#include "assets/map/EntityTextTokenizer.h"

#include "foundation/ByteReader.h"
#include "foundation/Log.h"
#include "foundation/Numbers.h"

#include <algorithm>

namespace {

constexpr size_t TokenLimit = 1024;

// What only the level compiler needs.
bool IsDropped(std::string_view key) {
    return key.starts_with('_');
}

void Store(KeyValuePairs& pairs, std::string key, std::string_view value) {
    auto known = std::ranges::find(pairs, key, &KeyValuePairs::value_type::first);
    // Erased and appended again instead of overwritten, so a repeated key moves to the place of
    // its last value.
    if (known != pairs.end()) pairs.erase(known);
    pairs.emplace_back(std::move(key), value);
}

} // namespace

EntityTextTokenizer::EntityTextTokenizer(std::span<const std::byte> text)
    : text(TextIn(text)), hasMore(!text.empty()) {}

char EntityTextTokenizer::NextCharacter() {
    char character = text[position++];
    // Already false when the last character is handed out, so callers must still look at that one.
    // They may call this only while it is true.
    hasMore = position < text.size();
    return character;
}

bool EntityTextTokenizer::SkipToBlock() {
    while (hasMore) {
        char character = NextCharacter();
        if (character == '{') return true;
        if (character == '\n' || character == ' ') continue;
        // A stray last character, such as a closing zero, is passed over in silence. An earlier
        // one gives up all the text that follows.
        if (hasMore) LogWarning("the map's entity text can't be read from byte {} on", position - 1);
        hasMore = false;
    }
    return false;
}

// The text between the next two double quotes. A brace, the end of the text or an overlong token ends the block; there
// is no escaping.
std::optional<std::string_view> EntityTextTokenizer::ReadToken() {
    std::optional<size_t> start;
    while (hasMore) {
        char character = NextCharacter();
        // Only a closing brace may be the last character. Even a quote that would complete a token
        // counts as a text cut short.
        if (!hasMore) {
            if (character != '}') LogWarning("the map's entity text ends inside a block");
            return std::nullopt;
        }
        // This holds between quotes too, so no key or value can contain a brace.
        if (character == '{' || character == '}') return std::nullopt;
        if (character != '"') continue;
        if (!start) {
            start = position;
            continue;
        }
        // `position` is already past the closing quote. With a start of 5 and the quote at 7 it is
        // 8, and 8 - 1 - 5 gives 2 characters.
        std::string_view token = text.substr(*start, position - 1 - *start);
        if (token.size() < TokenLimit) return token;
        LogWarning("the map's entity text holds an overlong value before byte {}", position);
        return std::nullopt;
    }
    return std::nullopt;
}

bool EntityTextTokenizer::ReadBlock(KeyValuePairs& pairs) {
    pairs.clear();
    if (!SkipToBlock()) return false;
    while (auto key = ReadToken()) {
        auto value = ReadToken();
        // A key without a value is dropped, but the pairs before it stay and the block still
        // counts as read.
        if (!value) break;
        std::string name = ToLower(Trim(*key));
        // Decided only after the value is read; otherwise a dropped key's value would be taken for
        // the next key.
        if (!IsDropped(name)) Store(pairs, std::move(name), *value);
    }
    return true;
}
