/*
 * These tests check volumes that act on a whole group of characters: an alarm, a territory border,
 * a danger area, a place that sends companions aside and a limit to pursuit. Each test builds a
 * small level from a list of entities, runs it or places the player by hand, and then reads
 * relations or positions. The player enters through one helper that resets and registers him, and
 * a second helper moves him later without that reset. Volumes take effect either because the
 * player touches them or because the test calls Use on them.
 */
#include "characters/markers/PlacesToGo.h"
#include "characters/quarrels/CharacterQuarrels.h"
#include "entities/Character.h"
#include "entities/Kinds.h"
#include "objects/triggers/GroupVolumes.h"
#include "player/PlayerEntity.h"
#include "support/KindLevel.h"
#include "world/CharacterRelations.h"
#include "world/EntityWorld.h"

#include <algorithm>
#include <cmath>
#include <gtest/gtest.h>

namespace {

// Puts the player somewhere and touches the triggers there at once, so the effect can be read
// without running a frame. The absolute bounds follow from the position and must be rewritten
// before the touch, or they would still describe the old place.
PlayerEntity& MovePlayer(KindLevel& level, Vector3 place) {
    PlayerEntity& player = level.Player();
    player.position = place;
    player.absBoundsMin = place + player.boundsMin;
    player.absBoundsMax = place + player.boundsMax;
    World().TouchTriggers(player);
    return player;
}

// Meant for the first entry only, because it resets the player before it moves him. Later moves go
// through MovePlayer, which keeps what he has gathered, such as his territory.
PlayerEntity& EnteringPlayer(KindLevel& level, Vector3 place) {
    level.Player().ResetForNewGame();
    level.Player().BeginLevel();
    Relations().Register(level.Player());
    return MovePlayer(level, place);
}

TEST(GroupVolumes, AlarmTurnsTheTeamAgainstTheIntruder) {
    KindLevel level(
        {{.kind = Kinds::Guard, .keys = {{"side", "2"}}, .origin = {0, 0, 30}},
         {.kind = Kinds::Bruiser, .keys = {{"side", "3"}}, .origin = {0, 100, 30}},
         {.kind = AlarmVolume::Kind, .keys = {{"side", "2"}}, .size = {64, 64, 64}, .origin = {400, 0, 0}}});
    level.RunSeconds(1);
    const PlayerEntity& player = EnteringPlayer(level, {400, 0, 30});
    // The guard shares side 2 with the alarm and must turn hostile. The bruiser is on side 3 and
    // must have no relation to the player at all, not merely a peaceful one.
    const Relation* relation = Relations().FindRelation(*level.FindCharacter(Kinds::Guard), player);
    ASSERT_TRUE(relation);
    EXPECT_EQ(relation->state, RelationState::Hostile);
    EXPECT_FALSE(Relations().FindRelation(*level.FindCharacter(Kinds::Bruiser), player));
}

TEST(GroupVolumes, BoundaryTellsWhoIsInATerritory) {
    KindLevel level({{.kind = Kinds::TerritoryBorder, .keys = {{"angle", "0"}}, .size = {64, 64, 64}}});
    const Entity& boundary = *level.Find(Kinds::TerritoryBorder);
    // Both places lie close to the same border, at x 20 and x -20. Only the first counts as
    // inside, so the angle of 0 decides which half is the territory.
    EXPECT_EQ(EnteringPlayer(level, {20, 0, 30}).territory.border, &boundary);
    EXPECT_FALSE(MovePlayer(level, {-20, 0, 30}).territory.border);
    EXPECT_EQ(level.Player().territory.side, 2);
    MovePlayer(level, {20, 0, 30}).BeginLevel();
    EXPECT_FALSE(level.Player().territory.border); // nobody's ground reaches into another map
}

// Also out of a fight.
TEST(GroupVolumes, DangerSendsPeopleAway) {
    KindLevel level({{.kind = Kinds::Guard, .keys = {{"side", "2"}}, .origin = {30, 0, 30}},
                     {.kind = DangerVolume::Kind, .size = {200, 200, 64}, .origin = {0, 0, 0}}});
    level.RunSeconds(1);
    Character& guard = *level.FindCharacter(Kinds::Guard);
    MakeHostile(guard, EnteringPlayer(level, {-300, 0, 30}));
    for (int i = 0; i < 20; ++i)
        level.Find(DangerVolume::Kind)->Use(nullptr, nullptr);
    level.RunSeconds(2);
    // The volume is 200 wide around the origin, so its edge lies 100 away on both axes. The guard
    // starts at x 30 and is outside once the larger of his two distances exceeds 100.
    EXPECT_GT(std::max(std::fabs(guard.position.x), std::fabs(guard.position.y)), 100);
}

// Not who passes below.
TEST(GroupVolumes, CompanionsInTheVolumeArePutAtItsTarget) {
    // At height 0 the companion at z 30 is in the volume and goes to x 300. At height 200 the
    // volume hangs above him and he must stay at x 0.
    for (const float height : {0.0f, 200.0f}) {
        KindLevel level({{.kind = Kinds::Guard, .origin = {0, 0, 30}},
                         {.kind = CompanionVolume::Kind,
                          .keys = {{"target", "aside"}},
                          .size = {200, 200, 64},
                          .origin = {0, 0, height}},
                         {.kind = Kinds::Marker, .keys = {{"label", "aside"}}, .origin = {300, 0, 30}}});
        level.RunSeconds(1);
        Character& companion = *level.FindCharacter(Kinds::Guard);
        companion.leader = &EnteringPlayer(level, {-300, 0, 30});
        level.Player().isPlayer = true;
        // The marker is where he was told to wait, so it has to move along with him.
        Entity& waitsAt = *World().Create<WaitMarker>();
        companion.orders.waitMarker = &waitsAt;
        level.Find(CompanionVolume::Kind)->Use(nullptr, nullptr);
        EXPECT_EQ(companion.position.x, height == 0 ? 300 : 0);
        EXPECT_EQ(waitsAt.position.x, companion.position.x) << "or he would go back";
    }
}

// And whoever has come out for it sets out.
TEST(GroupVolumes, PursuitLimitTurnsNobodyBackOnHisRound) {
    KindLevel level({{.kind = Kinds::Thug,
                      .options = {"hidden"},
                      .keys = {{"side", "2"}, {"target", "round"}},
                      .origin = {-200, 0, 30}},
                     {.kind = Kinds::PatrolPoint, .keys = {{"label", "round"}}, .origin = {300, 0, 30}},
                     {.kind = PursuitLimit::Kind,
                      .keys = {{"side", "2"}, {"temperament", "6"}},
                      .size = {64, 64, 64},
                      .origin = {0, 0, 0}}});
    level.RunSeconds(2);
    Character& thug = *level.FindCharacter(Kinds::Thug);
    // He starts hidden, and this use brings him out. His way from x -200 to x 300 leads through
    // the limit around x 0, which has his own side.
    thug.Use(nullptr, nullptr);
    level.RunSeconds(4.5f);
    // First he must have set out at all, 10 units being enough. Ten seconds later he must be past
    // x 200, well beyond the volume.
    EXPECT_GT(thug.position.x, -190);
    level.RunSeconds(10);
    EXPECT_GT(thug.position.x, 200);
}

} // namespace
