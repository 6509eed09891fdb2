#include "world/speech/VoiceCategories.h"

#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

#include <algorithm>
#include <fmt/format.h>
#include <fstream>

TEST(ShippedTexts, EveryVoiceLineHasItsWords) {
    constexpr int32_t playersAnswers = 3;
    std::ifstream file("content/sources/texts/en/voicelinetexts.json");
    nlohmann::json texts = nlohmann::json::parse(file);
    size_t lines = 0;
    for (int32_t id = 1; id <= LastVoiceCategory; ++id) {
        const VoiceCategory* category = FindVoiceCategory(id);
        for (int32_t line = 0; category && line < category->Count(); ++line, ++lines) {
            std::string key = fmt::format("voice_{}_{}", id, line);
            ASSERT_TRUE(texts.contains(key)) << key;
            std::string words = texts[key];
            EXPECT_LE(std::ranges::count(words, ' ') + 1, id == playersAnswers ? 4 : 8) << words;
        }
    }
    EXPECT_EQ(lines, texts.size());
}
