/*
 * Plays the game as a person would: it turns the view, holds keys and orders commands, and lets
 * the game run on through Frame. Time limits are counted in the frames that Frame adds up, not by
 * a clock. Use and Talk first bring him near with GoTo, then turn his view, wait a moment and give
 * the order. Keys stay down from frame to frame, so a method that presses them has to end with
 * LetGo or leave that to its caller.
 */
#include "support/ScriptedPlayer.h"

#include "assets/map/MapFormat.h"
#include "characters/quarrels/PlayerWeapon.h"
#include "engine/input/InputSystem.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "foundation/GameMath.h"
#include "game/flow/GameFlowController.h"
#include "player/CommandWords.h"
#include "player/PlayerCommands.h"
#include "player/PlayerEntity.h"
#include "support/ShippedGame.h"
#include "support/Surroundings.h"
#include "world/collision/CollisionWorld.h"
#include "world/physics/Pose.h"

#include <algorithm>
#include <cmath>
#include <utility>

int ScriptedPlayer::ToFrames(float seconds) {
    return static_cast<int>(seconds * FramesPerSecond);
}

void ScriptedPlayer::HoldMouse(bool isDown) {
    engine::InputSystem::Feed(*engine::InputSystem::Mouse().Find("left"), isDown ? 1 : 0);
}

PlayerEntity& ScriptedPlayer::Body() {
    return *LocalPlayer();
}

bool ScriptedPlayer::IsPlaying() {
    return ::IsPlaying() && !IsFilmRunning();
}

void ScriptedPlayer::Frame() {
    // Set anew before each frame, so that a body which came with another map or a loaded game has
    // the flags too. Body() may be called only while there is a player.
    if (isInvulnerable && ::IsPlaying()) Body().stateFlags |= StateFlag::Invulnerable | StateFlag::Untargetable;
    game.Frames(1);
    ++frame;
}

void ScriptedPlayer::Wait(float seconds) {
    for (int i = 0; i < ToFrames(seconds); ++i)
        Frame();
}

bool ScriptedPlayer::Save(const std::string& name) {
    posts[name] = post;
    return Flow().SaveToSlot(name);
}

bool ScriptedPlayer::StartOver(const std::string& save) {
    constexpr float patience = 60;
    LetGo();
    if (!Flow().LoadFromSlot(save)) return false;
    // The node, the fight and the list belong to the time before the load; only the post is
    // brought back, as Save noted it under this name.
    next = nullptr;
    ForgetFight();
    outOfReach.clear();
    post = posts[save];
    Wait(0.1f);
    return SitThroughFilms(patience, false);
}

void ScriptedPlayer::Order(std::string_view line) {
    UserCommand command;
    Commands().Execute(Body(), command, line);
}

void ScriptedPlayer::PutAt(Vector3 place) {
    Body().position = place;
    Body().velocity = {};
    // Tells the collision world about the move, which setting the position alone doesn't do.
    Collision().LinkEntity(Body());
    next = nullptr;
}

void ScriptedPlayer::Look(float pitch, float yaw) {
    PlayerRecord& record = Body().Record();
    record.lookAngles = record.viewState.viewAngles = {pitch, yaw, 0};
}

void ScriptedPlayer::LookAt(Vector3 place) {
    const Vector3 way = place - EyesOf(Body());
    // Looking up is a negative pitch: a place 100 units away and 100 above the eyes gives -45.
    Look(GameMath::RadToDeg(-std::atan2(way.z, Length(Vector2(way)))), GameMath::YawToward(Body().position, place));
}

void ScriptedPlayer::LetGo() {
    for (const char* key : {"w", "a", "s", "d", "c", "space"})
        ShippedGame::Hold(key, false);
    HoldMouse(false);
}

bool ScriptedPlayer::Use(Vector3 place) {
    constexpr float armsLength = 70, reach = 90, sameFloor = 150, patience = 60, shortPatience = 4, step = 40;
    constexpr Vector3 steps[] = {{}, {step, 0, 0}, {-step, 0, 0}, {0, step, 0}, {0, -step, 0}};
    const auto isWithin = [&](float far) { return Length(Vector2(place - Body().position)) < far; };
    // From 80 units away he is within reach already and tries only 4 seconds to get closer; from
    // 200 he gets the full 60. Either way GoTo stops within 50.
    if (!isWithin(armsLength)) GoTo(place, isWithin(reach) ? shortPatience : patience, armsLength - 20);
    if (!isWithin(reach) && isWithin(2 * reach)) WalkStraight(Vector2(place), 0.3f); // where no way is marked
    if (!isWithin(reach) || std::abs(place.z - Body().position.z) > sameFloor) return false;
    for (const Vector3 aside : steps) { // something may be between them
        if (aside != ZeroVector && HasFloorUpTo(place + aside)) WalkStraight(Vector2(place + aside), 1);
        if (UseAhead(place)) break;
    }
    return true; // when nothing answers, it may have been used before
}

// False when nothing there answers.
bool ScriptedPlayer::UseAhead(Vector3 place) {
    Wait(0.3f); // until he has come to a stand
    // A doorReadyTime still ahead would look like an answer below, so it has to pass before the
    // order is given.
    while (IsPlaying() && Level().doorReadyTime > Level().levelTime)
        Frame();
    LookAt(place);
    Wait(0.05f);
    Order(CommandWord::Interact);
    const bool isAnswered = Level().doorReadyTime > Level().levelTime;
    Wait(0.5f);
    return isAnswered || !IsPlaying();
}

void ScriptedPlayer::Strike(Vector3 place) {
    constexpr float reach = 45, atHand = 120;
    constexpr int duration = 2 * FramesPerSecond;
    if (IsPlayerWithGun(Body()) && Length(Vector2(place - Body().position)) < atHand) {
        Wield("pipe");
        Wait(1);
    }
    for (int i = 0; i < duration; ++i) {
        LookAt(place);
        HoldMouse(true);
        game.Hold("w", Length(Vector2(place - Body().position)) > reach);
        Frame();
    }
    LetGo();
}

bool ScriptedPlayer::Talk(std::string_view name, std::string_view word) {
    constexpr float patience = 60, arrival = 10;
    constexpr float distances[] = {140, 140, 110, 80, 70, 50}; // nearer when something is between them
    const CharacterRef partner(FindPerson(name));
    if (!partner) return false;
    const auto isReached = [&](float distance) {
        const TraceResult ahead =
            Collision().Trace(EyesOf(Body()), {}, {}, EyesOf(*partner), &Body(), ContentMask::Shot);
        // Being near isn't enough: the line between their eyes must meet the partner first, or the
        // next, shorter distance is tried.
        return Distance(partner->position, Body().position) < distance && ahead.entity == partner;
    };
    for (const float distance : distances) {
        if (!isReached(distance) && !GoTo(partner->position, patience, distance - arrival) && !IsPlaying())
            return false;
        if (isReached(distance)) break;
    }
    if (!isReached(distances[0])) return false;
    const auto waitFor = [&](float seconds, auto isReady) {
        for (int end = frame + ToFrames(seconds); IsPlaying() && frame < end && !isReady(); Frame()) {
        }
    };
    constexpr float pause = 2.2f, longestSpeech = 10, longestThought = 6;
    waitFor(longestSpeech,
            [&] { return Level().levelTime > std::max(partner->speechEndTime + pause, Body().speechEndTime); });
    LookAt(EyesOf(*partner));
    Wait(0.05f);
    // Taken before the order, so that only speech ending after it counts as an answer. Without one
    // the wait ends after 6 seconds, and Talk still returns true.
    const float asked = Level().levelTime;
    Order(word);
    waitFor(longestThought, [&] { return partner->speechEndTime > asked; });
    Wait(1);
    return true;
}

bool ScriptedPlayer::SitThroughFilms(float seconds, bool skips) {
    for (int end = frame + ToFrames(seconds); frame < end; Frame()) {
        if (IsPlaying()) return LetGo(), true;
        // Space is held only for a film within a running map; while no map is running the key is
        // released.
        ShippedGame::Hold("space", skips && ::IsPlaying());
    }
    return false;
}
