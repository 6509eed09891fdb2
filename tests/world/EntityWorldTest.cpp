/*
 * Puts the table of entities under load and checks what has to hold all the same: saving and
 * loading a crowd, a table without a free slot, references to freed entities, damaged blocks,
 * relays in a circle and a team that loses its leader. Most levels are made from a list of
 * PlacedKind, and Crowd writes the long lists. The tests then act by label and target, and read
 * the result from the entities, their save records or the captured log.
 */
#include "world/EntityWorld.h"
#include "combat/damage/DamageTypes.h"
#include "entities/Entity.h"
#include "entities/EntityTable.h"
#include "entities/Kinds.h"
#include "entities/KindTable.h"
#include "foundation/Log.h"
#include "support/KindLevel.h"

#include <gtest/gtest.h>

namespace {

constexpr int32_t Relay = Kinds::Relay, Wall = Kinds::SwitchableWall, Barrel = Kinds::Barrel;

// So many entities of all kinds that a map can place, side by side in the room.
std::vector<PlacedKind> Crowd(size_t count) {
    // Crowd goes through the kinds by number, from RainVolume to this one and round again.
    // FindKind has to know each number in between, since its answer is dereferenced unasked.
    const int32_t lastKind = FindKindByName("hair_trigger")->kind;
    // The motor comes first and is the only one with a size. The others name the model "*1" in
    // their keys instead.
    std::vector<PlacedKind> crowd{{.kind = Kinds::Motor, .size = {64, 64, 96}}};
    for (int32_t kind = Kinds::RainVolume; crowd.size() < count;
         kind = kind == lastKind ? Kinds::RainVolume : kind + 1) {
        const KindRow& row = *FindKind(kind);
        if (!row.makers.fromBlock || kind == Kinds::WorldEntity) continue;
        const auto place = static_cast<int32_t>(crowd.size());
        // 32 stand in a row, 30 apart: place 0 is at x -465, place 31 at 465, and place 32 begins
        // the next row at y -435.
        const float x = static_cast<float>(place % 32) * 30 - 465, y = static_cast<float>(place / 32) * 30 - 465;
        crowd.push_back({.kind = kind,
                         .keys = {{"model", "*1"}, {"label", "crowd"}, {"damage", "10"}, {"map", "amber_1"}},
                         .origin = {x, y, 60}});
    }
    return crowd;
}

} // namespace

TEST(EntityWorld, ThousandBlocksLiveAMinuteAndComeBackEqual) {
    KindLevel level(Crowd(1000));
    EXPECT_GE(Entities().count, 1000);
    level.RunSeconds(60);

    const std::vector<SaveRecordGroup> saved = KindLevel::Save();
    KindLevel::Load(saved);
    // Saved once more after loading, so that records are compared with records and not with live
    // entities.
    const std::vector<SaveRecordGroup> restored = KindLevel::Save();
    ASSERT_GE(restored.size(), saved.size());
    int compared = 0;
    // Both lists are read at the same index, so each entity has to come back where it was.
    for (size_t slot = 0; slot < saved.size(); ++slot) {
        const KindRow* row = FindKind(saved[slot].kindId);
        if (!row || !row->makers.fromBlock) continue; // helpers come back with their owners
        SCOPED_TRACE(slot);
        EXPECT_EQ(KindLevel::Describe(restored[slot]), KindLevel::Describe(saved[slot]));
        ++compared;
    }
    // The loop skips what can't be made from a block. Without this line it could pass with nothing
    // compared.
    EXPECT_GT(compared, 500);
}

// Whatever happens when no slot is left, nothing breaks, and what is freed makes room again.
TEST(EntityWorld, FullTableStillFiresAndExplodes) {
    KindLevel level(Crowd(1500));
    const PlacedKind barrel{.kind = Barrel, .keys = {{"damage", "50"}, {"label", "crowd"}}, .origin = {0, 0, 300}};
    // Takes up the slots that the crowd has left, until Spawn gives back nothing.
    while (level.Spawn(barrel)) {
    }
    EXPECT_EQ(Entities().count, EntityTable::SlotCount);
    EXPECT_FALSE(World().Create(Kinds::DelayedUse));

    Entity trigger;
    trigger.labels.target = "crowd";
    // Sets off the crowd and the added barrels, which share its label, while no slot is free for
    // anything new.
    World().UseTargets(trigger, World().GetWorldEntity());
    level.Find(Barrel)->Die({});
    level.RunSeconds(2);
    // The table may still be full here, but the count must not run past its size. That room was
    // made is shown by the barrel below.
    EXPECT_LT(Entities().count, EntityTable::SlotCount + 1);
    EXPECT_TRUE(level.Spawn(barrel));
}

TEST(EntityWorld, FreedEntityCanBeReadWhileSomebodyNamesIt) {
    KindLevel level({{.kind = Relay, .keys = {{"label", "old"}}}});
    Entity* old = level.Find(Relay);
    const int32_t slot = old->slotIndex;
    EntityRef reference(old);
    World().Free(*old);
    EXPECT_FALSE(reference->isActive);
    EXPECT_FALSE(World().FindByLabel("old"));

    Entity* next = level.Spawn({.kind = Relay, .keys = {{"label", "new"}}});
    EXPECT_EQ(next->slotIndex, slot) << "the slot goes to the next one";
    level.RunSeconds(1);
    // The slot has a new owner by now, yet the reference still reads the old label. So a slot that
    // is used again must not overwrite an entity which is still referred to.
    EXPECT_EQ(reference->label, "old");
}

TEST(EntityWorld, DamagedValueCostsItsBlockOnly) {
    LogCapture log;
    KindLevel level({{.kind = Relay, .keys = {{"label", "first"}}},
                     {.kind = Relay, .keys = {{"label", "broken"}, {"delay", "soon"}}},
                     {.kind = Relay, .keys = {{"label", "last"}}}});
    EXPECT_TRUE(World().FindByLabel("first"));
    EXPECT_FALSE(World().FindByLabel("broken"));
    EXPECT_TRUE(World().FindByLabel("last"));
    // The log has to name the block, the key and the value, or nobody would find the place in the
    // map.
    EXPECT_TRUE(log.Contains("broken"));
    EXPECT_TRUE(log.Contains("delay"));
    EXPECT_TRUE(log.Contains("soon"));
}

// Every trace that meets nothing else names the world.
TEST(EntityWorld, StandsAlsoWithoutItsBlock) {
    BoxLevel level;
    LogCapture log;
    // A delay that is no number spoils the block of the world itself, and still there has to be a
    // world entity.
    constexpr std::string_view text = "{ \"classname\" \"world_entity\" \"delay\" \"soon\" }";
    World().SpawnMapEntities(std::as_bytes(std::span(text)));
    EXPECT_TRUE(log.Contains("soon"));
    Entity& crate = level.AddBox({0, 0, 60});
    // Toss lets the crate fall, so within the 60 steps it lands and has to name what it stands on.
    crate.moveKind = MoveKind::Toss;
    BoxLevel::RunSteps(60);
    EXPECT_EQ(crate.standingOn, World().GetWorldEntity());
}

// Relays that fire each other would never come to an end.
TEST(EntityWorld, CircleOfRelaysEnds) {
    KindLevel level({{.kind = Relay, .keys = {{"label", "a"}, {"target", "b"}}},
                     {.kind = Relay, .keys = {{"label", "b"}, {"target", "a"}}},
                     {.kind = Wall, .options = {"comes_and_goes"}, .keys = {{"label", "wall"}}, .size = {8, 8, 8}}});
    LogCapture log;
    level.Find(Relay)->BeUsed(nullptr, nullptr);
    // The circle is cut off with a single message, not one for each round. Its level doesn't
    // matter, so the three counts are added up.
    EXPECT_EQ(log.Count(LogLevel::Info) + log.Count(LogLevel::Warning) + log.Count(LogLevel::Error), 1);

    // Whatever cut off the circle must not outlast it: this second firing has to reach the wall.
    Entity trigger;
    trigger.labels.target = "wall";
    World().UseTargets(trigger, nullptr);
    EXPECT_EQ(level.Find(Wall)->collisionKind, CollisionKind::Brush) << "the next chain runs as ever";
}

TEST(EntityWorld, TeamGoesOnWithoutItsLeader) {
    KindLevel level(
        {{.kind = Kinds::SlidingDoor, .keys = {{"team", "pair"}}, .size = {64, 8, 96}},
         {.kind = Kinds::SlidingDoor, .keys = {{"team", "pair"}}, .size = {64, 8, 96}, .origin = {0, 64, 0}},
         {.kind = Kinds::SlidingDoor, .keys = {{"team", "pair"}}, .size = {64, 8, 96}, .origin = {0, 128, 0}}});
    Entity* leader = level.Find(Kinds::SlidingDoor);
    // Find goes on behind the entity it is given, so the doors come one after another, the leader
    // first.
    Entity* second = level.Find(Kinds::SlidingDoor, leader);
    Entity* third = level.Find(Kinds::SlidingDoor, second);
    EXPECT_EQ(third->team.leader, leader);
    World().Free(*leader);
    // The second door moves up: it is no follower any more, the third names it as leader, and its
    // link to the third stays.
    EXPECT_FALSE(second->stateFlags & StateFlag::TeamFollower);
    EXPECT_EQ(third->team.leader, second);
    EXPECT_EQ(second->team.next, third);
}
