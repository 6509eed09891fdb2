#pragma once

#include "characters/decisions/NavigationGoals.h"
#include "entities/Character.h"
#include "world/navigation/NavigationGraph.h"

struct Relation;

// One step of a character that walks to somebody or somewhere: chooses whom it goes to, how close it wants to get, and
// goes there, through doors and by lifts if need be. Nothing of it lasts but what the character itself remembers.
class ApproachStep {
public:
    ApproachStep(Character& character, float distance);
    void Run();

private:
    enum class Next {
        GoOn,        // with what comes next
        Again,       // the choice of an enemy begins anew
        TargetIsSet, // the rest of the choice is skipped
        Done,        // for this call
    };

    // ApproachStep.cpp: what comes before the choice, and whom a companion follows
    void PrepareBody();
    bool WaitForLeader();
    Next GoToWaitMarker();
    bool WaitForMover();
    Next FollowLeader();
    void ApplyUrgentTargets();
    void ForgetOldWay();
    bool IsTurning() const;
    void HoldGround();
    void AwaitEnemy(float seconds);
    bool LeaderRidesAway() const;

    // ApproachTarget.cpp: whether there is an enemy worth going to
    Next ChooseEnemy();
    Next ConsiderEnemy();
    bool IsWorthGoingTo(const Entity& candidate) const;
    float LastNoticed(const Relation& relation) const;
    bool HasLostTrack(const Character& candidate) const;
    Next FollowTrail(const Character& fugitive);
    Next GoToNavGoal(Entity& candidate);
    bool IsAmbushed() const;
    Next ShootOnTheWay(const Entity& goal);
    Next Hunt(Entity& candidate);
    std::optional<Vector3> AvoidComrades(Entity& enemy);
    bool StrikeInPassing(const Entity& enemy);
    bool TurnToShoot(const Entity& enemy);
    void KeepPost();

    // ApproachGait.cpp: how the character comes up to its target. True when it needs no step.
    bool Approach();
    void ChooseGait(float targetDistance);
    bool HasArrived();
    void Arrive();
    bool KeepDistance();

    // ApproachRoute.cpp: one step on the way; answers false when that was all
    bool MakeStep();
    void ChooseSpeed();
    bool ChooseRoute();
    bool GropeAbout();
    bool StepDirectly();
    bool StepToNode();
    bool IsUnderOpenDoor(Vector3 place) const;
    bool LeadsOverLink(const NavNode& from);
    bool Jump(const NavNode& landing);
    bool StayBeforeJump(bool awaitsEnemy);
    void ClimbUp();
    void JumpAcross(const NavNode& landing);
    void WalkToNode(float length);
    void ClimbOver(Vector3 place);
    bool StandUp();

    // RouteDevices.cpp: what a reached node is good for
    bool UseNode();
    bool UseDevice();
    bool IsShutBehind(const NavNode& threshold) const;
    bool UseLift();
    bool CallLiftAhead();
    bool IsLiftAt(const NavNode& stop) const;
    void UseActivators(const Entity& lift);

    void SetTarget(Entity* newTarget, TargetCode newCode, float newStopDistance) {
        target = newTarget;
        code = newCode;
        stopDistance = newStopDistance;
    }
    void Pause(float seconds);
    bool BoxFitsAt(Vector3 place) const;

    Character& character;
    float distance; // of this step
    const float now;

    EntityRef target;
    TargetCode code = TargetCode::None; // where the target comes from
    float stopDistance = 0;             // at which the character has arrived
    bool leaderPasses = false;          // and gets out of its way by himself

    RouteResult way = RouteResult::None;
    NavNode* node = nullptr; // headed for
    bool nodeReached = false;
};
