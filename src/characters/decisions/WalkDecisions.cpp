/*
 * Moves a character by one step for the current frame of its move, and settles which way it should
 * face and whether the move may go on. The functions walk first, then ask CanGoOn before they
 * touch the character further, since a step can have consequences that end its part. Strafe and
 * StepFacing share gait.isBlocked and the threat in attention.to: they clear the flag, set it when
 * a step fails, and drop a threat grown old. Burn and CheckLanding deal with fire and falls.
 */
#include "assets/map/MapFormat.h"
#include "characters/decisions/EndActions.h"
#include "characters/decisions/FrameDecisions.h"
#include "characters/decisions/StepToward.h"
#include "combat/damage/DamageSystem.h"
#include "entities/Character.h"
#include "entities/LevelRecord.h"
#include "entities/MoveActions.h"
#include "entities/Storyteller.h"
#include "foundation/GameMath.h"
#include "foundation/Numbers.h"
#include "foundation/RandomNumbers.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"
#include "world/physics/EntityMovement.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"

#include <algorithm>
#include <cmath>

// The decisions that walk while a move plays.

namespace {

constexpr float ThreatMemory = 1.5f;

bool EndsInResume(Character& character) {
    return character.currentMove.endAction == EndAction::Resume;
}

// The angle counts from where the body faces now, not from the desired yaw: 0 is straight ahead,
// 90 sideways.
bool Walk(Character& character, float angle, float distance) {
    return WalkMove(character, character.eulerAngles.y + angle, distance);
}

// Ends the move; when that changes nothing, the one for the role begins.
void ResumeOrStart(Character& character, MoveRole::Index role) {
    // Move numbers are compared because EndActionResume may leave the same move playing, and a
    // blocked character would then repeat it.
    int32_t oldMove = character.currentMove.id;
    EndActionResume(character);
    if (character.currentMove.id == oldMove) StartRole(character, role);
}

bool IsThreatRecent(const Character& character) {
    return character.attention.since > Level().levelTime - ThreatMemory;
}

// All four corners of the footprint must have ground below, no deeper than two steps of a steep stair; else the last
// step is taken back.
bool CheckFooting(Character& character, Vector3 before) {
    constexpr float corner = 14;
    constexpr float depth = 36;
    for (float x : {-corner, corner}) {
        for (float y : {-corner, corner}) {
            Vector3 start = character.position + Vector3{x, y, 0};
            // Measured from the feet: with boundsMin.z at -24, the trace ends 60 below the
            // position. A fraction of 1 means that it met nothing on the way.
            Vector3 end = start + Vector3{0, 0, character.boundsMin.z - depth};
            if (Collision().Trace(start, end, &character, ContentMask::Player).fraction != 1) continue;
            character.position = before;
            character.gait.isBlocked = true;
            // The position was written directly, so the collision world has to be told where the
            // character stands again.
            Collision().LinkEntity(character);
            return false;
        }
    }
    return true;
}

} // namespace

void FaceEnemy(Character& character, float distance) {
    if (character.enemy) TurnToward(character, character.enemy->position);
    if (distance == 0) return;
    const Vector3 before = character.position;
    const bool hasWalked = Walk(character, 0, distance);
    if (!CanGoOn(character)) return;
    if (!CheckFooting(character, before) && EndsInResume(character)) return EndActionResume(character);
    if (hasWalked) return;
    // Draws of 0, 1 and 2 give -60, 0 and 60 degrees. This second try, at half the distance, is
    // made only when the step straight ahead failed.
    float aside = 60 * static_cast<float>(Random().RandomInt(3) - 1);
    Walk(character, aside, distance * 0.5f);
}

void Go(Character& character, float distance) {
    Walk(character, 0, distance);
    if (!character.isActive || character.IsAlive()) return;
    TurnToDesiredYaw(character);
    Vector3 velocity = character.velocity;
    // Down at more than 50, with less than 50 along each horizontal axis.
    bool fallsStraight = velocity.z < -50 && std::fabs(velocity.x) < 50 && std::fabs(velocity.y) < 50;
    if (fallsStraight && !character.standingOn && character.gravityScale < 1) character.gravityScale = 0.1f;
}

void Strafe(Character& character, float distance) {
    Vector3 before = character.position;
    character.gait.isBlocked = false;
    // Caps only the upper end; a negative distance, a step to the other side, passes unchanged.
    distance = std::min(distance, LongestStep);
    if (distance != 0 && !Walk(character, 90, distance) && CanGoOn(character)) {
        character.gait.isBlocked = true;
        if (EndsInResume(character)) ResumeOrStart(character, MoveRole::Run);
    }
    if (!CanGoOn(character)) return;

    // A reference to the character's own field, so setting it to null makes the character forget
    // the threat. It is tested again below because ending the move may have changed it.
    EntityRef& threat = character.attention.to;
    if (threat) {
        if (distance != 0 && !CheckFooting(character, before) && EndsInResume(character)) EndActionResume(character);
        // With ThreatMemory at 1.5, a threat noticed at 10 is faced until just before 11.5 and
        // then dropped, which lets the enemy take its place from the next call on.
        if (threat && IsThreatRecent(character)) WantToFace(character, threat->position);
        else threat = nullptr;
    } else if (character.enemy) {
        WantToFace(character, character.enemy->position);
    }
    TurnToDesiredYaw(character);
}

void StepFacing(Character& character, float distance) {
    Vector3 before = character.position;
    character.gait.isBlocked = false;
    distance = std::min(distance, LongestStep);
    // Only a step forward can be stopped by the enemy's closeness; backing away from it stays
    // possible.
    bool touchesEnemy = distance > 0 && character.enemy && IsCloseToGoal(character, *character.enemy, distance);
    bool walks = character.standingOn && distance != 0 && !touchesEnemy && !character.gait.staysWhenFacing;
    // A character with a leader isn't marked as blocked and keeps its move when the step fails.
    if (walks && !Walk(character, 0, distance) && CanGoOn(character) && !character.leader) {
        character.gait.isBlocked = true;
        if (EndsInResume(character)) EndActionResume(character);
    }
    if (!CanGoOn(character)) return;

    EntityRef& threat = character.attention.to;
    if (!threat) {
        // Without a threat, only steps backward are checked for ground.
        if (distance < 0 && !CheckFooting(character, before) && EndsInResume(character)) EndActionResume(character);
        if (character.enemy) WantToFace(character, character.enemy->position);
    } else if (distance != 0 && !CheckFooting(character, before) && EndsInResume(character)) {
        ResumeOrStart(character, MoveRole::Stand);
    } else if (IsThreatRecent(character)) {
        WantToFace(character, threat->position);
        // Here the move serves to turn to the threat, so it ends as soon as the character faces
        // it.
        if (EndsInResume(character) && IsFacingTarget(character, *threat)) EndActionResume(character);
    } else if (distance != 0) {
        threat = nullptr;
    } else {
        // In a move that stands still, even an old threat is kept and faced; a move with steps
        // forgets it above.
        WantToFace(character, threat->position);
    }
    if (CanGoOn(character)) TurnToDesiredYaw(character);
}

void StepFacingEnemy(Character& character, float distance) {
    // Sends StepFacing down its threat branch. The time of attention isn't renewed, so an enemy
    // noticed too long ago is dropped there again when the move takes a step.
    character.attention.to = character.enemy;
    StepFacing(character, distance);
}

void Burn(Character& character, float distance) {
    if (character.burning.time <= 0) return StartRole(character, MoveRole::Stand);
    if (!character.standingOn) return;
    // Turns at once rather than by degrees, so the way out chosen in the last call counts for this
    // step.
    character.eulerAngles.y = character.gait.desiredYaw;
    if (Walk(character, 0, distance * 0.5f) && CanGoOn(character) && CanStep(character, 64)) return;
    if (!CanGoOn(character)) return;

    struct WayOut {
        float distance, angle;
    };
    // Tried in this order, and the first with a free side wins. An offset of 30 at a yaw of 350
    // makes 380, which AngleMod brings back to about 20. If none is free, the yaw stays and the
    // next call tries again.
    for (WayOut way : {WayOut{128, 30}, {32, 45}, {64, 100}, {8, 150}}) {
        LeftOrRight side = FindFreeSide(character, way.distance, way.angle);
        if (side == LeftOrRight::Neither) continue;
        character.gait.desiredYaw = GameMath::AngleMod(character.eulerAngles.y + YawAside(side, way.angle));
        return;
    }
}

// Nothing is fired here. After the step, a box 16 wide is traced along the slightly shaken view,
// and a character it meets is reported to the story unless it is untargetable.
void Stroll(Character& character, float distance) {
    constexpr float aimError = 1.5f;
    constexpr float reach = 8192;
    Approach(character, distance);
    if (!CanGoOn(character)) return;
    Vector3 angles = character.eulerAngles;
    for (int i = 0; i < 3; ++i)
        angles[i] += Random().RandomSigned() * aimError;
    Vector3 end = character.position + GameMath::AnglesToAxes(angles).forward * reach;
    TraceResult trace =
        Collision().Trace(character.position, {-8, -8, -8}, {8, 8, 8}, end, &character, ContentMask::Shot);
    if (Character* hit = trace.entity->AsCharacter(); hit && !(hit->stateFlags & StateFlag::Untargetable))
        Story().Now().FindInLineOfFire(character, *hit);
}

void CheckLanding(Character& character) {
    constexpr float shortFall = 48;
    constexpr float painfulFall = 256;
    if (!character.standingOn) {
        --character.frame; // shown again until there is ground
        return;
    }
    float fall = character.fall.startZ - character.position.z;
    // After a short fall the landing is cut off; from 48 on, the move plays out.
    if (fall < shortFall) character.RunMoveEndAction();
    if (fall <= painfulFall) return;
    // The harm grows with the square of the height: a fall of 350 gives a force of 3.5, squared
    // 12.25, and so 14 damage.
    float force = 0.01f * fall;
    Entity* world = World().GetWorldEntity();
    Damage().ApplyDamage(character, {.inflictor = world,
                                     .attacker = world,
                                     .point = character.position,
                                     .damage = static_cast<float>(2 + ToInt32(force * force)),
                                     .cause = DamageCause::Falling});
}
