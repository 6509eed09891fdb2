#include "entities/Character.h"
#include "entities/Kinds.h"
#include "entities/LevelRecord.h"
#include "support/KindLevel.h"
#include "world/speech/Occasions.h"
#include "world/speech/VoiceLineBank.h"

#include <gtest/gtest.h>

#include <set>

namespace {

TEST(Voices, TableIsWhole) {
    int32_t lines = 0;
    for (int32_t id = 0; id <= LastVoiceCategory + 1; ++id)
        if (const VoiceCategory* category = FindVoiceCategory(id)) {
            lines += category->Count();
            for (int32_t line = 0; line < category->Count(); ++line)
                EXPECT_LE(category->AnswersTo(line).size(), 5u);
        }
    EXPECT_EQ(lines, 1105);
    EXPECT_FALSE(FindVoiceCategory(41));
}

class VoiceTest : public testing::Test {
protected:
    VoiceTest() : level({PlacedKind{.kind = Kinds::PlainPoint}}) {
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
        bank.SayLine(speaker, nullptr, 21, 0, 10);
        EXPECT_EQ(speaker.lastLine.category, 21);
        said.insert(speaker.lastLine.index);
        Level().levelTime += 1;
    }
    EXPECT_EQ(said.size(), 10u);
}

TEST_F(VoiceTest, AnswersFitWhatWasSaid) {
    bank.SayReply(speaker, &listener, 4, 18);
    bank.SayLine(listener, &speaker, 4, 0, 20);
    EXPECT_EQ(listener.lastLine.index, 16);
    Level().levelTime += 20; // nobody remembers
    bank.SayLine(listener, &speaker, 4, 0, 20);
    EXPECT_NE(listener.lastLine.index, 16);
}

TEST_F(VoiceTest, TheDeadSayOnlyTheirLastLine) {
    speaker.health = 0;
    bank.SayLine(speaker, nullptr, 27, 8, 2);
    EXPECT_EQ(speaker.lastLine.category, 0);
    bank.SayDeathLine(speaker, nullptr, {27, 8, 2});
    EXPECT_EQ(speaker.lastLine.category, 27);
}

TEST_F(VoiceTest, TheNamelessAreCalledByWhatTheyAre) {
    speaker.side = 2;
    speaker.givenName = "Stranger";
    Level().chapter = 5;
    EXPECT_EQ(VoiceLineBank::NameOf(speaker), "Soldier");
    speaker.side = 0;
    EXPECT_EQ(VoiceLineBank::NameOf(speaker), "Templekeeper");
    speaker.kindId = Kinds::Beast;
    EXPECT_EQ(VoiceLineBank::NameOf(speaker), "Beast");
}

TEST_F(VoiceTest, LastChapterHasOtherVoices) {
    Level().chapter = 6;
    speaker.voiceSet = 2;
    bank.SayReply(speaker, nullptr, 93, 0);
    EXPECT_EQ(speaker.lastLine.category, 111);
    EXPECT_GT(bank.GetLastPlayed(93, 0), 0);
}

} // namespace
