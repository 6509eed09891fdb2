#include "support/player/PlayersHands.h"

#include "engine/input/InputSystem.h"
#include "entities/PlayerRecord.h"
#include "foundation/GameMath.h"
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
    if (isInvulnerable && IsPlaying()) PlayersBody().stateFlags |= StateFlag::Invulnerable | StateFlag::Untargetable;
    game.Frames(1);
    ++frame;
}

void PlayersHands::Wait(float seconds) {
    for (const int end = In(seconds); frame < end;)
        NextFrame();
}

void PlayersHands::Order(std::string_view line) {
    UserCommand command;
    Commands().Execute(PlayersBody(), command, line);
}

void PlayersHands::Wield(std::string_view weapon) {
    Order(std::string(CommandWord::Wield) + ' ' + std::string(weapon));
}

void PlayersHands::Look(float pitch, float yaw) {
    PlayerRecord& record = PlayersBody().Record();
    record.lookAngles = record.viewState.viewAngles = {pitch, yaw, 0};
}

void PlayersHands::LookAt(Vector3 place) {
    const Vector3 way = place - EyesOf(PlayersBody());
    Look(GameMath::RadToDeg(-std::atan2(way.z, Length(Vector2(way)))),
         GameMath::YawToward(PlayersBody().position, place));
}

void PlayersHands::HoldMouse(bool isDown) {
    engine::InputSystem::Feed(*engine::InputSystem::Mouse().Find("left"), isDown ? 1 : 0);
}

void PlayersHands::LetGo() {
    for (const char* key : {"w", "a", "s", "d", "c", "space"})
        ShippedGame::Hold(key, false);
    HoldMouse(false);
}

void PlayersHands::PutAt(Vector3 place) {
    PlayerEntity& body = PlayersBody();
    body.position = place;
    body.velocity = {};
    Collision().LinkEntity(body);
}
