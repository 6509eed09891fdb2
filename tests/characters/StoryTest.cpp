/*
 * Plays scripted talks between the player and one character of the story, and checks the line
 * spoken, the money paid, the lock opened and the flags in the journal. The stage class sets up a
 * level with that speaker and a locked object, then offers two steps: greeting, which runs the
 * hook of the story, and answering, which needs a question left open by a greeting. Both share the
 * relation record between speaker and player, so it is created before the first greeting.
 */
#include "audio/VoiceLineBank.h"
#include "characters/decisions/EntityPairTable.h"
#include "game/MapDescriptor.h"
#include "game/Services.h"
#include "objects/story/CharacterNames.h"
#include "objects/story/StoryScripts.h"
#include "objects/story/StoryTalk.h"
#include "player/PlayerClient.h"
#include "player/PlayerEntity.h"
#include "support/KindLevel.h"

#include <gtest/gtest.h>

#include <fmt/format.h>

namespace {

// Somebody of the story, alone with the player.
class StoryStage {
public:
    // The chapter becomes part of the name of the lock, so chapter 2 gives "guide_lock_2".
    StoryStage(int32_t chapter, int32_t number, int32_t kind)
        : level({{.kind = kind, .keys = {{"name", std::string(CharacterNames::Key(number))}}, .origin = {0, 0, 30}},
                 {.kind = 35,
                  .keys = {{"targetname", fmt::format("guide_lock_{}", chapter)}, {"key", "-1"}},
                  .size = {64, 8, 96},
                  .origin = {300, 0, 0}}}) {
        Level().chapter = chapter;
        player.ResetForNewGame();
        player.BeginLevel();
        player.position = {100, 0, 25};
        Pairs().Register(player);
        Pairs().CreateRecord(speaker, player);
    }

    // What is said, as category/line; a free choice only as its category.
    std::string Greet(int32_t occasion = TalkOccasion::Greeting) {
        // Cleared so that a line from an earlier greeting is not taken for a new one.
        speaker.lastLine = {};
        speaker.actorState.talkPartner = &player;
        bool isAnswered = Story().RunTargetHook(speaker, player, occasion);
        Level().levelTime += 10;
        return isAnswered ? fmt::format("{}/{}", speaker.lastLine.category, speaker.lastLine.index) : "";
    }

    // The counter in the relation names the open question, and 0 means that there is none. The
    // assertion leaves only this method, so a test goes on after it fails.
    void Answer(int32_t answer) {
        int32_t question = Pairs().FindRelation(speaker, player)->counter;
        ASSERT_NE(question, 0) << "nothing was asked";
        Story().PlayerTalk(question, player, speaker, answer);
    }

    // The order of these members matters: the references below are bound from the level, so it has
    // to be built first.
    KindLevel level;
    PlayerEntity& player = level.Player();
    PlayerPersistent& carried = player.Client().persistent;
    Entity& speaker = *level.Find(level.Find(18) ? 18 : 22);
};

TEST(Story, GuideOpensHisDoorForMoney) {
    StoryStage stage(2, 18, 18);
    EXPECT_EQ(stage.speaker.characterId, 18);
    EXPECT_EQ(stage.Greet(), "25/17");
    EXPECT_EQ(stage.Greet().substr(0, 3), "25/"); // the offer
    // One coin short of the price: nothing is taken and the lock keeps its code of -1. With 30 he
    // pays 10, keeps 20, and the code becomes 0.
    stage.carried.money = 9;
    stage.Answer(1);
    stage.Greet();
    EXPECT_EQ(stage.carried.money, 9);
    EXPECT_EQ(stage.level.Find(35)->lockCode, -1);

    stage.carried.money = 30;
    // The refused answer used up the question, so he is greeted until he asks again.
    while (Pairs().FindRelation(stage.speaker, stage.player)->counter == 0)
        stage.Greet();
    stage.Answer(1);
    EXPECT_EQ(stage.Greet(), "25/10");
    EXPECT_EQ(stage.carried.money, 20);
    EXPECT_EQ(stage.level.Find(35)->lockCode, 0);
}

TEST(Story, FriendGivesItsKeyForACoin) {
    StoryStage stage(1, 3, 22);
    EXPECT_EQ(stage.Greet(), "22/4");
    stage.carried.money = 1;
    stage.Answer(1);
    EXPECT_EQ(stage.carried.money, 0);
    EXPECT_EQ(stage.Greet(), "22/7");
    EXPECT_EQ(stage.carried.inventory[42], 1);
    EXPECT_EQ(stage.Greet().substr(0, 3), "26/");
}

TEST(Story, FlagsOpenTheJournal) {
    StoryStage stage(3, 0, 18);
    Story().SetStoryFlag(stage.player, 0x800);
    auto journal = Story().GetVariantFlags();
    ASSERT_EQ(journal.size(), 9u);
    // The flag 0x800 makes the sixth of the nine entries the current one, while the first stays
    // unmarked.
    EXPECT_TRUE(journal[5].isCurrent);
    EXPECT_FALSE(journal[0].isCurrent);
    EXPECT_EQ(Level().levelCounterA, 255) << "the HUD shows it";
}

} // namespace
