#include "characters/decisions/EntityPairTable.h"
#include "entities/EntityWorld.h"
#include "game/flow/CompanionRecord.h"
#include "game/Services.h"
#include "player/PlayerClient.h"
#include "player/PlayerEntity.h"
#include "support/KindLevel.h"

#include <gtest/gtest.h>

namespace {

TEST(Companion, ComesAlongAndFollowsThePlayer) {
    KindLevel level({{.kind = 22, .keys = {{"team_bdz4bwt", "1"}, {"count", "3"}}, .origin = {0, 0, 30}},
                     {.kind = 41, .origin = {400, 0, 30}}});
    PlayerEntity& player = level.Player();
    player.ResetForNewGame();
    player.team = 1;
    player.BeginLevel();
    Pairs().Register(player);
    level.RunSeconds(0.5f);
    Entity& hired = *level.Find(22);
    hired.followTarget = &player;
    hired.health = 55;

    auto companions = World().PrepareLevelExit(false, false, player);
    ASSERT_EQ(companions[0], &hired);
    CompanionRecord record(hired);
    World().Free(hired);
    EXPECT_FALSE(level.Find(22));

    World().PlacePlayer("", player, {World().CreateFromCompanion(record)});
    Entity* companion = level.Find(22);
    ASSERT_TRUE(companion);
    EXPECT_EQ(companion->health, 55);
    EXPECT_EQ(companion->maxHealth, 200);
    EXPECT_EQ(companion->followTarget, &player);
    EXPECT_EQ(player.Client().persistent.followerCount, 1);
    const ActorRelation* relation = Pairs().FindRelation(*companion, player);
    ASSERT_TRUE(relation);
    EXPECT_EQ(relation->state, RelationState::Allied);
    EXPECT_TRUE(relation->flags & RelationFlag::FollowsPlayer);

    player.position = {-200, 0, 25};
    level.RunSeconds(5);
    EXPECT_LT(Distance(companion->position, player.position), 250);
}

} // namespace
