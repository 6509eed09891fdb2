#include "engine/audio/AudioRuntime.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/Kinds.h"
#include "entities/KindTable.h"
#include "entities/LevelRecord.h"
#include "foundation/RandomNumbers.h"
#include "game/flow/GameFlowController.h"
#include "game/LevelInstance.h"
#include "game/saves/LevelSnapshot.h"
#include "objects/movers/Mover.h"
#include "player/PlayerEntity.h"
#include "story/films/Film.h"
#include "story/objectives/ObjectiveTracker.h"
#include "support/BuiltLevel.h"
#include "support/KindLevel.h"
#include "support/player/ScriptedPlayer.h"
#include "support/ShippedGame.h"
#include "support/SoundRecorder.h"
#include "world/EntitySearch.h"
#include "world/EntityWorld.h"
#include "world/Hint.h"

#include <fmt/format.h>
#include <fmt/ranges.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <set>
#include <string>
#include <vector>

namespace {

// What may be otherwise after a load. People, who may too, are sent away first: what they do depends on chance and on
// each other. Wounds, burns and what flies about belong to the moment, and saves leave them out.
struct Exception {
    int32_t kind;
    const char* reason;
};
constexpr Exception Exceptions[] = {
    {Kinds::Rat, "runs where chance sends it"},
    {Kinds::RatHole, "lets a rat out when chance finds a place that nobody sees"},
    {Kinds::Fish, "swims where chance sends it"},
    {Kinds::RepeatingTimer, "waits as long as chance tells it"},
    {Kinds::MeetingPoint, "begins the sound of its call anew"},
};

// All that one can tell of a level when time has passed in it.
struct LevelState {
    std::map<size_t, SaveRecordGroup> things; // by slot, those of the map
    std::vector<std::string> others;          // tasks, lights, and sounds that go on
};

bool Ends(const Entity& entity, const std::set<std::string, std::less<>>& endings) {
    return entity.kindId == Kinds::MapExit || dynamic_cast<const Film*>(&entity) || endings.contains(entity.label) ||
           endings.contains(entity.labels.target);
}

// The labels of all that leads out of the level or into a film.
std::set<std::string, std::less<>> FindEndings() {
    std::set<std::string, std::less<>> endings;
    for (size_t before = 1; before != endings.size();) {
        before = endings.size();
        for (const Entity* entity : ActiveEntities())
            if (!entity->label.empty() && Ends(*entity, endings)) endings.emplace(entity->label);
    }
    return endings;
}

// A wall used twice comes back, and kills whoever stands there.
bool StandsInWall(const Entity& entity) {
    const Vector3 apart = entity.position + (entity.boundsMin + entity.boundsMax) * 0.5f - Player()->position;
    const Vector3 reach = (entity.boundsMax - entity.boundsMin + Player()->boundsMax - Player()->boundsMin) * 0.5f;
    return entity.kindId == Kinds::SwitchableWall && std::fabs(apart.x) < reach.x && std::fabs(apart.y) < reach.y &&
           std::fabs(apart.z) < reach.z;
}

// Every `stride`-th thing that answers.
void UseAll(int32_t stride) {
    const auto endings = FindEndings();
    for (Entity* entity : ActiveEntities()) {
        if (!entity->answersUse || entity->slotIndex % stride != 0 || Ends(*entity, endings) || StandsInWall(*entity))
            continue;
        entity->interaction.flags |= InteractFlag::Used;
        entity->BeUsed(Player(), Player());
    }
}

void RunUntil(ShippedGame& game, int32_t step) {
    while (Level().stepCount < step && !testing::Test::HasFatalFailure())
        game.Frames(1);
}

// Two uses in a row, a step apart or not, let a mover rest where it was: how its last move went tells nothing.
void ForgetLastMoves() {
    for (Entity* entity : ActiveEntities()) {
        if (entity->thinkDueTime != 0) continue;
        entity->think = nullptr;
        if (auto* mover = dynamic_cast<Mover*>(entity)) {
            mover->movePlan.remainingDistance = 0;
            mover->movePlan.direction = {};
        }
    }
}

LevelState Describe(const SoundRecorder& heard) {
    ForgetLastMoves();
    const LevelSnapshot level(*Flow().Position().levels[Flow().Position().current.index]);
    LevelState state;
    for (size_t slot = 0; slot < level.groups.size(); ++slot) {
        if (!level.groups[slot].mapKeys || std::ranges::count(Exceptions, level.groups[slot].kindId, &Exception::kind))
            continue;
        SaveRecordGroup& thing = state.things[slot] = level.groups[slot];
        const Entity& entity = *World().GetEntity(static_cast<int32_t>(slot)); // what saves don't tell of it
        thing.AddRecord({.id = -1,
                         .ints = {static_cast<int32_t>(entity.collisionKind), entity.worldFlags & WorldFlag::Hidden,
                                  entity.answersUse, entity.sounds.loopEvent.IsSet()},
                         .floats = {entity.health},
                         .strings = {std::string(entity.interaction.prompt)}});
    }
    for (const std::string_view task : Hint::OpenTasks())
        state.others.emplace_back(task);
    state.others.push_back(
        fmt::format("objectives {:x} {:x}", Objectives().masks.activeMask, Objectives().masks.completedMask));
    for (const LightStyleSnapshot& style : level.lightStyles)
        state.others.push_back(fmt::format("light {}: {}", style.frame, fmt::join(style.values, " ")));
    for (const engine::HeardSound& sound : heard.sounds)
        if (sound.loops) state.others.push_back(sound.recording);
    return state;
}

// What is in no map is made anew by a load, and may have its turn a step earlier or later than before.
bool IsNear(float a, float b) {
    constexpr float most = 4;
    return std::fabs(a - b) < most;
}
bool AreNear(Vector3 a, Vector3 b) {
    return IsNear(Distance(a, b), 0);
}
bool AreAsFar(int32_t a, int32_t b) {
    return a == b || (std::abs(a - b) == 1 && std::min(a, b) > 1); // less is no frame, but says what it is or does
}
bool AreAlike(const EntitySaveRecord& a, const EntitySaveRecord& b) {
    return a.strings == b.strings && std::ranges::equal(a.ints, b.ints, AreAsFar) &&
           std::ranges::equal(a.floats, b.floats, IsNear) && std::ranges::equal(a.vectors, b.vectors, AreNear);
}

class Loads : public testing::TestWithParam<std::string> {};

} // namespace

// Half of all that can be used is under way when the game is saved, then all is used: with or without a load in
// between the level ends up the same.
TEST_P(Loads, ChangeNothing) {
    if (!ShippedGame::IsBuilt()) GTEST_SKIP() << "`ninja playable` builds the levels";
    ShippedGame game(GetParam());
    auto recorder = std::make_unique<SoundRecorder>();
    const SoundRecorder& heard = *recorder;
    engine::AudioRuntime::SetOutput(std::move(recorder));
    ASSERT_TRUE(game.WaitFor(GetParam()));
    ASSERT_TRUE(ScriptedPlayer(game).SitThroughFilms(90, true));
    for (Entity* entity : ActiveEntities())
        if (entity->IsActor()) World().Free(*entity);
    Player()->stateFlags |= StateFlag::Invulnerable;
    game.Frames(60);
    UseAll(2);
    game.Frames(90);

    const int32_t begin = Level().stepCount;
    ASSERT_TRUE(Flow().SaveToSlot("test"));
    LevelState ends[2];
    for (const bool loads : {false, true}) {
        if (loads) {
            ASSERT_TRUE(Flow().LoadFromSlot("test"));
            ASSERT_TRUE(game.WaitFor(GetParam()));
        }
        RunUntil(game, begin + 30);
        Random() = RandomNumbers(7);
        UseAll(1);
        RunUntil(game, begin + 12 * 60);
        ends[loads] = Describe(heard);
    }
    const auto& [before, after] = ends;
    for (const auto& [one, other] : {std::pair(&before, &after), std::pair(&after, &before)})
        for (const std::string& each : one->others)
            EXPECT_EQ(std::ranges::count(one->others, each), std::ranges::count(other->others, each)) << each;
    for (const auto& [slot, thing] : before.things) {
        const auto found = after.things.find(slot);
        if (found != after.things.end() && std::ranges::equal(thing.records, found->second.records, AreAlike)) continue;
        ADD_FAILURE() << FindKind(thing.kindId)->name << " in slot " << slot
                      << "\nwithout a load: " << KindLevel::Describe(thing)
                      << "\nwith one: " << (found == after.things.end() ? "gone" : KindLevel::Describe(found->second));
    }
    EXPECT_EQ(before.things.size(), after.things.size());
}
INSTANTIATE_TEST_SUITE_P(Levels, Loads, testing::ValuesIn(BuiltLevel::Names()),
                         [](const auto& map) { return map.param; });
GTEST_ALLOW_UNINSTANTIATED_PARAMETERIZED_TEST(Loads);
