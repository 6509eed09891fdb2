/*
 * Gives the player's answer straight to the story instead of going through a talk, then lets time
 * pass by the scripted player's hands. The outcome is read from the player's purse, the
 * bellringer's last line and the places of the two.
 */
#include "entities/Chapter.h"
#include "entities/Character.h"
#include "entities/CharacterNames.h"
#include "entities/PlayerRecord.h"
#include "entities/Storyteller.h"
#include "player/PlayerEntity.h"
#include "story/StoryVoices.h"
#include "support/player/PlayersBody.h"
#include "support/player/ScriptedPlayer.h"
#include "support/ShippedGame.h"
#include "world/CharacterRelations.h"

#include <gtest/gtest.h>

// The novice takes the player's money to the bellringers: he goes there, they come, and one of them thanks him.
TEST(Novice, PaysHisDebt) {
    if (!ShippedGame::IsBuilt()) GTEST_SKIP() << "`ninja playable` builds the levels";
    ShippedGame game("birch_1");
    ASSERT_TRUE(game.WaitFor("birch_1"));
    ScriptedPlayer player(game);
    player.hands.Wait(1);
    PlayerCharacter& payer = PlayersBody();
    Character* novice = Story().FindCharacter(Person::Aldous);
    Character* bellringer = Story().FindCharacter(Person::Maud);
    ASSERT_TRUE(novice && bellringer);
    payer.Record().carried.money = 10;
    Relations().CreateRecord(*novice, payer);
    Story().Now().HearAnswer(*novice, Question::Debt, TalkAnswer::Yes);
    // Checked before any time passes: the whole 10 must go with the answer itself.
    EXPECT_EQ(payer.Record().carried.money, 0);
    player.hands.Wait(20);
    // Only the latest line is kept, so she must not have said anything else since.
    EXPECT_EQ(bellringer->voice.lastLine.category, Saying::MaudGetsMoney.category);
    EXPECT_EQ(bellringer->voice.lastLine.index, Saying::MaudGetsMoney.first);
    EXPECT_LT(Distance(novice->position, bellringer->position), 256);
    // Taken after he has arrived, to tell standing from walking past.
    const Vector3 place = novice->position;
    player.hands.Wait(2);
    EXPECT_LT(Distance(novice->position, place), 8) << "he stands there";
}
