/*
 * Checks the entities that set off others by label, and those that hurt, make sounds or end the
 * level when touched or used. A test lists placed kinds with their options and text keys,
 * KindLevel builds a running level from them, and the test sets them off through StepInto, BeUsed
 * or BeTouched and lets simulated time pass. Where a firing has to be seen, its target is one
 * shared wall, whose solidity IsUp reads. Some tests save and load midway, to check that counts,
 * delays and switched sounds carry over.
 */
#include "entities/Character.h"
#include "entities/CharacterNames.h"
#include "entities/GameState.h"
#include "entities/ItemIndex.h"
#include "entities/Kinds.h"
#include "entities/LevelRecord.h"
#include "entities/MapFlags.h"
#include "entities/PlayerRecord.h"
#include "objects/triggers/FiringTriggers.h"
#include "objects/triggers/MapProgress.h"
#include "objects/triggers/SoundEmitter.h"
#include "player/PlayerEntity.h"
#include "support/KindLevel.h"
#include "world/EntityWorld.h"
#include "world/speech/CueScriptPlayer.h"

#include <fmt/format.h>
#include <fmt/ranges.h>
#include <gtest/gtest.h>

namespace {

constexpr int32_t Repeating = Kinds::RepeatingVolume, Once = Kinds::OneShotVolume, AtStart = LevelStart::Kind;

// A wall that shows by being solid whether its label has been fired.
const PlacedKind Wall{.kind = Kinds::SwitchableWall,
                      .options = {"comes_and_goes"},
                      .keys = {{"label", "wall"}},
                      .size = {8, 8, 8},
                      .origin = {400, 400, 0}};

// Needs the wall among the placed kinds, as the result of the search isn't checked for null. The
// wall starts out absent and each firing flips it, so two firings look like none: a test has to
// look in between.
bool IsUp(const KindLevel& level) {
    return level.Find(Kinds::SwitchableWall)->collisionKind == CollisionKind::Brush;
}

// Gives the player what the triggers ask for, and a body that StepInto can place. Each call sets
// the health back to 100, so a test that hurts him has to keep the reference instead of calling
// again.
Character& AlivePlayer(KindLevel& level) {
    Character& player = level.Player();
    player.isPlayer = true;
    player.health = 100;
    player.boundsMin = {-16, -16, -24};
    player.boundsMax = {16, 16, 32};
    return player;
}

// Moves the entity at once, without walking it there. The absolute bounds are brought in line
// before triggers are looked for: the player at height 30 reaches from 30 - 24 = 6 to 30 + 32 =
// 62.
void StepInto(Entity& entity, Vector3 place) {
    entity.position = place;
    entity.absBoundsMin = place + entity.boundsMin;
    entity.absBoundsMax = place + entity.boundsMax;
    World().TouchTriggers(entity);
}

} // namespace

TEST(Triggers, VolumeFiresAgainOnlyAfterItsWait) {
    KindLevel level({{.kind = Repeating, .keys = {{"target", "wall"}, {"wait", "0.5"}}, .size = {64, 64, 64}}, Wall});
    Character& player = AlivePlayer(level);
    StepInto(player, {0, 0, 30});
    EXPECT_TRUE(IsUp(level));
    // Only 0.2 of the 0.5 seconds have passed at the next touch, so it is ignored. After 0.4 more,
    // 0.6 in all, the volume fires again and flips the wall back.
    level.RunSeconds(0.2f);
    StepInto(player, {0, 0, 30});
    EXPECT_TRUE(IsUp(level));
    level.RunSeconds(0.4f);
    StepInto(player, {0, 0, 30});
    EXPECT_FALSE(IsUp(level));
}

TEST(Triggers, VolumesAskWhoIsInThem) {
    struct Case {
        std::vector<std::string_view> options;
        bool byPlayer, byCharacter;
    };
    // Without options a volume answers to the player and not to other characters. The first option
    // adds the characters, the second shuts out the player, and the two together leave just the
    // characters.
    for (const Case& c :
         {Case{{}, true, false}, Case{{"for_characters"}, true, true}, Case{{"not_for_player"}, false, false},
          Case{{"for_characters", "not_for_player"}, false, true}}) {
        SCOPED_TRACE(fmt::format("{}", fmt::join(c.options, " ")));
        KindLevel level(
            {{.kind = Repeating, .options = c.options, .keys = {{"target", "wall"}}, .size = {64, 64, 64}}, Wall});
        StepInto(AlivePlayer(level), {0, 0, 30});
        EXPECT_EQ(IsUp(level), c.byPlayer);
        // Gives the volume time to be ready again, or the player's firing could hide the
        // character's. The wall may be up or down by now, so it is the change from here on that
        // counts.
        level.RunSeconds(0.5f);
        const bool before = IsUp(level);
        // Placed 300 away, outside the volume, so that it is StepInto that brings him in.
        Character& character = level.AddCharacter({300, 0, 25});
        character.worldFlags |= WorldFlag::Actor;
        character.health = 100;
        StepInto(character, {0, 0, 30});
        EXPECT_EQ(IsUp(level) != before, c.byCharacter);
    }
}

TEST(Triggers, OnceVolumeIsGoneAfterItsFiring) {
    KindLevel level({{.kind = Once, .keys = {{"target", "wall"}}, .size = {64, 64, 64}}, Wall});
    StepInto(AlivePlayer(level), {0, 0, 30});
    // Leaves the world two steps to remove the volume before the search for it has to come back
    // empty.
    level.RunSteps(2);
    EXPECT_TRUE(IsUp(level));
    EXPECT_FALSE(level.Find(Once));
}

TEST(Triggers, VolumeMayWaitForWhoIsHurt) {
    KindLevel level({{.kind = Once, .keys = {{"target", "wall"}, {"health_below", "50"}}, .size = {64, 64, 64}}, Wall});
    Character& player = AlivePlayer(level);
    StepInto(player, {0, 0, 30});
    EXPECT_FALSE(IsUp(level));
    // One below the limit of 50. The touch at 100 was refused without using up the single firing,
    // or this one could do nothing.
    player.health = 49;
    StepInto(player, {0, 0, 30});
    EXPECT_TRUE(IsUp(level));
}

// Start of the level -> counter of two <- relay with a delay.
TEST(Triggers, ChainOfDelaysAndCountsSurvivesASave) {
    KindLevel level({{.kind = AtStart, .keys = {{"target", "counter"}}},
                     {.kind = Counter::Kind, .keys = {{"label", "counter"}, {"target", "relay"}, {"count", "0"}}},
                     {.kind = Kinds::Relay, .keys = {{"label", "relay"}, {"target", "wall"}, {"delay", "1"}}},
                     Wall});
    EXPECT_FALSE(level.Find(AtStart));
    level.RunSeconds(0.3f);
    // The start of the level has made one of the two uses, so one is left, and the save has to
    // keep that number.
    EXPECT_EQ(static_cast<Counter*>(level.Find(Counter::Kind))->UsesLeft(), 1);
    level.SaveAndLoad();
    // Looked up after the load, since a pointer from before it can't be relied on.
    Entity* counter = level.Find(Counter::Kind);
    ASSERT_TRUE(counter);
    counter->BeUsed(nullptr, &AlivePlayer(level));
    level.RunSeconds(0.5f);
    EXPECT_FALSE(IsUp(level));
    level.SaveAndLoad(); // while the relay waits
    // With the 0.5 seconds before the save this makes 1.1, just past the delay of 1. A relay that
    // began its wait anew at the load would still have 0.4 to go.
    level.RunSeconds(0.6f);
    EXPECT_TRUE(IsUp(level));
}

TEST(Triggers, ExitTakesOnlyTheLivingPlayer) {
    KindLevel level({{.kind = Kinds::MapExit, .keys = {{"map", "!birch_0"}}}});
    Entity* exit = level.Find(Kinds::MapExit);
    GameProgress& game = Game().progress;
    // Has to be a bit outside MapFlag::All, to show that the exit clears the flags of the chapter
    // and leaves the rest of the number alone.
    constexpr int32_t another = 0x100;
    game.mapFlags = MapFlag::All | another;
    // A use by nobody and a use by a box are both ignored; the exit becomes pending with the
    // living player below.
    exit->BeUsed(nullptr, nullptr);
    exit->BeUsed(nullptr, &level.AddBox({0, 0, 30}));
    EXPECT_FALSE(game.levelExitPending);
    exit->BeUsed(nullptr, &AlivePlayer(level));
    EXPECT_TRUE(game.levelExitPending);
    EXPECT_EQ(game.mapFlags, another) << "flags of the chapter end with it";
}

TEST(Triggers, ChapterFlagsReleaseTheirWatcher) {
    KindLevel level(
        {{.kind = FlagSetter::Kind, .options = {"crypt_seen"}},
         {.kind = FlagSetter::Kind, .options = {"riddle_read"}},
         {.kind = FlagWatcher::Kind, .options = {"crypt_seen", "riddle_read"}, .keys = {{"target", "wall"}}},
         Wall});
    // Finds the first setter, for "crypt_seen". It is gone after its use, so the same call further
    // down gets the one for "riddle_read".
    level.Find(FlagSetter::Kind)->BeUsed(nullptr, nullptr);
    // Long enough for the watcher to look, but one of its two flags is still missing and it has to
    // hold back. Once it has fired it removes itself.
    level.RunSeconds(1.1f);
    EXPECT_FALSE(IsUp(level));
    level.Find(FlagSetter::Kind)->BeUsed(nullptr, nullptr);
    level.RunSeconds(1.1f);
    EXPECT_TRUE(IsUp(level));
    EXPECT_FALSE(level.Find(FlagWatcher::Kind));
}

TEST(Triggers, KnockbackWearsTheGreaves) {
    KindLevel level(
        {{.kind = Kinds::KnockbackVolume, .keys = {{"damage", "12"}, {"cause", "lightning"}}, .size = {64, 64, 64}}});
    PlayerEntity& player = level.Player();
    player.ResetForNewGame();
    // Set after ResetForNewGame, so that the reset can't undo it.
    player.damageMode = DamageMode::Takes;
    for (const int32_t item : {ItemIndex::LeatherCap, ItemIndex::PaddedVest, ItemIndex::PaddedGreaves})
        player.Record().SetArmour(item, 50);
    for (int i = 0; i < 8; ++i) {
        // Touches him directly, so it doesn't matter where the blows have moved him.
        level.Find(Kinds::KnockbackVolume)->BeTouched(&player);
        level.RunSeconds(0.2f);
    }
    EXPECT_EQ(player.Record().GetArmour(ItemIndex::LeatherCap), 50);
    EXPECT_EQ(player.Record().GetArmour(ItemIndex::PaddedVest), 50);
    // The eight touches wear the greaves alone, while cap and vest keep their 50. How much is worn
    // off isn't fixed here, just that something is.
    EXPECT_LT(player.Record().GetArmour(ItemIndex::PaddedGreaves), 50);
}

TEST(Triggers, HurtVolumeHitsAtItsRhythm) {
    KindLevel level({{.kind = Kinds::DamageVolume, .keys = {{"damage", "7"}}, .size = {64, 64, 64}}});
    Entity& victim = level.AddBox({0, 0, 30});
    victim.health = 100;
    victim.damageMode = DamageMode::Takes;
    // The volume is touched at each of the 60 steps, which make up a second, and has to keep its
    // own rhythm of one hit in six: 10 * 7 = 70 off 100 leaves 30.
    for (int step = 0; step < 60; ++step) {
        World().TouchTriggers(victim);
        level.RunSteps(1);
    }
    EXPECT_EQ(victim.health, 30) << "ten hits in a second";
}

TEST(Triggers, SwitchedSoundsAreAfterALoadAsTheyWere) {
    KindLevel level({{.kind = Kinds::SoundEmitter, .options = {"loops"}, .keys = {{"sound", "lift_loop"}}},
                     {.kind = Kinds::SoundEmitter, .options = {"loops_when_used"}, .keys = {{"sound", "lift_loop"}}}});
    // Finds both emitters anew at each call, as it is asked again after a load. The second search
    // goes on from the first emitter, so the pair has the order of the list above.
    const auto sounding = [&] {
        const Entity* atOnce = level.Find(Kinds::SoundEmitter);
        const Entity* whenUsed = level.Find(Kinds::SoundEmitter, atOnce);
        return std::pair(atOnce->sounds.loopEvent.IsSet(), whenUsed->sounds.loopEvent.IsSet());
    };
    EXPECT_EQ(sounding(), std::pair(true, false));
    Entity* atOnce = level.Find(Kinds::SoundEmitter);
    // A use silences the first emitter and starts the second, so the save holds the reverse of
    // what their options give. A load that merely spawned them anew would bring back true and
    // false.
    atOnce->BeUsed(nullptr, nullptr);
    level.Find(Kinds::SoundEmitter, atOnce)->BeUsed(nullptr, nullptr);
    level.SaveAndLoad();
    EXPECT_EQ(sounding(), std::pair(false, true));
}

TEST(Triggers, RecordingsAreHeardEverywhere) {
    KindLevel level({{.kind = Kinds::SoundEmitter, .keys = {{"sound", "talk/coal_first.snd"}}},
                     {.kind = Kinds::SoundEmitter, .keys = {{"sound", "lift_loop.snd"}}}});
    // The cast holds because the entities passed in come from a search for this very kind.
    const auto reachOf = [](const Entity* emitter) { return static_cast<const SoundEmitter*>(emitter)->Reach(); };
    const Entity* recording = level.Find(Kinds::SoundEmitter);
    // A reach of 0 means no limit by distance. The two emitters differ in nothing but the name of
    // their sound, so it is the name that decides.
    EXPECT_EQ(reachOf(recording), 0);
    EXPECT_GT(reachOf(level.Find(Kinds::SoundEmitter, recording)), 0);
}

TEST(Triggers, TheDeadSayNothingInRecordings) {
    KindLevel level({{.kind = Kinds::SoundEmitter, .keys = {{"sound", "talk/coal_first.snd"}}},
                     {.kind = Kinds::Thug, .origin = {0, 0, 30}}});
    Character* speaker = level.FindCharacter(Kinds::Thug);
    // The lines are looked up once and asked three times, so each answer has to come from the
    // state of the level at that moment.
    const CueList* lines = CueScriptPlayer::FindLines(Kinds::SoundEmitter, "talk/coal_first.snd");
    EXPECT_FALSE(lines->IsOfTheDead()) << "he isn't here, and speaks over a wire";
    // Makes the thug the speaker of these lines. From here on his health counts: alive he is still
    // heard, and at 0 the lines are those of the dead.
    speaker->person = Person::Lune;
    EXPECT_FALSE(lines->IsOfTheDead());
    speaker->health = 0;
    EXPECT_TRUE(lines->IsOfTheDead());
}

TEST(Triggers, WorldTellsItsLevel) {
    KindLevel level({});
    // Spawned by hand into an empty level, so both values come from its keys: the text "3" arrives
    // in the level's record as a number, the sky as a name.
    level.Spawn({.kind = Kinds::WorldEntity, .keys = {{"chapter", "3"}, {"sky", "dusk"}}});
    EXPECT_EQ(Level().chapter, 3);
    EXPECT_EQ(Level().skyName, "dusk");
}
