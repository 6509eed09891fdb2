/*
 * Moves one character a step towards whoever or whatever it should go to in this call. Run first
 * settles the body and the reasons to stand still, then looks for a target, with the order of the
 * choices as their priority. A choice answers through Next whether the later ones still count, and
 * leaves its result in target, code and stopDistance for the steps that follow. What has to
 * outlast the call, such as a pause or an awaited mover, is written to the character.
 */
#include "characters/approach/ApproachStep.h"

#include "assets/map/MapFormat.h"
#include "characters/decisions/FrameDecisions.h"
#include "characters/decisions/Standing.h"
#include "characters/decisions/StepToward.h"
#include "characters/markers/PlacesToGo.h"
#include "characters/markers/RoutePoint.h"
#include "entities/Character.h"
#include "entities/Kinds.h"
#include "entities/LevelRecord.h"
#include "foundation/GameMath.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"

#include <algorithm>
#include <cmath>

namespace {

// Whoever rides on something that stands still doesn't count as moving, even when his own velocity
// isn't zero.
bool IsMovingAndNear(const Character& character, const Entity& other) {
    constexpr float closeBy = 72;
    const Entity* ground = RideOf(other);
    return other.velocity != ZeroVector && !(ground && ground->velocity == ZeroVector) &&
           Distance(character.position, other.position) < closeBy;
}

} // namespace

void Approach(Character& character, float distance) {
    ApproachStep(character, distance).Run();
}

ApproachStep::ApproachStep(Character& character, float distance)
    : character(character), distance(distance), now(Level().levelTime) {}

void ApproachStep::Run() {
    PrepareBody();
    if (!character.standingOn) {
        if (!PlaysRole(character, MoveRole::Airborne)) StartRole(character, MoveRole::Airborne);
        return;
    }
    if (WaitForLeader()) return;
    // A climber keeps the way up through the air until it has landed.
    if (character.travel.climbsToNode) character.travel.climbsToNode = false;
    else character.stateFlags &= ~StateFlag::Flying;

    Next next = GoToWaitMarker();
    // A character on its way to its wait marker gets TargetIsSet above, so neither movers nor
    // pauses, leader or enemies hold it up here.
    if (next == Next::GoOn && WaitForMover()) return;
    if (next == Next::GoOn) next = FollowLeader();
    if (next == Next::GoOn) next = ChooseEnemy();
    // TargetIsSet gets past this line: it skips the remaining choices, but the urgent targets
    // below can still replace what was found.
    if (next == Next::Done || !CanGoOn(character)) return;

    ApplyUrgentTargets();
    ForgetOldWay();
    // ForgetOldWay compares the new target with the old value of this field, so it has to run
    // before the assignment and after the urgent targets.
    character.travel.headingFor = target;
    if (!target) return StartRole(character, MoveRole::Stand);
    if (LeaderRidesAway()) {
        Pause(2);
        return RestartRole(character, MoveRole::Stand);
    }
    if (Approach()) return;
    // One of the two must be there, because AwaitEnemy, which both branches end in, looks towards
    // the hunted one when there is no enemy.
    if ((character.enemy || character.hunt.whom) && !IsCrouched(character)) {
        if (!character.travel.progress.GetsOn(character.position, IsTurning(), now)) return HoldGround();
        if (character.travel.progress.Wavers(character.position, now) && !HasErrand(character)) return AwaitEnemy(2);
    }
    if (MakeStep() && CanGoOn(character)) character.travel.steerTarget = target;
}

bool ApproachStep::IsTurning() const {
    constexpr float turnedEnough = 30;
    return std::fabs(GameMath::AngleDelta(character.eulerAngles.y, character.gait.desiredYaw)) > turnedEnough;
}

// It stands for a moment, ready for its enemy, and then thinks of another way.
void ApproachStep::HoldGround() {
    if (const NavNode* next = Navigation().NextNodeOf(character)) Navigation().NoticeBarrier(character, *next);
    AwaitEnemy(1);
}

// The pause works in later calls, where WaitForMover keeps the character standing until it is
// over. A hunting place is given up here unless it is a route point, which is kept.
void ApproachStep::AwaitEnemy(float seconds) {
    Pause(seconds);
    LoseRoute(character);
    bool goesByStory = character.hunt.place && IsRoutePoint(*character.hunt.place);
    if (!goesByStory) character.hunt.GiveUpPlace();
    RestartRole(character, IsCrouched(character) ? MoveRole::CrouchStand : MoveRole::Stand);
    WatchFor(character, character.enemy ? *character.enemy : *character.hunt.whom);
}

// Whoever changes his mind doesn't run on to the next node first, unless he is in the air, on a lift or on his way into
// cover.
void ApproachStep::ForgetOldWay() {
    constexpr float sameWay = 128;
    const Entity* before = character.travel.headingFor;
    const bool isFree = !RideOf(character) && !(character.stateFlags & StateFlag::Flying);
    if (character.hunt.takesCover || !isFree || !target || before == target) return;
    // A new target close to the old one keeps the route: 100 units apart changes nothing, 200
    // units apart drops it. Without an earlier target the route is dropped too.
    if (!before || Distance(before->position, target->position) > sameWay) LoseRoute(character);
}

void ApproachStep::PrepareBody() {
    constexpr float crouchTime = 5;
    // A step of 10 becomes 15, but none gets longer than LongestStep. FollowLeader sets the hurry
    // later in Run, so it tells here only from the next call on.
    if (character.gait.hurries) distance = std::min(distance * 1.5f, LongestStep);
    if (IsCrouched(character)) {
        if (!PlaysRole(character, MoveRole::CrouchRun)) RestartRole(character, MoveRole::CrouchRun);
        // Renewed with each step, so the time to crouch runs out five seconds after the last one.
        character.stance.crouchesUntil = now + crouchTime;
    }
    float& roll = character.eulerAngles.z;
    // A roll of 10 goes to 8, then 6.4 and so on. Shrinking alone would never reach zero, so the
    // last unit is cut off.
    roll = std::fabs(roll) > 1 ? roll * 0.8f : 0;
}

void ApproachStep::Pause(float seconds) {
    character.gait.pauseUntil = now + seconds;
}

bool ApproachStep::BoxFitsAt(Vector3 place) const {
    return IsBoxFree(place, character.boundsMin, character.boundsMax, &character, ContentMask::Player);
}

// Nobody follows into deep water, and who waits at its marker stays there unless it was just hurt.
bool ApproachStep::WaitForLeader() {
    constexpr float painTime = 2;
    if (!character.leader) return false;
    if (character.leader->liquid.level >= LiquidLevel::Waist) {
        StartRole(character, MoveRole::Stand);
        return true;
    }
    const Entity* marker = character.orders.waitMarker;
    if (!marker || !character.orders.isToWait) return false;
    const Entity* enemy = character.enemy;
    bool strikes =
        enemy && HasBlade(character) && Distance(character.position, enemy->position) <= Character::StrikeReach;
    bool isAtMarker = Distance(character.position, marker->position) < WaitingArea;
    // If the pain lasts until 10, the character is calm again only after 12.
    bool isCalm = now - painTime > character.vitals.painUntil;
    // An enemy within reach of its blade, a place to take cover or somebody to make way for also
    // frees it from waiting.
    if (strikes || !isAtMarker || !isCalm || character.hunt.takesCover || IsMakingWay(character)) return false;
    RestartRole(character, MoveRole::Stand);
    Pause(1);
    return true;
}

// Outside the waiting area the marker becomes the target. Inside it the hunt is dropped and the
// call ends, so no enemy is chosen there.
ApproachStep::Next ApproachStep::GoToWaitMarker() {
    if (!BelongsAtMarker(character)) return Next::GoOn;
    if (Distance(character.position, character.orders.waitMarker->position) >= WaitingArea) {
        SetTarget(character.orders.waitMarker, TargetCode::WaitMarker, WaitingArea);
        return Next::TargetIsSet;
    }
    character.hunt.takesCover = false;
    character.hunt.whom = nullptr;
    RestartRole(character, MoveRole::Stand);
    return Next::Done;
}

bool ApproachStep::WaitForMover() {
    if (character.gait.pauseUntil > now) {
        StartRole(character, MoveRole::Stand);
        return true;
    }
    const Entity* ground = RideOf(character);
    // The pause set here stops the following calls, not this one, which goes on to the awaited
    // mover.
    if (ground && ground->velocity != ZeroVector) {
        Pause(0.5f);
        StartRole(character, MoveRole::Stand);
    }
    const Entity* mover = character.travel.awaitedMover;
    if (!mover) return false;
    if (mover->velocity != ZeroVector) {
        StartRole(character, MoveRole::Stand);
        Pause(0.2f);
        return true;
    }
    // A resting mover is forgotten only when its next think is more than a tenth of a second away.
    // Until then later calls look at it again.
    if (mover->thinkDueTime > now + 0.1f) character.travel.awaitedMover = nullptr;
    return false;
}

ApproachStep::Next ApproachStep::FollowLeader() {
    constexpr float hurryDistance = 384;
    constexpr float riderDistance = 48;
    constexpr float gatheringDistance = 256;
    // Set before anything is checked, so the leader remains the target when this answers GoOn and
    // no later choice replaces him. Without a leader this clears the target.
    SetTarget(character.leader, TargetCode::Leader, WaitingArea);
    const Character* leader = character.leader;
    if (!leader) return Next::GoOn;
    if (IsMovingAndNear(character, *leader)) {
        leaderPasses = true;
        return Next::TargetIsSet;
    }
    float leaderDistance = Distance(character.position, leader->position);
    if (leaderDistance > hurryDistance) character.gait.hurries = true;
    if (RideOf(*leader)) {
        // Only sideways movement counts, so a leader going straight up or down is still
        // approached, and more closely than usual. When he is carried sideways, the character
        // waits for what he stands on.
        if (leader->velocity.x == 0 && leader->velocity.y == 0) {
            stopDistance = riderDistance;
            return Next::TargetIsSet;
        }
        Pause(0.2f);
        character.travel.awaitedMover = leader->standingOn;
        StartRole(character, MoveRole::Stand);
        return Next::Done;
    }
    float sinceOrder = now - leader->orders.last.time;
    // Ten seconds after a friendly order, a character 300 units away still gathers, while one 200
    // units away goes on to look for enemies. In the first five seconds the distance doesn't
    // matter.
    bool gathers = leader->orders.last.tone == Tone::Friendly && sinceOrder < 20 &&
                   (sinceOrder < 5 || leaderDistance > gatheringDistance);
    return gathers ? Next::TargetIsSet : Next::GoOn;
}

// These come before whomever else the character goes to.
void ApproachStep::ApplyUrgentTargets() {
    constexpr float usualStopDistance = 128;
    Entity* goal = character.walk.target;
    // A walk target gives way to a target already chosen, unless the character is making way or on
    // an errand.
    if (goal && (!target || IsMakingWay(character) || character.walk.isErrand)) {
        bool isVolume = goal->collisionKind == CollisionKind::Trigger;
        // A volume has to be entered, so its stop distance is zero. Other goals use their own
        // distance, or 128 if they have none.
        float stop = goal->asGoal.nearEnough != 0 ? goal->asGoal.nearEnough : usualStopDistance;
        SetTarget(goal, TargetCode::WalkTarget, isVolume ? 0 : stop);
    }
    // Stands last so that it replaces every other target while the character burns.
    if (character.burning.time > 0 && character.burning.by) SetTarget(character.burning.by, TargetCode::Burner, 64);
}

// Needs a target: with neither target nor leader the comparison would hold and nothing could be
// dereferenced. Run returns before that.
bool ApproachStep::LeaderRidesAway() const {
    const Entity* ground = target == character.leader ? RideOf(*target) : nullptr;
    return ground && ground->velocity != ZeroVector;
}
