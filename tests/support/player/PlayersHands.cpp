/*
 * Turns what the scripted player decides into input, and lets the game run on frame by frame. Once
 * he has a gamepad, his keys, looks, trigger, saves and loads go to it, and NextFrame hands the
 * events it has written to the game; without one they act on the game at once. The frame count
 * moves on in NextFrame alone, so a held key shows its effect when the caller lets frames pass.
 */
#include "support/player/PlayersHands.h"

#include "engine/input/InputSystem.h"
#include "entities/PlayerRecord.h"
#include "foundation/GameMath.h"
#include "game/flow/GameFlowController.h"
#include "player/CommandWords.h"
#include "player/PlayerCommands.h"
#include "player/PlayerEntity.h"
#include "support/player/PlayersBody.h"
#include "support/ShippedGame.h"
#include "world/collision/CollisionWorld.h"
#include "world/physics/Pose.h"

#include <cmath>
#include <string>

void PlayersHands::NextFrame() {
    // Set again before each frame, so that whichever body he has by now gets them.
    if (isInvulnerable && IsPlaying()) PlayersBody().stateFlags |= StateFlag::Invulnerable | StateFlag::Untargetable;
    if (gamepad) game.host.SetInput(gamepad->Write());
    game.Frames(1);
    ++frame;
}

void PlayersHands::Wait(float seconds) {
    // In cuts off fractions of a frame: 0.05 seconds are 3 frames, 0.01 seconds none.
    for (const int end = In(seconds); frame < end;)
        NextFrame();
}

void PlayersHands::Order(std::string_view line) {
    // What no button does still goes to the game as a command line.
    if (gamepad && gamepad->Order(line)) return;
    UserCommand command;
    Commands().Execute(PlayersBody(), command, line);
}

void PlayersHands::Wield(std::string_view weapon) {
    Order(std::string(CommandWord::Wield) + ' ' + std::string(weapon));
}

void PlayersHands::Hold(const char* key, bool isDown) {
    if (gamepad) gamepad->Hold(key, isDown);
    else ShippedGame::Hold(key, isDown);
}

void PlayersHands::Look(float pitch, float yaw) {
    if (gamepad) return gamepad->Look({pitch, yaw});
    PlayerRecord& record = PlayersBody().Record();
    record.lookAngles = record.viewState.viewAngles = {pitch, yaw, 0};
}

void PlayersHands::LookAt(Vector3 place) {
    const Vector2 angles = AnglesTo(place);
    Look(angles.x, angles.y);
}

Vector2 PlayersHands::AnglesTo(Vector3 place) {
    // Up is negative: a place 100 ahead of his eyes and 100 above them gives a pitch of -45.
    const Vector3 way = place - EyesOf(PlayersBody());
    return {GameMath::RadToDeg(-std::atan2(way.z, Length(Vector2(way)))),
            GameMath::YawToward(PlayersBody().position, place)};
}

void PlayersHands::FinishTurn() {
    if (gamepad) gamepad->FinishTurn();
}

void PlayersHands::HoldMouse(bool isDown) {
    if (gamepad) return gamepad->HoldTrigger(isDown);
    engine::InputSystem::Feed(*engine::InputSystem::Mouse().Find("left"), isDown ? 1 : 0);
}

void PlayersHands::LetGo() {
    for (const char* key : {"w", "a", "s", "d", "c", "space"})
        Hold(key, false);
    HoldMouse(false);
}

void PlayersHands::PutAt(Vector3 place) {
    PlayerEntity& body = PlayersBody();
    body.position = place;
    // Or he'd go on from there at his old speed.
    body.velocity = {};
    Collision().LinkEntity(body);
}

bool PlayersHands::MayTalkTo(const Character& person) const {
    return !gamepad || PlayersGamepad::IsAskedToTalkTo(person);
}

bool PlayersHands::Save(std::string_view name) {
    return gamepad ? gamepad->Save(name) : Flow().SaveToSlot(name);
}

bool PlayersHands::Load(std::string_view name) {
    return gamepad ? gamepad->Load(name) : Flow().LoadFromSlot(name);
}
