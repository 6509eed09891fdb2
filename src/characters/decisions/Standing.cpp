/*
 * Runs a character that stands, with Stand as the entry. It takes the step that the frame brings,
 * settles posture and footing, and then hands over to DecideWhilePaused or DecideWhileStanding,
 * depending on whether pauseUntil is still ahead. A pause belongs to a lift or door in
 * travel.awaitedMover, to a moving ride, or to whoever else set the time. During one the character
 * may still turn, attack or get out of the way, but doesn't look at its walk targets.
 */
#include "characters/decisions/Standing.h"
#include "assets/map/MapFormat.h"
#include "characters/decisions/FrameDecisions.h"
#include "characters/decisions/NavigationGoals.h"
#include "characters/decisions/StepToward.h"
#include "characters/quarrels/CharacterQuarrels.h"
#include "characters/quarrels/Fighting.h"
#include "entities/Character.h"
#include "entities/Kinds.h"
#include "entities/LevelRecord.h"
#include "foundation/GameMath.h"
#include "foundation/Numbers.h"
#include "world/CharacterRelations.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"
#include "world/navigation/NavigationGraph.h"
#include "world/physics/EntityMovement.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"

#include <algorithm>
#include <array>

// What a character does that stands about: its posture, its footing, and the waits for lifts and doors.

namespace {

// A crouched companion gets up when its leader has.
void KeepPosture(Character& character) {
    if (!IsCrouched(character)) {
        // Size and animation can disagree; the size decides, and the animation is restarted to
        // match.
        bool playsCrouched = PlaysRole(character, MoveRole::CrouchStand) && !PlaysRole(character, MoveRole::Stand);
        if (playsCrouched) RestartRole(character, MoveRole::Stand);
        return;
    }
    // Not every character has a crouched stand, and one without it goes on to the next checks.
    if (HasRole(character, MoveRole::CrouchStand) && !PlaysRole(character, MoveRole::CrouchStand))
        return RestartRole(character, MoveRole::CrouchStand);
    const Entity* leader = character.leader;
    bool leaderStands = leader && leader->boundsMax.z > CrouchedHeight;
    // In cover it stays down, whatever its leader does.
    if (!leaderStands || character.hunt.takesCover || !HasRoomToStand(character)) return;
    SetCrouched(character, false);
    RestartRole(character, MoveRole::Stand);
}

// A step towards somebody behind it is too short for the whole turn.
void FinishTurn(Character& character) {
    constexpr float longEnough = 2;
    const Entity* other = character.attention.to;
    // An enemy or two seconds gone by end the turn, so an old cause doesn't hold the character's
    // eyes.
    bool isTurning = other && !character.enemy && Level().levelTime - character.attention.since < longEnough;
    if (isTurning && !IsFacingTarget(character, *other)) TurnToward(character, other->position);
}

// Shows the run while the character hardly gets along.
void RunInPlace(Character& character) {
    if (!HasRole(character, MoveRole::Run)) return;
    AnimationMove run = character.GetMove(MoveOfRole(character, MoveRole::Run));
    int32_t length = run.lastFrame - run.firstFrame;
    // Ten frames a second by the level's clock. With frames 40 to 46 the length is 6, so at time 4
    // it is 40 + 40 % 6 = 44. The last frame isn't shown, and a run of a single frame is left out,
    // as it would divide by zero.
    if (length > 0) character.frame = run.firstFrame + ToInt32(Level().levelTime * 10) % length;
}

bool HangsOverEdge(const Character& character) {
    constexpr float corner = 16;
    for (float x : {-corner, corner}) {
        for (float y : {-corner, corner}) {
            Vector3 start = character.position + Vector3{x, y, -23};
            // Feels from 23 to 30 units below the origin at each corner. One corner over nothing,
            // or over something other than what it stands on, is enough.
            TraceResult below = Collision().Trace(start, start - Vector3{0, 0, 7}, &character, ContentMask::Solid);
            if (below.fraction == 1 || below.entity != character.standingOn) return true;
        }
    }
    return false;
}

enum class Wait { Over, GoesOn };

Wait WaitForMover(const Character& character, const Entity& mover) {
    constexpr float thinkMargin = 0.1f;
    constexpr float nextNodeIsNear = 128;
    bool isMoving = mover.velocity != ZeroVector || mover.angularVelocity != ZeroVector;
    // Whatever moves or turns is waited for, whether the character is on it or beside it.
    if (isMoving) return Wait::GoesOn;
    bool rides = character.standingOn == &mover;
    // A sliding door at rest under the character is done only at its far end; at the near one it
    // still has to set off.
    if (mover.kindId == Kinds::SlidingDoor && rides) // a floor that moves is one too
        return mover.IsAtFarEnd() ? Wait::Over : Wait::GoesOn;
    // Beside a mover at rest there is nothing to wait for. On one, a think that is due within 0.1
    // seconds ends the wait too: at time 12 that is one due by 12.1.
    if (!rides || mover.thinkDueTime <= Level().levelTime + thinkMargin) return Wait::Over;
    const NavNode* next = Navigation().NextNodeOf(character);
    // Riding on, it gets off when the next node is less than 128 units away, or when there is
    // none. A node farther off means that the lift hasn't brought it there yet.
    return !next || Distance(next->position, character.position) < nextNodeIsNear ? Wait::Over : Wait::GoesOn;
}

void TurnAndWalk(Character& character, Vector3 point, float distance) {
    TurnToward(character, point);
    // Steps along the desired yaw, not the one that the body has reached so far.
    WalkMove(character, character.gait.desiredYaw, distance);
}

// Out from under a lift that comes down.
void LeaveFootprint(Character& character, const Entity& mover) {
    constexpr Vector2 margin{20, 20};
    const Vector2 low = Vector2(mover.absBoundsMin) - margin, high = Vector2(mover.absBoundsMax) + margin;
    const Vector3 here = character.position;
    // Height doesn't matter here, only the outline with 20 units around it; on its border the
    // character is already out.
    if (here.x <= low.x || here.x >= high.x || here.y <= low.y || here.y >= high.y) return;
    RunInPlace(character);
    if (const auto place = Navigation().FindStepOffNode(character, low, high)) TurnAndWalk(character, *place, 10);
}

void StepTowardGroundNode(Character& character, const Entity& ground) {
    NavNodeSet* nodes = Navigation().GetNodes();
    bool hasNode = nodes && (ground.routeState.flags & RouteFlag::HasNode);
    const NavNode* node = hasNode ? nodes->At(ground.routeState.node) : nullptr;
    // Ground without a node gives no direction, so the character stays where it is.
    if (node) TurnAndWalk(character, node->position, 15);
}

void DecideWhilePaused(Character& character) {
    constexpr float waitStep = 0.2f;
    if (character.travel.awaitedMover) {
        if (WaitForMover(character, *character.travel.awaitedMover) == Wait::Over) {
            character.travel.awaitedMover = nullptr;
            // Both are cleared together: with the time at 0 the next Stand goes to
            // DecideWhileStanding.
            character.gait.pauseUntil = 0;
            return;
        }
        // Renewed at each call, so the pause lasts as long as the mover is awaited.
        character.gait.pauseUntil = Level().levelTime + waitStep;
    }
    // Stand has returned already if there is no ground.
    Entity& ground = *character.standingOn;
    const bool rides = RideOf(character);
    if (rides && HangsOverEdge(character)) {
        RunInPlace(character);
        // Getting in from the edge of a lift comes before any enemy.
        return StepTowardGroundNode(character, ground);
    }
    if (!character.enemy) HearPlayer(character);
    // On a ride no enemy is picked by relations, but one that it already has or has just heard
    // still counts.
    if (character.enemy || (!rides && ChooseEnemyFromRelations(character))) {
        // A harmless character with an enemy goes no further: it neither turns to it nor attacks.
        if (!CanGoOn(character) || !character.enemy || IsHarmless(character)) return;
        WatchFor(character, *character.enemy);
        // Without a free line it waits on; to give up the attack would end the pause, and so would a step aside in
        // place of a turn.
        if (HasClearShot(character, *character.enemy)) {
            if (IsFacingTarget(character, *character.enemy) && MaintainAttack(character)) BeginAttack(character);
        } else if (!rides && !character.travel.awaitedMover) {
            // Only off a ride and with no mover awaited, as a step could take it away from the
            // lift or door.
            StepIntoView(character, *character.enemy);
        }
        return;
    }
    const Entity* mover = character.travel.awaitedMover;
    // Only a mover going up or down calls for this; a door that slides sideways doesn't.
    if (mover && mover->velocity.z != 0) LeaveFootprint(character, *mover);
}

} // namespace

void WatchFor(Character& character, const Entity& enemy) {
    constexpr float openSpace = 200;
    const float toEnemy = GameMath::YawToward(character.position, enemy.position);
    float yaw = toEnemy;
    if (!CanSee(character, enemy) && !HasClearShot(character, enemy)) {
        const Vector3 eyes = EyesOf(character);
        // The smallest turns come first, alternating sides. With the enemy at 90 degrees and walls
        // at 90 and 120, the third try looks along 60 and takes it if 200 units are open.
        const std::array aside{0, 30, -30, 60, -60, 90, -90, 120, -120, 150, -150, 180};
        const auto open = std::ranges::find_if(aside, [&](int angle) {
            const Vector3 ahead = GameMath::AnglesToAxes({0, toEnemy + static_cast<float>(angle), 0}).forward;
            return Collision().Trace(eyes, eyes + ahead * openSpace, &character, ContentMask::Solid).fraction == 1;
        });
        // If every direction is blocked, it keeps facing the enemy.
        if (open != aside.end()) yaw = GameMath::AngleMod(toEnemy + static_cast<float>(*open));
    }
    character.gait.desiredYaw = yaw;
    TurnToDesiredYaw(character);
}

void Idle(Character& character) {
    // A burning character keeps the move that it is in.
    if (character.burning.time <= 0) StartRole(character, MoveRole::Stand);
}

void Stand(Character& character, float distance) {
    constexpr float routePatience = 3;
    float now = Level().levelTime;
    if (distance != 0) WalkMove(character, character.eulerAngles.y, distance);
    // Has to follow the step, which may have ended in the character's death.
    if (!CanGoOn(character)) return;

    // Without room the wish stays set and is tried again at the next call.
    if (character.stance.wantsToStand && (!IsCrouched(character) || HasRoomToStand(character))) {
        character.stance.wantsToStand = false;
        if (IsCrouched(character)) {
            SetCrouched(character, false);
            return RestartRole(character, MoveRole::StandUp);
        }
    }
    KeepPosture(character);
    if (!character.standingOn) {
        if (!PlaysRole(character, MoveRole::Airborne)) StartRole(character, MoveRole::Airborne);
        // In the air nothing below applies, and DecideWhilePaused relies on there being ground.
        return;
    }
    // Pushed ahead at each call while the ride moves, so the pause ends a second after it stops.
    if (const Entity* ride = RideOf(character); ride && ride->velocity != ZeroVector)
        character.gait.pauseUntil = now + 1;
    // Both limits are renewed whenever it stands on the ground, so the three seconds count from
    // the last such moment.
    character.travel.stepUntil = character.travel.routeUntil = now + routePatience;
    // A companion who works at a door isn't called away from it.
    if (character.leader && PlaysRole(character, MoveRole::StoryCrouch)) return;
    FinishTurn(character);
    if (character.gait.pauseUntil > now) DecideWhilePaused(character);
    else DecideWhileStanding(character);
}
