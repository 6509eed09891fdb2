/*
 * Checks the English text files against what the program can say: the voice categories give the
 * keys that must have words, and the sound catalogue gives the names of the trader's sounds. Both
 * comparisons run in both directions, so a missing text and a leftover one are both found. The
 * paths are relative, so the tests have to run from the folder that holds content.
 */
#include "assets/sounds/SoundEventCatalogue.h"
#include "world/speech/VoiceCategories.h"

#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

#include <algorithm>
#include <filesystem>
#include <fmt/format.h>
#include <fstream>
#include <set>
#include <string>

TEST(ShippedTexts, EveryVoiceLineHasItsWords) {
    std::ifstream file("content/sources/texts/en/voicelinetexts.json");
    nlohmann::json texts = nlohmann::json::parse(file);
    // Counts the entries that are accounted for, one per voice line and one per variant. Only when
    // it equals the size of the file is no entry left over.
    size_t lines = 0;
    for (const VoiceCategory& category : VoiceCategories()) {
        for (int32_t line = 0; line < category.Count(); ++line, ++lines) {
            const std::string key = category.TextKey(line);
            ASSERT_TRUE(texts.contains(key)) << key;
            std::string words = texts[key];
            // Words are counted as spaces plus one: "Come with me" has two spaces and so three
            // words.
            EXPECT_LE(std::ranges::count(words, ' ') + 1, category.id == Saying::PlayerIsKind ? 4 : 8) << words;
        }
    }
    for (const auto& text : texts.items()) {
        // A suffix that is absent gives npos, the largest value, so the minimum is the suffix that
        // comes first, or npos if there is neither. For "greet_1_chapter2" it cuts the key to
        // "greet_1".
        const size_t end = std::min(text.key().find("_chapter"), text.key().find("_or")); // instead of the usual words
        lines += end != std::string::npos && texts.contains(text.key().substr(0, end));
    }
    EXPECT_EQ(lines, texts.size());
}

TEST(ShippedTexts, EveryLineOfTheTraderHasItsWordsAndItsSound) {
    std::ifstream file("content/sources/texts/en/tradertexts.json");
    const nlohmann::json texts = nlohmann::json::parse(file);
    const auto& sounds = SoundEventCatalogue::EventsByName();
    for (const auto& [sound, event] : sounds)
        EXPECT_TRUE(!sound.starts_with("trader_") || texts.contains(sound)) << sound;
    // Without "_chapter" the position is npos, and substr then keeps the whole key.
    for (const auto& text : texts.items())
        EXPECT_TRUE(sounds.contains(text.key().substr(0, text.key().find("_chapter")))) << text.key();
}

// Of two with one name the last would be shown in both places.
TEST(ShippedTexts, NoNameIsGivenTwice) {
    for (const auto& entry : std::filesystem::directory_iterator("content/sources/texts/en")) {
        std::set<std::string> names;
        // Equal keys have to be caught while parsing, because the finished object holds each key
        // once. Returning true keeps the value in the result.
        const auto isNew = [&](int, nlohmann::json::parse_event_t event, nlohmann::json& value) {
            const bool isName = event == nlohmann::json::parse_event_t::key;
            EXPECT_TRUE(!isName || names.insert(value).second) << entry.path().filename() << ": " << value;
            return true;
        };
        std::ifstream file(entry.path());
        EXPECT_FALSE(nlohmann::json::parse(file, isNew).empty());
    }
}
