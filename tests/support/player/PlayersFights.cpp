/*
 * Fights a frame at a time: finds who attacks the player, gets a gun into his hand, and works the
 * mouse and the step keys through `hands`. Some loops here pass the frames themselves, while the
 * call for somebody on his way does one frame and leaves the next to its caller. Where the
 * `Expert` can take over he does the fighting, and the code here draws the gun, keeps him afloat
 * and remembers his post. The attacker lasts from one frame to the next, so he has to be forgotten
 * with the map.
 */
#include "support/player/PlayersFights.h"

#include "assets/map/MapFormat.h"
#include "characters/quarrels/PlayerWeapon.h"
#include "combat/items/ItemTable.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/PlayerRecord.h"
#include "player/CommandWords.h"
#include "player/PlayerEntity.h"
#include "support/player/Foes.h"
#include "support/player/PlayersBody.h"
#include "support/player/PlayersHands.h"
#include "support/player/Surroundings.h"
#include "world/collision/CollisionWorld.h"
#include "world/physics/Pose.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

bool PlayersFights::IsAttacked() const {
    return defendsHimself && IsInPlay() && FindAttacker();
}

void PlayersFights::Shoot(float seconds) {
    // A launcher has to go too, if he has anything better; the wait gives the new weapon time to
    // come up.
    if (!IsPlayerWithGun(PlayersBody()) || HoldsLauncher()) {
        DrawGun();
        hands.Wait(1);
    }
    hands.HoldMouse(true);
    hands.Wait(seconds);
    hands.HoldMouse(false);
}

void PlayersFights::HoldOut(float seconds) {
    const bool hadWeapon = IsArmedPlayer(PlayersBody());
    stands = true;
    for (const int end = hands.In(seconds); hands.Now() < end; hands.NextFrame())
        if (IsInPlay()) Fight();
    stands = false;
    hands.LetGo();
    // He puts away what the fight made him draw. The same order also draws, so it mustn't be given
    // when his hands are empty.
    if (!hadWeapon && IsInPlay() && IsArmedPlayer(PlayersBody())) hands.Order(CommandWord::Holster);
}

bool PlayersFights::FightOn(float seconds) {
    constexpr int peace = 3 * PlayersHands::FramesPerSecond;
    int quiet = 0;
    for (const int end = hands.In(seconds); hands.Now() < end && quiet < peace; hands.NextFrame()) {
        if (!IsInPlay() || !PlayersBody().IsAlive()) break;
        // Quiet frames must come in a row: one with a foe starts the three seconds again. With
        // nobody there from the start, it still takes those three seconds to return.
        quiet = Fight() ? 0 : quiet + 1;
    }
    hands.LetGo();
    return !IsInPlay() || PlayersBody().IsAlive(); // a film may have ended it
}

static bool HasPutAway() {
    return PlayersBody().Record().carried.holsteredWeapon;
}

// With a pipe one hits nobody on another floor.
static bool CanReach(const Entity& target) {
    constexpr float sameFloor = 60;
    return IsPlayerWithGun(PlayersBody()) || HasPutAway() ||
           std::abs(target.position.z - PlayersBody().position.z) < sameFloor;
}

// Its chest, or its head when only that shows over a crate. None when he sees neither.
static std::optional<Vector3> FindMark(const Entity& target) {
    const PlayerEntity& body = PlayersBody();
    const Vector3 marks[] = {target.position + Vector3{0, 0, 12}, EyesOf(target, 2)};
    std::optional<Vector3> seen;
    for (const Vector3 mark : marks) {
        if (!CanSee(EyesOf(body), mark, &target)) continue;
        const TraceResult shot = Collision().Trace(EyesOf(body), mark, &body, ContentMask::LineOfFire);
        if (shot.fraction == 1 || shot.entity->IsActor()) return mark;
        // In sight, but something stops the shot: kept in case the next mark is no better.
        if (!seen) seen = mark;
    }
    return seen;
}

Entity* PlayersFights::FindAttacker() const {
    constexpr float inRange = 2000;
    const auto isTarget = [&](const Entity& entity) {
        const Character* actor = entity.AsActor();
        return actor && actor->IsAlive() && (actor == victim || IsAfterHim(*actor)) && CanReach(entity) &&
               FindMark(entity);
    };
    // He stays with the one he has, even beyond the range, as long as that one is still a target.
    // The old pointer is only compared, so an attacker who has been removed is simply not found.
    Entity* same = FindEntity([&](const Entity& entity) { return &entity == attacker && isTarget(entity); });
    return same ? same : FindNearest(inRange, isTarget);
}

// In place of a pipe, a knife or a gun without rounds.
void PlayersFights::DrawGun() {
    const PlayerBelongings& carried = PlayersBody().Record().carried;
    const bool hasGun = IsPlayerWithGun(PlayersBody());
    const bool isContent = hasGun && RoundsFor(*carried.weapon) > 0 && !HoldsLauncher();
    if (isQuiet || !IsArmedPlayer(PlayersBody()) || isContent) return;
    for (const char* name : {"machine_pistol", "rifle", "shotgun", "pistol"}) {
        const ItemDef& gun = *ItemTable::Find(name);
        // Without a machine pistol, with an empty rifle and a loaded shotgun, he takes the
        // shotgun.
        if (!carried.Has(gun.index) || RoundsFor(gun) == 0) continue;
        if (carried.weapon != &gun) hands.Wield(name);
        return;
    }
    // Nothing in the list has rounds, so an empty gun or a launcher gives way to the pipe.
    if (hasGun) hands.Wield("pipe");
}

// True while somebody attacks him.
bool PlayersFights::Fight() {
    if (IsExpert()) return FightAsExpert();
    const Entity* found = defendsHimself ? FindAttacker() : nullptr;
    if (!found) {
        // Happens once, in the first frame without a foe.
        if (std::exchange(attacker, nullptr)) EndFight();
        return false;
    }
    const int now = hands.Now();
    if (!victim && (!attacker || hands.Now() % PlayersHands::FramesPerSecond == 0)) DrawGun();
    if (HasPutAway()) hands.Order(CommandWord::Holster); // which draws it
    // A change of weapon may pass frames, and `found` is from before them; the next call looks
    // again.
    if (hands.Now() != now) return true;                 // he may be gone by now
    framesSinceSeen = found == attacker ? framesSinceSeen + 1 : 0;
    attacker = found;
    AimAt(*attacker);
    constexpr float stride = 30;
    if (hands.Now() % 45 == 0) sidestep = hands.random() % 2 == 0 ? 1 : -1;
    // If there is no room on the other side either, the checks below hold neither key.
    if (!CanRun(0, -stride * static_cast<float>(sidestep))) sidestep = -sidestep;
    const float distance = Distance(attacker->position, PlayersBody().position);
    const bool strikes = !IsPlayerWithGun(PlayersBody()), dodges = !stands && !strikes;
    hands.Hold("w", !stands && strikes && distance > 50 && CanRun(stride, 0));
    hands.Hold("space", PlayersBody().liquid.level >= LiquidLevel::Waist); // or he drowns
    hands.Hold("a", dodges && sidestep < 0 && CanRun(0, stride));
    hands.Hold("d", dodges && sidestep > 0 && CanRun(0, -stride));
    hands.Hold("s", !stands && !strikes && distance < 120 && CanRun(-stride, 0));
    return true;
}

// With empty hands or a knife he picks no quarrel.
bool PlayersFights::IsExpert() const {
    const bool isAtPeace = !IsPlayerWithGun(PlayersBody()) && !isInGunfight && !victim && !FindAttacker();
    return IsHardGame() && defendsHimself && !isAverageShot && !isQuiet && !isAtPeace && Expert::HasRounds();
}

bool PlayersFights::FightAsExpert() {
    const bool swims = PlayersBody().liquid.level >= LiquidLevel::Waist; // no gun fires there
    const bool wasInGunfight = std::exchange(isInGunfight, !swims && expert.Fight(victim));
    if (wasInGunfight && !isInGunfight) EndFight();
    // Comes after `EndFight`, whose `LetGo` would release the key.
    if (swims) hands.Hold("space", true);
    if (!isInGunfight) return false;
    // Once set it stays until somebody clears it, so going to cover doesn't shift it. Standing on
    // another entity doesn't count, as that may move.
    if (!post && PlayersBody().standingOn == World().GetWorldEntity()) post = PlayersBody().position;
    if (HasPutAway()) hands.Order(CommandWord::Holster); // which draws it
    return true;
}

void PlayersFights::EndFight() {
    hands.LetGo();
    if (IsHardGame() && afterFight) afterFight();
}

void PlayersFights::Forget() {
    attacker = nullptr;
    victim = nullptr;
    isInGunfight = stands = false;
    post.reset();
    expert.Forget();
}

// Whom he can't beat he leaves behind for a while.
bool PlayersFights::FightOnTheWay() {
    constexpr int patience = 15 * PlayersHands::FramesPerSecond, hurry = 10 * PlayersHands::FramesPerSecond;
    if (hands.Now() < hurriesUntil || !Fight()) return false;
    // After 15 seconds with the same attacker, the check above turns down every fight for the next
    // 10.
    if (framesSinceSeen > patience) {
        hands.LetGo();
        framesSinceSeen = 0;
        hurriesUntil = hands.Now() + hurry;
    }
    return true;
}

void PlayersFights::AimAt(const Entity& target) {
    constexpr float turn = 5;                      // degrees in a frame
    const float spread = isAverageShot ? 4.5f : 2; // degrees
    const int reaction = (isAverageShot ? 6 : 3) * PlayersHands::FramesPerSecond / 10;
    // An error lasts 12 frames; a new one in each frame would make the aim shake about the mark
    // rather than miss it.
    if (hands.Now() % 12 == 0) {
        std::normal_distribution<float> miss(0, spread);
        missedYaw = miss(hands.random);
        missedPitch = miss(hands.random);
    }
    const float yaw = PlayersBody().Record().lookAngles.y;
    const Vector2 wanted = PlayersHands::AnglesTo(FindMark(target).value_or(target.position));
    // The short way round: from 350 to 10 degrees it is 20, not -340, and one frame turns 5 of
    // them.
    const float missing = std::remainder(wanted.y + missedYaw - yaw, 360.0f);
    hands.Look(wanted.x + missedPitch, yaw + std::clamp(missing, -turn, turn));
    // He fires in bursts, 10 frames of 16, once he has had time to react and is within 6 degrees.
    const bool isReady = framesSinceSeen > reaction && std::abs(missing) < turn + 1 && hands.Now() % 16 < 10;
    hands.HoldMouse(isReady && !HoldsLauncher() && !IsFriendBefore(target, EyesOf(PlayersBody()), target.position));
}
