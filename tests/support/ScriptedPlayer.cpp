#include "support/ScriptedPlayer.h"

#include "assets/map/MapFormat.h"
#include "characters/decisions/PlayerWeapon.h"
#include "engine/input/InputSystem.h"
#include "entities/CharacterNames.h"
#include "entities/Entity.h"
#include "entities/GameState.h"
#include "entities/MapDescriptor.h"
#include "entities/PlayerClient.h"
#include "foundation/GameMath.h"
#include "game/flow/GameFlowController.h"
#include "player/CommandWords.h"
#include "player/PlayerCommands.h"
#include "player/PlayerEntity.h"
#include "support/ShippedGame.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"
#include "world/navigation/NavigationGraph.h"
#include "world/physics/Pose.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

constexpr int FramesPerSecond = 60;

int ToFrames(float seconds) {
    return static_cast<int>(seconds * FramesPerSecond);
}

bool CanSee(Vector3 eye, Vector3 place, const Entity* target = nullptr) {
    const TraceResult sight = Collision().Trace(eye, {}, {}, place, &ScriptedPlayer::Body(), ContentMask::Solid);
    return sight.fraction == 1 || (target && sight.entity == target);
}

void HoldMouse(bool isDown) {
    engine::InputSystem::Feed(*engine::InputSystem::Mouse().Find("left"), isDown ? 1 : 0);
}

template <class Fits> Entity* FindEntity(Fits fits) {
    for (int32_t slot = 2; slot < World().GetEntityCount(); ++slot) {
        Entity* entity = World().GetEntity(slot);
        if (entity && entity->isActive && fits(*entity)) return entity;
    }
    return nullptr;
}

} // namespace

PlayerEntity& ScriptedPlayer::Body() {
    return *LocalPlayer();
}

bool ScriptedPlayer::IsPlaying() {
    return ::IsPlaying() && !Body().Client().inSequence;
}

void ScriptedPlayer::Frame() {
    if (isInvulnerable && ::IsPlaying()) Body().stateFlags |= StateFlag::Invulnerable | StateFlag::Untargetable;
    game.Frames(1);
    ++frame;
}

void ScriptedPlayer::Wait(float seconds) {
    for (int i = 0; i < ToFrames(seconds); ++i)
        Frame();
}

void ScriptedPlayer::Shoot(float seconds) {
    HoldMouse(true);
    Wait(seconds);
    HoldMouse(false);
}

void ScriptedPlayer::Order(std::string_view line) {
    UserCommand command;
    Commands().Execute(Body(), command, line);
}

void ScriptedPlayer::PutAt(Vector3 place) {
    Body().position = place;
    Body().velocity = {};
    Collision().LinkEntity(Body());
    next = nullptr;
}

void ScriptedPlayer::Look(float pitch, float yaw) {
    PlayerClient& client = Body().Client();
    client.lookAngles = client.viewState.viewAngles = {pitch, yaw, 0};
}

void ScriptedPlayer::LookAt(Vector3 place) {
    const Vector3 way = place - EyesOf(Body());
    Look(GameMath::RadToDeg(-std::atan2(way.z, Length(Vector2(way)))), GameMath::YawToward(Body().position, place));
}

void ScriptedPlayer::LetGo() {
    for (const char* key : {"w", "a", "s", "d", "c", "space"})
        ShippedGame::Hold(key, false);
    HoldMouse(false);
}

bool ScriptedPlayer::GoTo(Vector3 place, float seconds, float near) {
    constexpr float sameFloor = 80;
    const std::string map = Level().mapName;
    SetOut(place);
    for (int end = frame + ToFrames(seconds); last && frame < end; Frame()) {
        if (!::IsPlaying() || Level().mapName != map || Body().health < 1) break;
        if (!IsPlaying() || Fight()) continue;
        const Vector3 way = place - Body().position;
        if (Length(Vector2(way)) < near && std::abs(way.z) < sameFloor) return LetGo(), true;
        Steer();
    }
    LetGo();
    return false;
}

bool ScriptedPlayer::WalkStraight(Vector2 place, float seconds) {
    constexpr float near = 20, upward = -45;
    const std::string map = Level().mapName;
    for (int end = frame + ToFrames(seconds); frame < end; Frame()) {
        if (!IsPlaying() || Level().mapName != map || Length(place - Vector2(Body().position)) < near)
            return LetGo(), true;
        const bool swims = Body().liquidLevel > 0;
        Look(swims ? upward : 0, GameMath::YawToward(Body().position, {place.x, place.y, 0}));
        game.Hold("w", true);
        game.Hold("space", swims);
    }
    LetGo();
    return false;
}

bool ScriptedPlayer::LeapTo(Vector3 place, float seconds) {
    constexpr float near = 20, edge = 16, sameFloor = 40;
    for (int end = frame + ToFrames(seconds); frame < end && IsPlaying() && Body().health >= 1; Frame()) {
        const Vector3 way = place - Body().position;
        const bool isThere = Length(Vector2(way)) < near;
        if (isThere && Body().standingOn) return LetGo(), std::abs(way.z) < sameFloor;
        Look(0, GameMath::YawToward(Body().position, place));
        game.Hold("w", !isThere);
        game.Hold("space", !isThere && !HasFloor(edge, 0));
    }
    LetGo();
    return false;
}

bool ScriptedPlayer::SwimTo(Vector3 place, float seconds) {
    constexpr float near = 24;
    for (int end = frame + ToFrames(seconds); frame < end && IsPlaying() && Body().health >= 1; Frame()) {
        if (Distance(Body().position, place) < near) return LetGo(), true;
        LookAt(place);
        game.Hold("w", true);
        game.Hold("space", place.z > Body().position.z);
    }
    LetGo();
    return false;
}

bool ScriptedPlayer::CrawlTo(Vector3 place, float seconds) {
    ShippedGame::Hold("c", true);
    WalkStraight(Vector2(place), seconds);
    return Length(Vector2(place - Body().position)) < 24;
}

bool ScriptedPlayer::TravelTo(const std::string& map, float seconds) {
    const Entity* exit =
        FindEntity([&](const Entity& entity) { return entity.targetMapName.find(map) != std::string::npos; });
    if (!exit) return false;
    const std::string level = map.substr(0, map.find('$'));
    SetOut(exit->position);
    for (int end = frame + ToFrames(seconds); last && frame < end; Frame()) {
        if (!IsPlaying()) {
            LetGo();
        } else if (Level().mapName == level) {
            return LetGo(), true;
        } else if (Body().health < 1) {
            break;
        } else if (!Fight()) {
            Steer();
        }
    }
    LetGo();
    return false;
}

bool ScriptedPlayer::FightOn(float seconds) {
    constexpr int peace = 3 * FramesPerSecond;
    int quiet = 0;
    for (int end = frame + ToFrames(seconds); frame < end && quiet < peace; Frame()) {
        if (!IsPlaying() || Body().health < 1) break;
        quiet = Fight() ? 0 : quiet + 1;
    }
    LetGo();
    return quiet == peace;
}

void ScriptedPlayer::Use(Vector3 place) {
    Wait(0.3f); // until he has come to a stand
    LookAt(place);
    Wait(0.05f);
    Order(CommandWord::Interact);
    Wait(0.5f);
}

void ScriptedPlayer::Strike(Vector3 place) {
    LookAt(place);
    HoldMouse(true);
    Wait(2);
    HoldMouse(false);
}

bool ScriptedPlayer::Talk(std::string_view name, std::string_view word) {
    constexpr float speakingDistance = 90, patience = 60;
    const int32_t number = CharacterNames::Find(name);
    const Entity* partner =
        FindEntity([&](const Entity& entity) { return entity.IsActor() && entity.characterId == number; });
    if (!partner) return false;
    for (int tries = 0; Distance(partner->position, Body().position) > speakingDistance; ++tries) {
        if (tries == 3 || (!GoTo(partner->position, patience, speakingDistance - 10) && !IsPlaying())) return false;
    }
    LookAt(EyesOf(*partner));
    Wait(0.05f);
    Order(word);
    Wait(2);
    return true;
}

bool ScriptedPlayer::SitThroughFilms(float seconds, bool skips) {
    for (int end = frame + ToFrames(seconds); frame < end; Frame()) {
        if (IsPlaying()) return LetGo(), true;
        ShippedGame::Hold("space", skips && ::IsPlaying());
    }
    return false;
}

bool ScriptedPlayer::HasPutAway() {
    return Body().Client().persistent.holsteredWeapon;
}

// The nearest one in sight.
const NavNode* ScriptedPlayer::NodeAt(Vector3 place) {
    const NavNode* nearest = nullptr;
    float best = 600;
    for (const NavNode& node : Navigation().GetNodes()->nodes) {
        const float distance = Distance(node.position, place);
        if (distance >= best || !CanSee(place, node.position)) continue;
        best = distance;
        nearest = &node;
    }
    return nearest;
}

void ScriptedPlayer::SetOut(Vector3 place) {
    goal = place;
    last = NodeAt(goal);
    next = nullptr;
    idleSeconds = 0;
}

void ScriptedPlayer::Steer() {
    const Vector3 here = Body().position;
    ChooseNext(here);
    const Vector3 place = next && next != last ? next->position : goal;
    Look(0, GameMath::YawToward(here, place));
    if (frame % FramesPerSecond == 0) HelpHimself();

    if (WaitsForLift()) return LetGo();
    if (!Body().standingOn) isInAir = true;
    else if (std::exchange(isInAir, false)) leaps = false; // or he circles round where he wanted to land
    const bool stepsAside = idleSeconds == 3;
    game.Hold("w", idleSeconds != 1 && !stepsAside);
    game.Hold("s", stepsAside && frame % 60 < 20);
    game.Hold("a", stepsAside && frame % 600 < 300);
    game.Hold("d", stepsAside && frame % 600 >= 300);
    game.Hold("c", next && next->IsLow());
    game.Hold("space", Body().liquidLevel >= 2 || (leaps && frame % 10 < 5) || idleSeconds == 2);
}

// Before its shaft, and on its way.
bool ScriptedPlayer::WaitsForLift() {
    const Entity* lift = next && (next->flags & NavNodeFlag::Lift) ? next->linkedEntity.Get() : nullptr;
    if (!lift) return false;
    const Vector3 foot = next->position - Vector3{0, 0, 30};
    const bool isThere = lift->velocity == ZeroVector &&
                         Collision().Trace(next->position, {}, {}, foot, &Body(), ContentMask::Solid).entity == lift;
    if (isThere && Body().standingOn == lift) return false;
    idleSeconds = 0;
    return !isThere;
}

void ScriptedPlayer::ChooseNext(Vector3 here) {
    constexpr float reached = 16, sameFloor = 60;
    bool goesOn = false;
    if (!next) {
        next = NodeAt(here);
        goesOn = skipsNode = !skipsNode; // somebody may stand there
    }
    if (!next || next == last) return;
    if (!goesOn && Length(Vector2(next->position - here)) >= reached) return;
    if ((next->flags & NavNodeFlag::Lift) && std::abs(next->position.z - here.z) > sameFloor) return;
    const NavNode* from = next;
    next = Navigation().GetNodes()->At(from->nextHop[last->index].nextNode);
    leaps = next && from->linkNode == next->index;
}

// Whoever doesn't get on uses what is there, then jumps, then steps aside and looks anew.
void ScriptedPlayer::HelpHimself() {
    if (idleSeconds == 3) next = nullptr;
    idleSeconds = idleSeconds < 3 && Distance(lastPlace, Body().position) < 24 ? idleSeconds + 1 : 0;
    lastPlace = Body().position;
    if (idleSeconds == 1) Order(CommandWord::Interact);
}

// With a pipe one hits nobody on another floor.
bool ScriptedPlayer::CanReach(const Entity& target) {
    constexpr float sameFloor = 60;
    return IsPlayerWithGun(Body()) || HasPutAway() || std::abs(target.position.z - Body().position.z) < sameFloor;
}

Entity* ScriptedPlayer::FindAttacker() const {
    const Vector3 eye = EyesOf(Body());
    Entity* nearest = nullptr;
    float best = 2000;
    FindEntity([&](Entity& entity) {
        const float distance = Distance(entity.position, Body().position);
        const bool attacks = entity.IsActor() && entity.health >= 1 && entity.enemy == &Body() && CanReach(entity);
        if (attacks && distance < best && CanSee(eye, entity.position + Vector3{0, 0, 10}, &entity)) {
            nearest = &entity;
            best = distance;
        }
        return false;
    });
    return nearest;
}

// True while somebody attacks him.
bool ScriptedPlayer::Fight() {
    const Entity* found = fights ? FindAttacker() : nullptr;
    if (!found) {
        if (attacker) LetGo();
        attacker = nullptr;
        return false;
    }
    if (HasPutAway()) Order(CommandWord::Holster); // which draws it
    framesSinceSeen = found == attacker ? framesSinceSeen + 1 : 0;
    attacker = found;
    AimAt(*attacker);
    if (frame % 45 == 0) sidestep = static_cast<int>(random() % 3) - 1;
    const float distance = Distance(attacker->position, Body().position);
    const bool strikes = !IsPlayerWithGun(Body());
    game.Hold("w", strikes && distance > 50 && HasFloor(45, 0));
    game.Hold("space", false);
    game.Hold("a", !strikes && sidestep < 0 && HasFloor(0, 45));
    game.Hold("d", !strikes && sidestep > 0 && HasFloor(0, -45));
    game.Hold("s", !strikes && distance < 120 && HasFloor(-45, 0));
    return true;
}

void ScriptedPlayer::AimAt(const Entity& target) {
    constexpr float spread = 2, turn = 5; // degrees, the second in a frame
    constexpr int reaction = FramesPerSecond * 3 / 10;
    if (frame % 12 == 0) {
        std::normal_distribution<float> miss(0, spread);
        missedYaw = miss(random);
        missedPitch = miss(random);
    }
    const float yaw = Body().Client().lookAngles.y;
    LookAt(target.position + Vector3{0, 0, 12});
    const Vector3 wanted = Body().Client().lookAngles;
    const float missing = std::remainder(wanted.y + missedYaw - yaw, 360.0f);
    Look(wanted.x + missedPitch, yaw + std::clamp(missing, -turn, turn));
    HoldMouse(framesSinceSeen > reaction && std::abs(missing) < turn + 1 && frame % 16 < 10);
}

bool ScriptedPlayer::HasFloor(float ahead, float aside) const {
    constexpr float depth = 52;
    const float yaw = GameMath::DegToRad(Body().Client().lookAngles.y);
    const Vector3 forward{std::cos(yaw), std::sin(yaw), 0}, left{-std::sin(yaw), std::cos(yaw), 0};
    const Vector3 place = Body().position + forward * ahead + left * aside;
    return !CanSee(place, place - Vector3{0, 0, depth});
}
