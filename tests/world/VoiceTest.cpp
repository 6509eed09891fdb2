/*
 * Checks what the voice line bank lets characters say and what it calls them. Several tests have a
 * character speak and then read which category and line were noted as the last one said. That
 * note, the level time and the chapter steer later choices, so tests move time on by hand between
 * lines. Two more tests check the table of lines itself.
 */
#include "assets/sounds/SoundEventCatalogue.h"
#include "engine/audio/AudioRuntime.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/HudEvent.h"
#include "entities/Kinds.h"
#include "entities/LevelRecord.h"
#include "entities/Sides.h"
#include "support/KindLevel.h"
#include "world/speech/Occasions.h"
#include "world/speech/VoiceLineBank.h"

#include <gtest/gtest.h>

#include <map>
#include <set>
#include <utility>

namespace {

TEST(Voices, TableIsWhole) {
    int32_t lines = 0;
    for (const VoiceCategory& category : VoiceCategories()) {
        lines += category.Count();
        for (int32_t line = 0; line < category.Count(); ++line)
            EXPECT_LE(category.AnswersTo(line).size(), 5u);
    }
    EXPECT_GE(lines, 1105);
}

TEST(Voices, NobodySpeaksWithTheVoiceOfAnother) {
    std::map<int32_t, float> pitches;
    for (const VoiceCategory& category : VoiceCategories())
        for (int32_t sound : category.sounds)
            EXPECT_TRUE(sound == SoundEventCatalogue::Silence ||
                        pitches.try_emplace(sound, category.pitch).first->second == category.pitch)
                << category.name;
}

class VoiceTest : public testing::Test {
protected:
    VoiceTest() : level({PlacedKind{.kind = Kinds::PlainPoint}}) {
        // Say refuses characters without health, so both need some.
        speaker.health = listener.health = 100;
        Level().levelTime = 100;
    }

    KindLevel level;
    VoiceLineBank bank;
    Character& speaker = level.AddCharacter({0, 0, 30});
    Character& listener = level.AddCharacter({50, 0, 30});
};

TEST_F(VoiceTest, NobodyRepeatsHimselfBeforeAllIsSaid) {
    std::set<int32_t> said;
    for (int i = 0; i < 10; ++i) {
        bank.Say(speaker, nullptr, Occasion::Attack.plain);
        EXPECT_EQ(speaker.voice.lastLine.category, Saying::Attack);
        said.insert(speaker.voice.lastLine.index);
        Level().levelTime += 1;
    }
    EXPECT_EQ(said.size(), 10u);
}

TEST_F(VoiceTest, AnswersFitWhatWasSaid) {
    constexpr int32_t haveHeardThat = 18, isThisAll = 16;
    const Lines chat = Occasion::Chat.plain;
    bank.Say(speaker, &listener, chat.Line(haveHeardThat));
    // Gets the whole chat group and picks the answer by what the other said last.
    bank.Say(listener, &speaker, chat);
    EXPECT_EQ(listener.voice.lastLine.index, isThisAll);
    Level().levelTime += 20; // nobody remembers
    bank.Say(listener, &speaker, chat);
    EXPECT_NE(listener.voice.lastLine.index, isThisAll);
}

TEST_F(VoiceTest, TheTravellerAnswersWhatHeIsTold) {
    level.PlacePlayer({100, 0, 30});
    Character& player = *Player();
    const auto answerTo = [&](int32_t line) {
        bank.Say(speaker, &player, Lines{Saying::OfSabo, line});
        Level().levelTime += 10; // he has read it
        bank.Say(player, &speaker, Occasion::PlayerIsKind);
        return player.voice.lastLine.index;
    };
    constexpr int32_t canIHelp = 19, meantNoHarm = 20, forgiveMe = 21;
    EXPECT_EQ(answerTo(1), canIHelp);
    const std::set<int32_t> excuses{answerTo(6), answerTo(7)};
    EXPECT_EQ(excuses, (std::set<int32_t>{meantNoHarm, forgiveMe}));
}

TEST_F(VoiceTest, TheDeadSayOnlyTheirLastLine) {
    speaker.health = 0;
    bank.Say(speaker, nullptr, Occasion::Death.plain);
    // At health 0 Say leaves the last line untouched. SayDeathLine goes past that rule, and its
    // line is filed under Pain.
    EXPECT_EQ(speaker.voice.lastLine.category, 0);
    bank.SayDeathLine(speaker, nullptr, Occasion::Death.plain);
    EXPECT_EQ(speaker.voice.lastLine.category, Saying::Pain);
}

TEST_F(VoiceTest, WhatIsSaidCloseByIsWrittenOut) {
    const Lines greeting{Saying::Greeting, 0, 1}; // shouts are heard from farther away
    engine::AudioRuntime::SetBank(engine::SoundBank(
        {{.id = SoundEventCatalogue::Entry(FindVoiceCategory(greeting.category)->sounds[greeting.first]),
          .recordings = {"greeting"}}}));
    level.PlacePlayer({100, 0, 30});
    int subtitles = 0;
    Game().hudEvents.Add([&](const HudEvent& event) { subtitles += std::holds_alternative<News::Subtitle>(event); });
    // Five seconds pass and the old voice is cleared, so an earlier greeting does not hinder the
    // next. Reading the count sets it back to 0. The limit lies between 440 and 460 units.
    const auto isRead = [&](float distance) {
        Level().levelTime += 5;
        Player()->position = speaker.position + Vector3{distance, 0, 0};
        speaker.sounds.voice = nullptr;
        bank.Say(speaker, nullptr, greeting);
        return std::exchange(subtitles, 0) > 0;
    };
    EXPECT_TRUE(isRead(100));
    EXPECT_TRUE(isRead(440)) << "the same once more";
    EXPECT_FALSE(isRead(460));
}

TEST_F(VoiceTest, TheNamelessAreCalledByWhatTheyAre) {
    speaker.side = 2;
    speaker.givenName = "Stranger";
    speaker.voice.set = VoiceSet::Plain;
    Level().chapter = 4;
    // The given name does not show here. Side 2 is a Raider in chapter 4, but a Soldier there
    // while enemiesOf is 5, and in chapter 5 even without that. A missing voice set wins over side
    // 0.
    EXPECT_EQ(VoiceLineBank::NameOf(speaker), "Raider");
    Level().enemiesOf = 5;
    EXPECT_EQ(VoiceLineBank::NameOf(speaker), "Soldier");
    Level().enemiesOf = 0;
    Level().chapter = 5;
    EXPECT_EQ(VoiceLineBank::NameOf(speaker), "Soldier");
    speaker.side = 0;
    EXPECT_EQ(VoiceLineBank::NameOf(speaker), "Templekeeper");
    speaker.voice.set = VoiceSet::None;
    EXPECT_EQ(VoiceLineBank::NameOf(speaker), "Beast");
}

TEST_F(VoiceTest, LastChapterHasOtherVoices) {
    Level().chapter = 6;
    speaker.voice.set = 2;
    bank.Say(speaker, nullptr, Occasion::Challenge.rough);
    EXPECT_EQ(speaker.voice.lastLine.category, Saying::FjordRoughChallenge);
    // The line came from another category, yet the bank has to answer for the group it was asked
    // for.
    EXPECT_GT(bank.GetLastPlayed(Occasion::Challenge.rough), 0);
}

} // namespace
