#include "characters/decisions/EndActions.h"
#include "characters/decisions/NavigationGoals.h"
#include "characters/decisions/Standing.h"
#include "characters/markers/RoutePoint.h"
#include "characters/quarrels/CharacterQuarrels.h"
#include "characters/quarrels/Fighting.h"
#include "entities/Character.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "foundation/Numbers.h"
#include "world/CharacterRelations.h"
#include "world/EntityWorld.h"
#include "world/navigation/NavigationGraph.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"

// What sets a standing character going. Each step looks after one thing; it answers true when that is enough for now.

namespace {

constexpr float ElbowRoom = 48;

// Close enough to stop beside the leader. A follower who set out from there would stop at once, again and again.
bool IsInCompany(const Character& character, const Entity& leader) {
    float distance = Distance(character.position, leader.position);
    float room = leader.velocity == ZeroVector ? ElbowRoom : 1.5f * ElbowRoom;
    return !RideOf(leader) && distance >= room && distance < WaitingArea;
}

void KeepNearLeader(Character& character) {
    Character* leader = character.leader;
    if (character.liquid.level >= LiquidLevel::Waist)
        character.orders.isToWait = false; // nobody drowns out of obedience
    if (!leader || (character.orders.isToWait && !character.enemy) || character.hunt.takesCover) return;
    if (leader->liquid.level != LiquidLevel::Dry) return;
    if (IsInCompany(character, *leader) || !ShouldFollow(character, *leader)) return;
    character.travel.headingFor = leader;
    ChooseFollowMove(character);
    if (IsStanding(character) || Distance(character.position, leader->position) > ElbowRoom) return;
    SteerClearOf(character, *leader);
    StartRole(character, MoveRole::GoalWalk);
}

// In cover: out of it when the hunted one can see in, and down when that helps.
bool Hide(Character& character) {
    constexpr float arrived = 64;
    constexpr int32_t crouchedEyes = 20;
    Entity* hunted = character.hunt.whom;
    if (!hunted || !character.hunt.takesCover) return false;
    if (const Entity* goal = character.hunt.place) {
        bool isThere = Distance(character.position, goal->position) <= arrived &&
                       HasRoomAt(character, goal->position, character.boundsMax.z);
        if (!isThere) {
            StartRole(character, MoveRole::Run);
            return true;
        }
    }
    character.eyeHeight = crouchedEyes;
    if (CanSee(*hunted, character)) {
        character.hunt.GiveUpPlace();
        StartRole(character, MoveRole::Run);
        return true;
    }
    character.eyeHeight = ToInt32(character.boundsMax.z - 4);
    if (character.boundsMax.z > CrouchedHeight && CanSee(*hunted, character)) {
        SetCrouched(character, true);
        StartRole(character, MoveRole::CrouchDown);
    }
    return true;
}

// Near its target a character turns to what comes after it, and has arrived then.
bool ArriveAtWalkTarget(Character& character) {
    EntityRef target = character.walk.target;
    Entity* ahead = target->labels.target.empty() ? target.Get() : World().FindByLabel(target->labels.target);
    if (ahead && !IsFacingTarget(character, *ahead)) {
        character.TurnTo(ahead);
        return true;
    }
    if (!(target->stateFlags & StateFlag::KeepsWalkers)) character.walk.target = nullptr;
    return false;
}

bool GoToWalkTarget(Character& character) {
    constexpr float nearTarget = 256;
    Entity* target = character.walk.target;
    if (!target || character.leader || character.hunt.takesCover || !HasRole(character, MoveRole::Walk)) return false;
    if (IsCrouched(character) && !HasRole(character, MoveRole::CrouchRun)) return false; // he gets up first
    if (Level().levelTime <= character.travel.pathWaitUntil) return false;
    if (!IsRoutePoint(*target) && Distance(character.position, target->position) <= nearTarget)
        return ArriveAtWalkTarget(character);
    LoseRoute(character);
    StartRole(character, MoveRole::Walk);
    return true;
}

bool ReturnToPost(Character& character) {
    const Entity* post = character.post;
    if (!post || character.hunt.takesCover) return false;
    if (IsAtPost(character) && CanSee(character, *post)) return false;
    StartRunOrLowMove(character);
    return true;
}

bool TurnToEnemy(Character& character) {
    if (HearPlayer(character)) return true;
    const bool isOnlyAfraid = character.enemy && character.enemy->isPlayer && IsHarmless(character);
    if (!character.enemy || isOnlyAfraid) return ChooseEnemyFromRelations(character);
    StartChase(character, *character.enemy);
    return true;
}

void PickWalkTarget(Character& character) {
    if (character.hunt.takesCover || character.walk.target || character.labels.target.empty()) return;
    character.walk.target = World().PickRandomByLabel(character.labels.target);
    if (!character.walk.target) character.labels.target.clear();
}

// For half a second after its time it tries to get up; when there was no room, again three seconds later.
void GetUp(Character& character) {
    constexpr float attemptTime = 0.5f;
    constexpr float nextAttempt = 3;
    float now = Level().levelTime;
    if (!IsCrouched(character) || now <= character.stance.crouchesUntil) return;
    if (character.stance.crouchesUntil <= now - attemptTime) {
        character.stance.crouchesUntil = now + nextAttempt;
    } else if (HasRoomToStand(character)) {
        SetCrouched(character, false);
        StartRole(character, MoveRole::StandUp);
    }
}

void ReturnToMarker(Character& character) {
    if (!BelongsAtMarker(character)) return;
    if (Distance(character.position, character.orders.waitMarker->position) >= WaitingArea)
        StartRole(character, MoveRole::Run);
}

} // namespace

void DecideWhileStanding(Character& character) {
    KeepNearLeader(character);
    const bool fearsOnRound = IsHarmless(character) && IsOnRound(character) && ChooseEnemyFromRelations(character);
    if (fearsOnRound || Hide(character) || GoToWalkTarget(character) || ReturnToPost(character) ||
        TurnToEnemy(character))
        return;
    PickWalkTarget(character);
    GetUp(character);
    ReturnToMarker(character);
}

// Close enough to be in the way, or too far to be company. Behind its leader a companion comes closer.
bool ShouldFollow(const Character& character, const Entity& leader) {
    constexpr float liftSize = 64;
    float distance = Distance(character.position, leader.position);
    if (const Entity* ride = RideOf(leader)) {
        if (character.standingOn != ride) return true;
        return distance < liftSize && leader.velocity != ZeroVector;
    }
    float haste = Length(leader.velocity) != 0 ? 1.5f : 1;
    float behind = IsInFront(leader, character) ? 1 : 0.5f;
    return distance < ElbowRoom * haste || distance > WaitingArea * haste * behind;
}

void StartRunOrLowMove(Character& character) {
    StartRole(character, character.boundsMax.z > CrouchedHeight ? MoveRole::Run : MoveRole::CrouchRun);
}
