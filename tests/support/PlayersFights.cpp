#include "support/ScriptedPlayer.h"

#include "assets/map/MapFormat.h"
#include "characters/decisions/CharacterQuarrels.h"
#include "characters/decisions/PlayerWeapon.h"
#include "combat/items/ItemTable.h"
#include "entities/Character.h"
#include "entities/CharacterNames.h"
#include "entities/GameState.h"
#include "entities/ItemIndex.h"
#include "entities/PlayerRecord.h"
#include "entities/Sides.h"
#include "player/CommandWords.h"
#include "player/PlayerCommands.h"
#include "player/PlayerEntity.h"
#include "support/ShippedGame.h"
#include "support/Surroundings.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"
#include "world/navigation/NavigationGraph.h"
#include "world/physics/Pose.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

// How the scripted player fights.

void ScriptedPlayer::Shoot(float seconds) {
    if (!IsPlayerWithGun(Body())) {
        DrawGun();
        Wait(1);
    }
    HoldMouse(true);
    Wait(seconds);
    HoldMouse(false);
}

void ScriptedPlayer::HoldOut(float seconds) {
    const bool hadWeapon = IsArmedPlayer(Body());
    stands = true;
    for (int end = frame + ToFrames(seconds); frame < end; Frame())
        if (IsPlaying()) Fight();
    stands = false;
    LetGo();
    if (!hadWeapon && IsPlaying() && IsArmedPlayer(Body())) Order(CommandWord::Holster);
}

bool ScriptedPlayer::FightOn(float seconds) {
    constexpr int peace = 3 * FramesPerSecond;
    int quiet = 0;
    for (int end = frame + ToFrames(seconds); frame < end && quiet < peace; Frame()) {
        if (!IsPlaying() || !Body().IsAlive()) break;
        quiet = Fight() ? 0 : quiet + 1;
    }
    LetGo();
    return !IsPlaying() || Body().IsAlive(); // a film may have ended it
}

Character* ScriptedPlayer::FindPerson(std::string_view name) {
    const int32_t number = CharacterNames::Find(name);
    return FindActor([&](const Character& actor) { return actor.person == number && actor.IsAlive(); });
}

bool ScriptedPlayer::Attack(std::string_view name, float seconds) {
    constexpr float near = 300, nearer = 60, pause = 1;
    for (int end = frame + ToFrames(seconds); frame < end && IsPlaying() && Body().IsAlive();) {
        victim = FindPerson(name);
        if (!victim) return true;
        GoTo(victim->position, pause, CanSee(EyesOf(Body()), victim->position, victim) ? near : nearer);
        FightOn(pause);
    }
    victim = nullptr;
    return false;
}

bool ScriptedPlayer::HasPutAway() {
    return Body().Record().carried.holsteredWeapon;
}

// With a pipe one hits nobody on another floor.
bool ScriptedPlayer::CanReach(const Entity& target) {
    constexpr float sameFloor = 60;
    return IsPlayerWithGun(Body()) || HasPutAway() || std::abs(target.position.z - Body().position.z) < sameFloor;
}

// Its chest, or its head when only that shows over a crate. None when he sees neither.
static std::optional<Vector3> FindMark(const Entity& target) {
    const PlayerEntity& body = ScriptedPlayer::Body();
    const Vector3 marks[] = {target.position + Vector3{0, 0, 12}, EyesOf(target, 2)};
    std::optional<Vector3> seen;
    for (const Vector3 mark : marks) {
        if (!CanSee(EyesOf(body), mark, &target)) continue;
        const TraceResult shot = Collision().Trace(EyesOf(body), {}, {}, mark, &body, ContentMask::LineOfFire);
        if (shot.fraction == 1 || shot.entity->IsActor()) return mark;
        if (!seen) seen = mark;
    }
    return seen;
}

Entity* ScriptedPlayer::FindAttacker() const {
    constexpr float inRange = 2000, sureOfHitting = 900;
    const bool shootsFirst = IsHardGame() && IsPlayerWithGun(Body()) && !isQuiet;
    const auto isFoe = [&](const Character& entity) {
        if ((entity.enemy == &Body() && !IsHarmless(entity)) || &entity == victim) return true;
        return shootsFirst && entity.side > Side::Player && !(entity.worldFlags & WorldFlag::Hidden) &&
               Distance(entity.position, Body().position) < sureOfHitting;
    };
    const auto isTarget = [&](const Entity& entity) {
        const Character* actor = entity.AsActor();
        return actor && actor->IsAlive() && isFoe(*actor) && CanReach(entity) && FindMark(entity);
    };
    Entity* same = FindEntity([&](const Entity& entity) { return &entity == attacker && isTarget(entity); });
    return same ? same : FindNearest(inRange, isTarget);
}

// Which the game puts into his hand when another one has no more rounds: he'd blow himself up.
static bool HoldsLauncher() {
    const ItemDef* weapon = ScriptedPlayer::Body().Record().carried.weapon;
    return weapon && (weapon->index == ItemIndex::GrenadeLauncher || weapon->index == ItemIndex::RocketLauncher);
}

void ScriptedPlayer::Wield(std::string_view weapon) {
    Order(std::string(CommandWord::Wield) + ' ' + std::string(weapon));
}

// In place of a pipe, a knife or a gun without rounds; on the harder skills he takes the best he has.
void ScriptedPlayer::DrawGun() {
    const PlayerBelongings& carried = Body().Record().carried;
    const auto isLoaded = [&](const ItemDef& gun) {
        return carried.magazine[gun.magazineSlot] > 0 || carried.inventory[gun.ammunition] > 0;
    };
    const bool hasGun = IsPlayerWithGun(Body());
    const bool isContent = hasGun && isLoaded(*carried.weapon) && !HoldsLauncher() && !IsHardGame();
    if (isQuiet || !IsArmedPlayer(Body()) || isContent) return;
    for (const char* name : {"machine_pistol", "rifle", "shotgun", "pistol"}) {
        const ItemDef& gun = *ItemTable::Find(name);
        if (carried.inventory[gun.index] == 0 || !isLoaded(gun)) continue;
        if (carried.weapon != &gun) Wield(name);
        return;
    }
    if (hasGun) Wield("pipe");
}

// True while somebody attacks him.
bool ScriptedPlayer::Fight() {
    constexpr int ambush = 5 * FramesPerSecond;
    const Entity* found = fights ? FindAttacker() : nullptr;
    if (!found) {
        unseenPlace = Body().position;
        if (std::exchange(attacker, nullptr)) {
            LetGo();
            if (IsHardGame()) lurksUntil = frame + ambush;
            if (IsHardGame() && afterFight) afterFight();
        }
        return frame < lurksUntil; // whoever comes after him walks into his fire
    }
    if (!attacker) healthBefore = Body().health;
    if (!victim && (!attacker || frame % FramesPerSecond == 0)) DrawGun();
    if (HasPutAway()) Order(CommandWord::Holster); // which draws it
    framesSinceSeen = found == attacker ? framesSinceSeen + 1 : 0;
    attacker = found;
    AimAt(*attacker);
    if (IsHardGame() && FallsBack()) return true;
    constexpr float stride = 60;
    if (frame % 45 == 0) sidestep = random() % 2 == 0 ? 1 : -1;
    if (!HasFloor(0, -stride * static_cast<float>(sidestep))) sidestep = -sidestep;
    const float distance = Distance(attacker->position, Body().position);
    const bool strikes = !IsPlayerWithGun(Body()), dodges = !stands && !strikes && !IsHardGame();
    game.Hold("w", !stands && strikes && distance > 50 && HasFloor(stride, 0));
    game.Hold("space", false);
    game.Hold("a", dodges && sidestep < 0 && HasFloor(0, stride));
    game.Hold("d", dodges && sidestep > 0 && HasFloor(0, -stride));
    game.Hold("s", !stands && !strikes && distance < 120 && HasFloor(-stride, 0));
    return true;
}

bool ScriptedPlayer::IsHardGame() {
    return Game().skill >= GameState::HardSkill;
}

// Once he is hurt, to the nearest cover or round the corner where he came from. False when he is there.
bool ScriptedPlayer::FallsBack() {
    constexpr float wound = 10, elbowRoom = 20, near = 300;
    if (Body().health > healthBefore - wound) return false;
    const NavNode* cover = FindCover();
    const Vector3 place = cover ? cover->position : unseenPlace;
    const float distance = Distance(place, Body().position);
    if (distance <= elbowRoom || distance > near) return false;
    StepTowards(place);
    return true;
}

// The nearest place where nobody who attacks him sees him.
const NavNode* ScriptedPlayer::FindCover() {
    constexpr float near = 400;
    const PlayerEntity& body = Body();
    const auto isSeen = [&](Vector3 place) {
        return FindActor([&](const Character& actor) {
            return actor.IsAlive() && actor.enemy == &body &&
                   (CanSee(EyesOf(actor), place) || CanSee(EyesOf(actor), place + EyesOf(body) - body.position));
        });
    };
    const NavNode* cover = nullptr;
    float best = near;
    for (const NavNode& node : Navigation().GetNodes()->nodes) {
        const float distance = Distance(node.position, body.position);
        if (distance >= best || isSeen(node.position) || !HasFloorUpTo(node.position)) continue;
        if (!NavigationGraph::IsNodeReachable(body.position, node.position, NavHull::Body, node.IsLow())) continue;
        cover = &node;
        best = distance;
    }
    return cover;
}

// Whom he can't beat he leaves behind for a while.
bool ScriptedPlayer::FightsOnTheWay() {
    constexpr int patience = 15 * FramesPerSecond, hurry = 6 * FramesPerSecond;
    if (frame < hurriesUntil || !Fight()) return false;
    if (framesSinceSeen > patience) {
        LetGo();
        framesSinceSeen = 0;
        hurriesUntil = frame + hurry;
    }
    return true;
}

// Somebody who does him no harm stands in the line of fire, or close to it.
static bool IsFriendBefore(const Entity& target) {
    constexpr Vector3 elbowRoom{10, 10, 10};
    const PlayerEntity& body = ScriptedPlayer::Body();
    const TraceResult line =
        Collision().Trace(EyesOf(body), -elbowRoom, elbowRoom, target.position, &body, ContentMask::Shot);
    const Character* actor = line.entity->AsActor();
    return actor && actor != &target && actor->IsAlive() && actor->enemy != &body && actor->side <= Side::Player;
}

void ScriptedPlayer::AimAt(const Entity& target) {
    constexpr float turn = 5; // degrees in a frame
    const float spread = IsHardGame() ? 0.8f : 2;
    constexpr int reaction = FramesPerSecond * 3 / 10;
    if (frame % 12 == 0) {
        std::normal_distribution<float> miss(0, spread);
        missedYaw = miss(random);
        missedPitch = miss(random);
    }
    const float yaw = Body().Record().lookAngles.y;
    LookAt(FindMark(target).value_or(target.position));
    const Vector3 wanted = Body().Record().lookAngles;
    const float missing = std::remainder(wanted.y + missedYaw - yaw, 360.0f);
    Look(wanted.x + missedPitch, yaw + std::clamp(missing, -turn, turn));
    const bool isReady = framesSinceSeen > reaction && std::abs(missing) < turn + 1 && frame % 16 < 10;
    HoldMouse(isReady && !HoldsLauncher() && !IsFriendBefore(target));
}
