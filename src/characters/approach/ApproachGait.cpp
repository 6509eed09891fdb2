/*
 * Chooses between walking, running and standing by the kind of target and the distance to it.
 * Approach looks for an arrival or a blocked place first and leaves the rest to KeepDistance. True
 * means that the step is dealt with: the character stands, has backed off or has dropped its
 * target.
 */
#include "characters/approach/ApproachStep.h"
#include "characters/decisions/NavigationGoals.h"
#include "characters/decisions/Standing.h"
#include "characters/decisions/StepToward.h"
#include "entities/Character.h"
#include "foundation/GameMath.h"
#include "world/physics/Pose.h"

#include <algorithm>

// How a character comes up to its target, and keeps its distance there.

bool ApproachStep::Approach() {
    // A leader who passes gets no gait and no arrival here, only the check in KeepDistance.
    bool followsLeader = code == TargetCode::Leader && !leaderPasses;
    if (code == TargetCode::Post) {
        if (IsUpright(character) && PlaysRole(character, MoveRole::Run)) StartRole(character, MoveRole::Walk);
    } else if (code == TargetCode::WalkTarget || code == TargetCode::NavGoal || followsLeader) {
        float targetDistance = Distance(character.position, target->position);
        if (IsUpright(character)) ChooseGait(targetDistance);
        bool isVolume = target->collisionKind == CollisionKind::Trigger; // it walks into those
        if (!isVolume && stopDistance > targetDistance) {
            if (HasArrived()) {
                Arrive();
                return true;
            }
        } else if (!isVolume && target->collisionKind != CollisionKind::Box && targetDistance < 64 &&
                   !HasRoomAt(character, target->position, character.boundsMax.z)) {
            // A later time is kept: at 20, a holdsOutUntil of 22 becomes 24, but 30 stays 30.
            // takesCover has to be read before it is cleared below.
            constexpr float coverPause = 4; // or he'd choose the same place again
            if (character.hunt.takesCover)
                character.hunt.holdsOutUntil = std::max(character.hunt.holdsOutUntil, now + coverPause);
            character.hunt.takesCover = false;
            ForgetTarget(character, code);
            return true;
        }
    }
    return KeepDistance();
}

// Running leaves gait.hurries alone, and so does a stroll that already plays. Without a walk, the
// character keeps the move it has.
void ApproachStep::ChooseGait(float targetDistance) {
    constexpr float strollingDistance = 256;
    bool strolls = code == TargetCode::Leader && targetDistance < strollingDistance;
    if (strolls && HasRole(character, MoveRole::Walk)) {
        if (PlaysRole(character, MoveRole::Walk)) return;
        RestartRole(character, MoveRole::Walk);
    } else if (target == character.enemy || (target->stateFlags & StateFlag::DrawsRunners)) {
        return StartRole(character, MoveRole::Run);
    } else if (HasRole(character, MoveRole::Walk)) {
        StartRole(character, MoveRole::Walk);
    } else {
        return;
    }
    // ChooseSpeed can stretch the step of one who hurries by 2.5, which would be too fast for a
    // walk.
    character.gait.hurries = false;
}

// Not with a leader who is still going on.
bool ApproachStep::HasArrived() {
    constexpr float standingSpeed = 50;
    if (code != TargetCode::Leader) return true;
    // A player at speed 49 has stopped, one at 50 hasn't; falling counts too. Any other leader has
    // to be a Character, since the result of AsCharacter is dereferenced.
    return target->isPlayer ? Length(target->velocity) < standingSpeed : IsStanding(*target->AsCharacter());
}

void ApproachStep::Arrive() {
    StartRole(character, MoveRole::Stand);
    // One who takes cover keeps his place, as he means to stay there.
    if (code == TargetCode::NavGoal && !character.hunt.takesCover) character.hunt.place = nullptr;
    if (code != TargetCode::WalkTarget) return;
    bool isHome = target == character.home;
    // The flag is on the home itself; once it is cleared, ChooseGait no longer runs there because
    // of it.
    if (isHome) target->stateFlags &= ~StateFlag::DrawsRunners;
    // Home is always let go, even with KeepsWalkers; any other target with that flag stays the
    // walk target.
    if (isHome || !(target->stateFlags & StateFlag::KeepsWalkers)) character.walk.target = nullptr;
    if (isHome) FaceAsBefore(character);
}

// Near enough to somebody it doesn't fight, a character stands still, or steps back when it is in the way.
bool ApproachStep::KeepDistance() {
    constexpr float smallestDistance = 0.1f;
    constexpr float stepBack = 64;
    // Enemies and things that answer a touch are left out, so the character can come right up to
    // them. A stopDistance of 0.1 or less turns this off.
    bool isInCompany =
        target != character.enemy && !target->answersTouch && stopDistance > smallestDistance &&
        Distance(character.position, target->position) < stopDistance &&
        NavigationGraph::IsWayFree(character.position, target->position, NavHull::Point, IsCrouched(character));
    if (!isInCompany) return false;
    bool waitsOnLift = RideOf(*target) && target->velocity == ZeroVector;
    bool isAimedAt = character.leader && character.leader->orders.pointedEnemy == target;
    if (isAimedAt || waitsOnLift || !ShouldFollow(character, *target)) {
        StartRole(character, MoveRole::Stand);
        return true;
    }
    // From x = 30 with the target at 0, the point lies at 94. The character goes only `distance`
    // towards it, and the result is true even if that move fails.
    Vector3 away = character.position - target->position;
    GameMath::NormalizeInPlace(away);
    EntityRef place = PointAt(character.position + away * stepBack);
    MoveTowardEntity(character, *place, distance);
    return true;
}
