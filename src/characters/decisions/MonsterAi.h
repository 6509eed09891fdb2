#pragma once

#include "entities/EntityRef.h"
#include "foundation/Service.h"
#include "foundation/Vector.h"

#include <cstdint>
#include <memory>
#include <vector>

// Where a character keeps whom it may walk to: each code but the first and the last names one of its references.
enum class TargetCode : int32_t {
    None,
    Enemy,
    Threat,
    RouteTarget,
    WaitMarker,
    FollowTarget,
    CombatPoint,
    WalkTarget,
    FiredBy, // what opens a door that was in the way
    Burner,
    NavGoal,
    LastSeen, // a place, not a reference
};

enum class Side : int32_t { Neither = 0, Left = 1, Right = 2 };

// What characters decide, whatever their kind.
//
// Any walk may lead a character into a trap that kills it, so what decides for it stops when CanGoOn says no.
class MonsterAi {
public:
    static constexpr float LongestStep = 32;  // that a character takes at once
    static constexpr float WaitingArea = 140; // around a companion's marker, and around its partner
    // Of Entity::holdUntil: looks for no cover any more until it has attacked.
    static constexpr float HoldsOutUntilAttack = 99999;

    MonsterAi();
    ~MonsterAi();

    // --- Senses (Senses.cpp)
    // From eye to eye. The thick line has to leave room for a shot.
    bool CanSee(Entity& looker, const Entity& target, bool thick = false) const;
    bool HasClearLineBetweenEyes(const Entity& first, const Entity& second) const;
    // The other lies in the cone that the entity faces.
    bool IsInFront(const Entity& entity, const Entity& other) const;
    // In the narrow one that it aims at.
    bool IsFacingTarget(const Entity& entity, const Entity& other) const;
    // A shot is heard for two seconds; `memory` counts from then.
    bool HasHeardShotOf(const Entity& shooter, float memory) const;
    bool IsInAimCone(Vector3 angles, const Entity& from, const Entity& to) const;
    Side SideOfEntity(const Entity& entity, const Entity& other) const;
    // The box at the position doesn't lie wholly in something solid.
    bool IsBoxSweepFree(Vector3 position, Vector3 mins, Vector3 maxs, const Entity* ignored, int32_t mask) const;
    // Whether the character could go that far at this angle to its yaw, and would have ground there and see its enemy:
    // -1 for a way at a negative angle, 1 at a positive one, 0 for none. Side 1 tries the angle as it is, 0 its
    // negative first, any other one of the two at random.
    int32_t ProbeDirection(Entity& character, float distance, float angle, int32_t side) const;

    // --- What the frames of a move do with the distance they come with; the numbers are those of the move tables
    void StandRoutine(Entity& character, float distance);            // 1
    void IdleOrKeepMove(Entity& character);                          // 2
    void FaceEnemyAndWalkRoutine(Entity& character, float distance); // 3
    void ChaseAndAttackRoutine(Entity& character, float distance);   // 4
    void StrafeRoutine(Entity& character, float distance);           // 5
    void DodgeRoutine(Entity& character, float distance);            // 6
    void WalkTowardGoal(Entity& character, float distance);          // 7
    void WalkForwardRoutine(Entity& character, float distance);      // 8
    void WalkTowardEnemy(Entity& character, float distance);         // 9
    void MoveTowardTargetRoutine(Entity& character, float distance); // 10
    void RunAndCheckLineOfFire(Entity& character, float distance);   // 11

    // --- Steps (StepToward.cpp)
    // Straight at the target if possible, else past what is in the way. False when it got nowhere, or only aside.
    bool MoveTowardEntity(Entity& character, Entity& target, float distance);
    // In a frame of a landing: waits for the ground, and feels a long fall.
    void CheckLanding(Entity& character);

    // --- Goals (NavigationGoals.cpp)
    // Sends the character to a place from which it can deal with the target, mostly out of its sight.
    bool SetNavigationGoal(Entity& character, Entity* target, bool byRequest);
    // To a place close by; it has three seconds. 0: as near as usual.
    void SendWalking(Entity& character, Vector3 place, float nearEnough);
    // For somebody who wants to get past.
    void MakeWay(Entity& character, const Entity& passer);
    // Its next steps lead out of the other's way.
    void SteerClearOf(Entity& character, const Entity& other);
    void ClearEntityRef(Entity& character, TargetCode code);
    bool IsEntityRefEmpty(Entity& character, TargetCode code);
    // Stands for a place where an entity is asked for. It belongs to no level and lasts as long as a reference names
    // it.
    EntityRef PointAt(Vector3 position);

    // --- Decisions that several routines share
    // Whether the character takes cover or gathers with others instead of attacking; it has a goal then.
    bool EvaluateEnemy(Entity& character);
    bool ShouldFollowPartner(const Entity& character, const Entity& partner) const;
    void StartRunOrLowMove(Entity& character);
    // Whom an idle character talks to.
    bool FindTarget(Entity& character);
    // Says what the character has to say to its talk partner. The two sets of voices use different lines.
    void FrameVoiceLine(Entity& character, bool firstVoiceSet);

    // --- Ends of moves (EndActions.cpp, Corpse.cpp)
    void EndActionResume(Entity& character);
    void EndActionReconsider(Entity& character);
    void EndActionSettleCorpse(Entity& character);
    void StartActionMove0OnGround(Entity& character);
    void StartActionMove2OrLow(Entity& character);
    void ChooseFollowMove(Entity& character);

private:
    bool TryStepTo(Entity& character, Vector3& place);
    void ReactToObstacle(Entity& character, Vector3 place, Vector3 direction);
    bool WalkAround(Entity& character, Entity& target, float distance);
    bool IsFootingSupported(Entity& character, Vector3 before);

    void DecideWhilePaused(Entity& character);
    void StepTowardGroundNode(Entity& character, const Entity& ground);
    void DecideWhileStanding(Entity& character);

    void SettleCorpseStep(Entity& character);

    struct SteerQuestion {
        const Entity* character = nullptr;
        const Entity* other = nullptr;
        Vector3 from, to;
        float time = -1;
    };
    SteerQuestion lastSteer; // crowds ask the same again and again
    std::vector<std::unique_ptr<Entity>> points;
};

inline MonsterAi& Decisions() {
    return *service<MonsterAi>;
}
