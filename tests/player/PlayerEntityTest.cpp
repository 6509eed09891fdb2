/*
 * Runs a whole player entity through falls, drowning, burning, death and the handling of keys,
 * sticks and mouse. The fixture puts him on a floor with pools and stairs around it, and its Run
 * gives him one command and one level step at a time, so that movement, damage and view go on
 * together. Tests of the controls feed devices of the input system instead and let PlayerInput
 * build the command, which changes the look angles of the player's record. The clock, the input
 * devices, the settings and the audio output are shared by the whole program, so tests that change
 * them take care what they leave behind.
 */
#include "player/PlayerEntity.h"
#include "assets/sounds/BodySounds.h"
#include "assets/sounds/SoundEventCatalogue.h"
#include "combat/damage/DamageTypes.h"
#include "engine/audio/AudioRuntime.h"
#include "engine/input/InputSystem.h"
#include "engine/Time.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/ItemIndex.h"
#include "entities/Kinds.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "game/saves/SettingsManager.h"
#include "menus/PlayerInput.h"
#include "support/KindLevel.h"
#include "support/SoundRecorder.h"
#include "world/collision/CollisionWorld.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

constexpr float Standing = 24.03125f; // origin above a floor

// Water 400 deep and shallow lava and slime lie apart from each other, so a test picks its hazard
// by where it puts him. The five stairs are boxes that overlap, each starting 32 further on and 16
// higher, up to 80.
MapSource PoolMap() {
    MapSource map;
    map.AddBox({-2048, -2048, -64}, {2048, 2048, 0}, "floor");
    map.AddBox({512, -512, 0}, {1024, 0, 400}, "water", ContentFlag::Water);
    map.AddBox({512, 512, 0}, {1024, 1024, 16}, "lava", ContentFlag::Lava);
    map.AddBox({-1024, 512, 0}, {-512, 1024, 16}, "slime", ContentFlag::Slime);
    for (int i = 0; i < 5; ++i)
        map.AddBox({128.0f + 32 * i, -256, 0}, {320, -128, 16.0f * (i + 1)}, "stairs");
    return map;
}

class PlayerInLevel : public testing::Test {
protected:
    PlayerInLevel() {
        player.ResetForNewGame();
        player.health = 100;
        PlaceAt({0, 0, Standing});
        player.BeginLevel();
        engine::Time::Advance(1.0 / 60);   // before the first frame all buttons count as pressed
        engine::InputSystem::BeginFrame(); // the mouse rests
    }

    void PlaceAt(Vector3 position) {
        player.position = position;
        // Stops him too, or the speed of the fall or walk before would go on at the new place.
        player.velocity = {};
        Collision().LinkEntity(player);
    }
    // One command and one step, sixty times a second.
    void Run(float seconds, UserCommand command = {}) {
        command.duration = 1.0f / 60;
        // Rounded, because a product such as 0.1f * 60 may miss the whole number by a hair, and
        // cutting it off could lose a step.
        for (int i = 0; i < std::lround(seconds * 60); ++i) {
            player.RunCommand(command);
            BoxLevel::RunSteps(1);
        }
    }

    BoxLevel level{PoolMap()};
    PlayerEntity& player = level.Player();
    PlayerRecord& record = player.Record();
};

} // namespace

TEST_F(PlayerInLevel, IsHurtByAFallAsHardAsItWas) {
    struct Case {
        float height;
        float damage; // at the easiest skill, of an impact of speed² / 10000 above 30
    };
    Game().SetSkill(0);
    // With a gravity of 800, speed² at the ground is 1600 times the height. That makes impacts of
    // 9.6, 24, 36.8 and 96, and the limit of 30 lies between the second and the third. The 1
    // stands for some damage, not for an amount.
    for (auto [height, damage] : {Case{60, 0}, {150, 0}, {230, 1}, {600, 1}}) {
        player.health = 100;
        PlaceAt({0, 0, Standing + height});
        Run(2);
        if (damage == 0) EXPECT_EQ(player.health, 100) << height;
        else EXPECT_LT(player.health, 100) << height;
    }
    player.health = 100;
    // He falls 200 units through the air to the surface at 400, and sinks from there.
    PlaceAt({768, -256, 600}); // water softens it
    Run(2);
    EXPECT_EQ(player.health, 100);
}

TEST_F(PlayerInLevel, DrownsAfterTwelveSecondsFasterAndFaster) {
    PlaceAt({768, -256, 100});
    Run(11.9f);
    EXPECT_EQ(player.health, 100);
    // 12.2 seconds in all, just past the twelve his breath lasts, so this holds the first blow
    // alone.
    Run(0.3f);
    const float first = 100 - player.health;
    EXPECT_GT(first, 0);
    Run(4); // in which some of the blows may count double
    // Four seconds of equal blows, one a second, would come to four times the first. More than
    // that shows that they grow or come closer together.
    EXPECT_GT(100 - first - player.health, 4 * first);
    PlaceAt({0, 0, Standing});
    Run(0.1f);
    // One breath gives him the full twelve seconds again, not just a part of them.
    EXPECT_NEAR(player.vitals.airUntil, Level().levelTime + 12, 0.02f);
}

// Not all at once, and he sees it.
TEST_F(PlayerInLevel, BurnsSteadilyInLavaAndSlime) {
    constexpr float skill = 0.35f; // of the damage
    Game().SetSkill(1);
    // After four seconds that is 0.35 * 5 * 4 = 7 points in lava and 14 in slime. A check after
    // each second would catch damage that comes in lumps.
    for (const auto& [place, perSecond] :
         {std::pair{Vector3{768, 768, Standing}, 5.0f}, {Vector3{-768, 768, Standing}, 10.0f}}) {
        player.health = 100;
        PlaceAt(place);
        float redness = 0;
        for (const int second : {1, 2, 3, 4}) {
            // One step at a time, to catch the strongest red even if it has faded by the end of
            // the second.
            for (int step = 0; step < 60; ++step) {
                Run(1.0f / 60);
                redness = std::max(redness, record.viewState.hurtBlend.a);
            }
            EXPECT_NEAR(100 - player.health, skill * perSecond * static_cast<float>(second), 0.3f);
        }
        EXPECT_GT(redness, 0);
    }
}

TEST_F(PlayerInLevel, KnowsWhenHeIsAboutToDie) {
    struct Case {
        Vector3 place;
        float health, seconds;
        bool isDoomed;
    };
    constexpr Vector3 highUp{0, 0, 1500}, aboveWater{768, -256, 1500}, inLava{768, 768, Standing};
    // After 0.3 seconds he falls at about 240, no faster than at the end of a jump, and after 0.6
    // at about 480. From 1500 the impact would be about 236 and from 300 about 44, which hurts but
    // doesn't kill.
    for (auto [place, health, seconds, isDoomed] : {Case{highUp, 68, 0.3f, false}, // it looks like a jump yet
                                                    {highUp, 68, 0.6f, true},
                                                    {aboveWater, 68, 0.6f, false},
                                                    {{0, 0, 300}, 68, 0.6f, false},
                                                    {inLava, 100, 0.1f, false},
                                                    {inLava, 20, 0.1f, true}}) {
        PlaceAt(place);
        player.health = health;
        Run(seconds);
        EXPECT_EQ(player.IsAboutToDie(), isDoomed) << place.x << ' ' << place.z << ' ' << seconds;
    }
}

// A game saved there would be a dying man's, however often it is loaded.
TEST(PlayerOverFire, IsAboutToDie) {
    // One blow of 80 would leave him 20 of his 100 points, so he is doomed by the blows that
    // follow it.
    KindLevel level({{.kind = Kinds::DamageVolume, .keys = {{"damage", "80"}}, .size = {256, 256, 16}}});
    PlayerEntity& player = level.Player();
    player.ResetForNewGame();
    player.health = 100;
    const Vector3 above = level.Find(Kinds::DamageVolume)->Middle() + Vector3{0, 0, 100};
    // No step runs in this test: the answer comes from his place alone, before anything has hurt
    // him.
    player.position = above;
    EXPECT_TRUE(player.IsAboutToDie());
    // The volume reaches 128 units from its middle, so 200 to the side he falls past it.
    player.position = above + Vector3{200, 0, 0};
    EXPECT_FALSE(player.IsAboutToDie());
}

// Before a flamethrower or in a fire he is hurt in every step.
TEST_F(PlayerInLevel, SeesTheFireThatBurnsHim) {
    auto recorder = std::make_unique<SoundRecorder>();
    // Taken before the move, which hands the recorder to the audio runtime and leaves the pointer
    // empty.
    const SoundRecorder& output = *recorder;
    engine::AudioRuntime::Reset(std::move(recorder));
    // The cry is the one sound in the bank, so output.sounds holds something just while he cries.
    engine::AudioRuntime::SetBank(engine::SoundBank(
        {{.id = SoundEventCatalogue::Entry(BodySound::PainWhenWell), .lengthMs = 500, .recordings = {"cry"}}}));
    int cries = 0;
    for (int step = 0; step < 120; ++step) {
        const bool wasCrying = !output.sounds.empty();
        // Set anew before each step, as a flame that stays on him would do.
        record.hits.fire = 4;
        Run(1.0f / 60);
        engine::AudioRuntime::Update(1.0f / 60);
        // Counts the moments when silence turns into a cry, not the steps he cries for. In two
        // seconds there are two, though he is hurt 120 times.
        cries += !wasCrying && !output.sounds.empty();
        // However long he burns, the red must not cover his view.
        EXPECT_LT(record.viewState.hurtBlend.a, 0.7f);
    }
    EXPECT_EQ(cries, 2);
    engine::AudioRuntime::Reset(nullptr);
}

TEST_F(PlayerInLevel, DiesOnceAndLosesEverything) {
    record.carried.inventory[ItemIndex::Bullets] = 50;
    player.health = 0;
    player.Die({}); // lava takes less than a point at once
    EXPECT_EQ(player.deathState, DeathState::Dead);
    EXPECT_EQ(record.carried.inventory[ItemIndex::Bullets], 0);
    EXPECT_GT(record.respawnTime, Level().levelTime);
    // A dead man doesn't walk: the key for forward is held for a second and he stays where he
    // fell.
    Run(1, {.forwardMove = 400});
    EXPECT_NEAR(player.position.x, 0, 0.1f);
    EXPECT_NEAR(record.viewState.viewAngles.x, -15, 0.1f) << "he has fallen over";
    const int32_t lying = player.frame;
    Run(0.1f);
    // The fall has played to its end and holds its last frame.
    EXPECT_EQ(player.frame, lying);
}

TEST_F(PlayerInLevel, WhoDiesAsHeLeavesGoesOnByAKeyInTheNextMap) {
    player.Die({});
    player.BeginLevel();
    // Dying sets a time in the future before which he can't go on. The new level must not keep him
    // waiting for it.
    EXPECT_LE(record.respawnTime, Level().levelTime);
}

// What a player does for ten seconds, as a row of keys, gives the same way at every frame rate.
TEST_F(PlayerInLevel, WalksTheSameWayAtEveryFrameRate) {
    struct Event {
        float time;
        const char* control;
        float value;
    };
    // In order of time, since the loop below goes through them once with a single pointer.
    constexpr Event events[] = {{0.5f, "w", 1}, {1.5f, "d", 1}, {2.0f, "space", 1}, {2.2f, "space", 0}, {3.0f, "d", 0},
                                {3.5f, "w", 0}, {4.0f, "s", 1}, {5.5f, "a", 1},     {6.5f, "s", 0},     {8.0f, "a", 0}};
    Vector3 end;
    // 60 has to come first, because its end is what the other rates are measured against.
    for (int rate : {60, 30, 144}) {
        PlaceAt({0, -192, Standing});
        PlayerInput input;
        const Event* next = std::begin(events);
        float owed = 0;
        for (int frame = 0; frame < 10 * rate; ++frame) {
            engine::Time::Advance(1.0 / rate);
            engine::InputSystem::BeginFrame();
            // An event falls due in the first frame at or after its time: half a second is frame
            // 30 at 60 a second, 15 at 30 and 72 at 144.
            for (; next != std::end(events) && next->time * rate <= frame; ++next) {
                engine::InputSystem::Feed(*engine::InputSystem::Keyboard().Find(next->control), next->value);
            }
            // Keeps the part of a step that is left over. At 144 frames a second each adds 0.4167,
            // so the first step comes in the third frame, at 1.25, and 0.25 is carried on.
            owed += 60.0f / rate;
            int steps = static_cast<int>(owed);
            owed -= static_cast<float>(steps);
            BoxLevel::RunSteps(steps);
            input.BuildUserCommand(player, 1.0f / rate, steps);
        }
        if (rate == 60) end = player.position;
        EXPECT_LT(Distance(player.position, end), 12) << rate;
    }
    // Without this a player who doesn't move at all would pass.
    EXPECT_GT(Distance(end, {0, -192, Standing}), 200);
}

namespace {

// How far sticks that are held like this turn the view, to the right and up.
Vector2 TurnBySticks(PlayerEntity& player, float seconds, std::initializer_list<std::pair<const char*, float>> sticks) {
    PlayerInput input;
    engine::InputDevice& gamepad = engine::InputSystem::ConnectGamepad("xbox");
    for (const auto& [axis, value] : sticks)
        engine::InputSystem::Feed(*gamepad.Find(axis), value);
    const Vector3 before = player.Record().lookAngles;
    // With no steps, so that the view turns and he stays where he is.
    for (int frame = 0; frame < std::lround(seconds * 60); ++frame)
        input.BuildUserCommand(player, 1.0f / 60, 0);
    const Vector3 turned = before - player.Record().lookAngles;
    // The next call connects a new gamepad, whose sticks are at rest.
    engine::InputSystem::Disconnect(gamepad);
    // Both angles shrink as he turns right or looks up, so the differences from before come out
    // positive.
    return {turned.y, turned.x};
}

} // namespace

TEST_F(PlayerInLevel, AStickAimsFinelyAndTurnsHimRoundInASecond) {
    EXPECT_GT(TurnBySticks(player, 1, {{"rightStick/x", 1}}).x, 180);
    const float sideways = TurnBySticks(player, 0.1f, {{"rightStick/x", 1}}).x;
    EXPECT_LT(TurnBySticks(player, 0.1f, {{"rightStick/y", 1}}).y, 0.6f * sideways);
    // Half the way on the stick gives less than a third of the turn, so the response is a curve
    // and leaves room for fine aiming.
    EXPECT_LT(TurnBySticks(player, 0.1f, {{"rightStick/x", 0.5f}}).x, 0.3f * sideways);
}

// Somebody stands a little to the right of where he looks.
TEST(AimingByStick, IsHelpedOnlyTowardsEnemiesAndWhileAStickMoves) {
    // 20 to the right at a distance of 200 is a little under six degrees off his view.
    KindLevel level({{.kind = Kinds::Bruiser, .keys = {{"side", "2"}}, .origin = {200, -20, 30}}});
    PlayerEntity& player = level.PlacePlayer({0, 0, 25}, ItemIndex::Pistol);
    Character& other = *level.FindCharacter(Kinds::Bruiser);
    engine::Time::Advance(1.0 / 60); // before the first frame all buttons count as pressed
    engine::InputSystem::BeginFrame();
    const auto turn = [&](std::initializer_list<std::pair<const char*, float>> sticks) {
        // Each try starts from the same view, or the help given in one would leave less to correct
        // in the next.
        player.Record().lookAngles = player.Record().viewState.viewAngles = {};
        return TurnBySticks(player, 0.1f, sticks).x;
    };
    EXPECT_EQ(turn({{"leftStick/y", 1}}), 0) << "he does nothing";
    const float away = turn({{"rightStick/x", -0.6f}});
    other.enemy = &player;
    EXPECT_GT(turn({{"leftStick/y", 1}}), 1);
    EXPECT_EQ(turn({}), 0);
    // Both numbers are negative, as he turns left. If he turns 10 degrees without help, he must
    // still manage more than 5 with it.
    EXPECT_LT(turn({{"rightStick/x", -0.6f}}), 0.5f * away) << "it never holds the view";
    player.Record().carried.weapon = nullptr;
    EXPECT_EQ(turn({{"leftStick/y", 1}}), 0);
}

TEST_F(PlayerInLevel, TheMouseTurnsHimAsFastAsItIsSet) {
    PlayerInput input;
    float turned[2];
    for (int i = 0; i < 2; ++i) {
        Settings().applied.controls.mouseSensitivity = i == 0 ? 1 : 0.5f;
        const float before = record.lookAngles.y;
        // Starts a new frame, so that the movement of the first round isn't counted again in the
        // second.
        engine::InputSystem::BeginFrame();
        engine::InputSystem::MoveMouse({100, 0});
        input.BuildUserCommand(player, 1.0f / 60, 1);
        turned[i] = before - record.lookAngles.y;
    }
    // The settings outlive this test, so the usual value goes back before the checks.
    Settings().applied.controls.mouseSensitivity = 1;
    // 100 units of the mouse make 20 degrees at a sensitivity of 1, and half of that at 0.5.
    EXPECT_NEAR(turned[0], 20, 0.1f);
    EXPECT_NEAR(turned[1], 10, 0.1f);
}

// The wheel goes down and up at once, and not each frame runs a step.
TEST_F(PlayerInLevel, JumpsWithAPressBetweenTwoSteps) {
    PlaceAt({0, 0, Standing});
    PlayerInput input;
    input.BuildUserCommand(player, 1.0f / 60, 1);
    // In the first frame the key goes down and up and no step runs. The press has to be kept for
    // the second, whose step makes the jump.
    for (int steps : {0, 1}) {
        engine::Time::Advance(1.0 / 144);
        if (steps == 0)
            for (float value : {1.0f, 0.0f})
                engine::InputSystem::Feed(*engine::InputSystem::Keyboard().Find("space"), value);
        input.BuildUserCommand(player, 1.0f / 144, steps);
    }
    EXPECT_GT(player.velocity.z, 200);
}

TEST_F(PlayerInLevel, SeesALiftGoEvenly) {
    const Vector3 before = player.position;
    player.renderSnapshot.origin = before;
    player.position.z -= 2; // it has taken him down in the last step
    player.UpdateView();
    player.RunCommand({.duration = StepSeconds});
    // The movement has to start from the height he was last drawn at, not from the lowered one, or
    // the view would drop two units at once.
    EXPECT_NEAR(record.prevMoveState.origin.z, before.z, 0.01f);
}
