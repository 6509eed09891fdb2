#include "characters/decisions/StepToward.h"
#include "assets/map/MapFormat.h"
#include "characters/decisions/FrameDecisions.h"
#include "characters/decisions/NavigationGoals.h"
#include "characters/quarrels/CharacterQuarrels.h"
#include "combat/damage/DamageSystem.h"
#include "entities/Character.h"
#include "entities/Kinds.h"
#include "entities/LevelRecord.h"
#include "foundation/GameMath.h"
#include "foundation/Numbers.h"
#include "foundation/RandomNumbers.h"
#include "world/CharacterRelations.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"
#include "world/navigation/NavigationGraph.h"
#include "world/physics/EntityMovement.h"
#include "world/physics/Footing.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"

#include <algorithm>
#include <cmath>

// Steps toward an entity, which turn while they walk, climb stairs, and deal with what is in the way.

namespace {

constexpr float StairHeight = 24;

bool IsInSolid(const TraceResult& trace) {
    return trace.allSolid || trace.startSolid;
}

TraceResult Sweep(const Character& character, Vector3 from, Vector3 to) {
    return Collision().Trace(from, character.boundsMin, character.boundsMax, to, &character, ContentMask::Walker);
}

// Who walks up or down a steep way doesn't get far with a step, nor who still has to turn round.
float ShortenForSlope(float distance, float slope) {
    constexpr float steep = 0.4f;
    constexpr float highestChange = 20;
    return slope > steep && distance * slope > highestChange ? highestChange / slope : distance;
}

float ShortenForTurn(float distance, float turnLeft) {
    return distance * (1 - 0.8f * std::min(turnLeft, 90.0f) / 90);
}

Vector3 ChoosePlace(const Character& character, Vector3 direction, float targetDistance, float& distance) {
    constexpr float smallStep = 4;
    constexpr float closeBy = 32;
    Vector3 forward = GameMath::AnglesToAxes(character.eulerAngles).forward;
    float turnLeft = std::fabs(GameMath::AngleDelta(character.eulerAngles.y, character.gait.desiredYaw));
    if (distance > smallStep && turnLeft > 30) {
        distance = ShortenForTurn(distance, turnLeft);
        return character.position + forward * distance;
    }
    bool goesStraight = distance > smallStep || targetDistance < closeBy;
    return character.position + (goesStraight ? direction : forward) * distance;
}

// 1 is to the left.
float SideToPass(const Character& character, float distance) {
    const Axes axes = GameMath::AnglesToAxes({0, character.eulerAngles.y, 0});
    const TraceResult ahead = Sweep(character, character.position, character.position + axes.forward * distance);
    if (const Character* other = ahead.entity->AsCharacter())
        return Dot(other->position - character.position, axes.right) > 0 ? 1 : -1;
    return ToInt32(Level().levelTime) % 6 < 3 ? -1 : 1;
}

// Of another side, and ready to fight for it.
bool IsOpponent(const Character& character, const Character& other) {
    const Relation* relation = Relations().FindRelation(character, other);
    return relation && relation->state == RelationState::Hostile && !IsHarmless(other);
}

// It gets neither through nor over that.
bool IsGate(const Character& character, const Entity& thing, Vector3 direction) {
    constexpr float armLength = 32;
    const bool yields = thing.IsDoor() || thing.kindId == Kinds::BreakableWall;
    if (yields || thing.collisionKind != CollisionKind::Brush) return false;
    const Vector3 hand = character.position + Vector3{0, 0, armLength};
    return Collision().Trace(hand, hand + direction * armLength, &character, ContentMask::Solid).fraction < 1;
}

// Another character in the way walks aside, unless it did just now or is busy with an enemy close to it. It is given a
// moment for that, then one goes round. In a fight one waits behind it, ready to shoot past, but not for ever.
void AskToStepAside(Character& character, Character& other) {
    constexpr float politeness = 2;
    constexpr int32_t patience = 4;
    float now = Level().levelTime;
    bool isIdle = IsStanding(other) || (other.enemy && Distance(other.position, other.enemy->position) > 64);
    bool isAsked = other.attention.since < now - politeness && isIdle;
    if (isAsked && other.enemy && !IsHarmless(other)) {
        other.GiveWay(&character);
    } else if (isAsked) {
        other.attention.since = now;
        MakeWay(other, character);
    }
    const bool queues = character.enemy && other.side == character.side && Random().RandomInt(patience) != 0;
    if (!queues) LoseRoute(character);
    if (!queues && (character.enemy || !isAsked)) return;
    StartRole(character, MoveRole::Stand);
    character.gait.pauseUntil = now + (queues ? 0.6f : 1);
}

void ReactToObstacle(Character& character, Vector3 place, Vector3 direction) {
    constexpr float blow = 50;
    TraceResult hit = Sweep(character, place + Vector3{0, 0, StairHeight}, place + Vector3{0, 0, StairHeight});
    const Entity& thing = *hit.entity;
    if (!hit.entity->IsActor()) hit = Collision().Trace(character.position, place, &character, ContentMask::Walker);
    Entity& obstacle = *hit.entity;
    if (Character* actor = obstacle.AsActor(); actor && hit.fraction < 1) {
        if (!character.enemy || !IsOpponent(character, *actor)) return AskToStepAside(character, *actor);
        MakeHostile(character, *actor);
        character.enemy = actor;
        return;
    }
    if (obstacle.kindId == Kinds::BreakableWall && obstacle.damageMode == DamageMode::Takes)
        return Damage().ApplyDamage(obstacle, {.inflictor = &character,
                                               .attacker = &character,
                                               .direction = direction,
                                               .point = hit.endPosition,
                                               .damage = blow});
    // A fighter looks for a way round. Companions wait until it opens.
    const bool goesRound = character.enemy && IsGate(character, thing, direction);
    const NavNode* next = goesRound ? Navigation().NextNodeOf(character) : nullptr;
    if (next && Navigation().NoticeBarrier(character, *next)) return LoseRoute(character);
    LeftOrRight side = FindFreeSide(character, 32);
    if (side != LeftOrRight::Neither) character.gait.desiredYaw = character.eulerAngles.y + YawAside(side);
    TurnToDesiredYaw(character);
}

// True when the character may stand at the place, which is put onto the ground then.
bool TryStepTo(Character& character, Vector3& place) {
    constexpr float lowStep = 8; // under a lintel there is no room for a whole stair
    constexpr Vector3 lift{0, 0, 0.1f};
    constexpr Vector3 reachDown{0, 0, 40};
    Vector3 direction = place - character.position;
    GameMath::NormalizeInPlace(direction);
    float level = place.z;
    auto fitsAt = [&](float height) {
        place.z = level + height;
        return !IsInSolid(Sweep(character, place, place));
    };
    if (!fitsAt(0) && !fitsAt(lowStep) && !fitsAt(StairHeight)) {
        place.z = level;
        ReactToObstacle(character, place, direction);
        return false;
    }
    TraceResult ground = Sweep(character, place + lift, place - reachDown);
    if (IsInSolid(ground) || ground.fraction == 1 || ground.entity->IsActor()) return false; // no heads either
    if (IsTooDeep(character, ground.endPosition)) return false;
    place.z = ground.endPosition.z;
    return true;
}

// Ever shorter walks ahead, then slanted ones. They all lead to one side: that on which somebody in the way isn't, or
// to the same one for some seconds, so that the character gets along an obstacle.
bool WalkAround(Character& character, Entity& target, float distance) {
    struct Slant {
        float angle, part;
    };
    const float side = SideToPass(character, distance);
    Vector3 before = character.position;
    character.travel.steerTarget = &target;
    auto walks = [&](float angle, float length) {
        return WalkMove(character, character.eulerAngles.y + angle, length);
    };
    bool wentAhead = false;
    while (distance > 0) {
        wentAhead = walks(0, distance);
        if (wentAhead || !CanGoOn(character)) break;
        if (distance > 16) {
            distance -= 8;
            continue;
        }
        bool wentAside = false;
        for (Slant slant : {Slant{60, 0.7f}, {100, 0.5f}, {140, 0.3f}})
            if (!wentAside && CanGoOn(character)) wentAside = walks(slant.angle * side, distance * slant.part);
        if (wentAside || !CanGoOn(character)) break;
        distance -= 3;
    }
    if (distance <= 0 || !CanGoOn(character)) return false;

    character.gait.desiredYaw = GameMath::YawToward(before, character.position);
    float turnSpeed = character.gait.turnSpeed;
    character.gait.turnSpeed = turnSpeed * 0.25f;
    TurnToDesiredYaw(character);
    character.gait.turnSpeed = turnSpeed;
    return wentAhead;
}

} // namespace

void GoToTarget(Character& character, float distance) {
    if (Entity* target = character.walk.target)
        MoveTowardEntity(character, *target, std::min(distance, Distance(character.position, target->position)));
}

bool MoveTowardEntity(Character& character, Entity& target, float distance) {
    character.stateFlags &= ~StateFlag::Flying;
    Vector3 direction = target.position - character.position;
    float targetDistance = GameMath::NormalizeInPlace(direction);
    distance = ShortenForSlope(distance, std::fabs(direction.z));
    TurnToward(character, target.position);
    Vector3 place = ChoosePlace(character, direction, targetDistance, distance);

    constexpr float crawlingHeight = 8; // who crouches gets under things
    float boxTop = character.boundsMax.z;
    if (boxTop == CrouchedHeight) character.boundsMax.z = crawlingHeight;
    bool isFree = TryStepTo(character, place);
    bool waitsForRoom = character.gait.pauseUntil > Level().levelTime; // somebody was asked to step aside
    bool goesRound = !isFree && CanGoOn(character) && !waitsForRoom && WalkAround(character, target, distance);
    if (CanGoOn(character) && boxTop == CrouchedHeight) {
        character.boundsMax.z = boxTop;
        Collision().LinkEntity(character);
    }
    if (!isFree || !CanGoOn(character)) return goesRound;
    character.position = place;
    Collision().LinkEntity(character);
    World().TouchTriggers(character);
    return true;
}

bool StepIntoView(Character& character, const Entity& enemy) {
    constexpr float stepWidth = 48;
    constexpr float pause = 2; // the step may have been in vain
    const float now = Level().levelTime;
    if (HasBlade(character) || character.gait.lastSideStep.time >= now - pause) return false;
    if (!IsUpright(character) || !HasRole(character, MoveRole::SideStepRight) || character.enemy != &enemy)
        return false;
    if (!CanSee(character, enemy) || !IsFacingTarget(character, enemy)) return false;
    LeftOrRight side = FindFreeSide(character, stepWidth);
    if (side == LeftOrRight::Neither) return false;
    character.gait.lastSideStep.time = now;
    RestartRole(character, side == LeftOrRight::Right ? MoveRole::SideStepRight : MoveRole::SideStepLeft);
    return true;
}
