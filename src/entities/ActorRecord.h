#pragma once

#include "entities/EntityRef.h"
#include "foundation/AnimationMove.h"
#include "foundation/Vector.h"

#include <array>
#include <cstdint>

// The moves that decisions ask for by their purpose; each character kind names its own, 0: it has none.
namespace MoveRole {
enum Index : int32_t {
    Stand,
    CrouchStand,
    Run,
    Walk,
    CrouchRun,
    Airborne,
    CrouchDown,
    StandUp,
    GoalWalk,
    GoalRun,
    GoalWalkBack,
    GoalRunBack,
    GoalCrouchWalk,
    SideStepRight,
    SideStepLeft,
    PathJump,
    JumpLand,
    BackOff,
    Rest,
    // What the story lets somebody act out
    StoryWalk,
    StoryCrouch,
    Beaten,
    Collapse,
    Agree,
    Count,
};
} // namespace MoveRole

namespace ActorFlag {
inline constexpr int32_t HoldPosition = 0x1;
inline constexpr int32_t SaysNothing = 0x4;  // shocked by fire, or kept quiet by the story
inline constexpr int32_t TakenAsGoal = 0x8;  // of a point: a character is on its way there, and runs
inline constexpr int32_t AttackOrder = 0x20; // the player's third order: go where he points
inline constexpr int32_t CloseCombat = 0x40; // carries no gun
inline constexpr int32_t LeavesHeights = 0x80;
inline constexpr int32_t StandUpRequest = 0x100;
inline constexpr int32_t HasGoal = 0x200;    // its walk target comes before any enemy
inline constexpr int32_t NoStepping = 0x400; // stays on level ground
inline constexpr int32_t RequestedGoal = 0x1000;
inline constexpr int32_t KeptGoal = 0x2000;   // of a walk target: stays one after arrival
inline constexpr int32_t StoryOrder = 0x4000; // an order to go that the story takes
inline constexpr int32_t Immune = 0x8000;     // to all damage, and to quarrels
inline constexpr int32_t KeepsGesturing = 0x10000;
inline constexpr int32_t ClimbsToNode = 0x20000;
inline constexpr int32_t WaitOrder = 0x40000; // waits at its marker
inline constexpr int32_t GoingToGoal = 0x80000;
inline constexpr int32_t FastFrames = 0x200000; // plays its moves at two and a half times the speed
inline constexpr int32_t StopsAtPlayerClips = 0x400000;
inline constexpr int32_t NoNavigation = 0x800000;
inline constexpr int32_t TiltsToSlope = 0x1000000;
inline constexpr int32_t Talks = 0x2000000;
inline constexpr int32_t AimsAside = 0x4000000;   // fires to the side and doesn't turn for it
inline constexpr int32_t StepBlocked = 0x8000000; // the last step of a walking routine
inline constexpr int32_t Hurries = 0x10000000;
inline constexpr int32_t HurriesMore = 0x20000000;
inline constexpr int32_t ReactionPending = 0x40000000; // has noticed the player and needs a moment
} // namespace ActorFlag

// What only animated characters carry: the move they play, their temper and the state of their decisions.
struct ActorRecord {
    AnimationMove currentMove;
    int32_t currentMoveId = 0;
    int32_t flags = 0; // ActorFlag
    float scale = 0;
    EntityRef talkPartner;
    float attackRange = 0;
    float awarenessRange = 0;
    float standHeight = 0; // top of the box when upright
    EntityRef threatEntity;
    std::array<int32_t, MoveRole::Count> roleMoves{}; // move id of each role
    float pauseUntil = 0;
    int32_t seenLinkCount = 0;
    float talkSearchTime = 0;
    float lastDodgeTime = 0;
    float sideStepTime = 0;
    int32_t sideStepSide = 0;
    float pathWaitUntil = 0;
    Vector3 progressPlace; // where a runner was when it last got along
    float progressTime = 0;
    float chaseTime = 0; // of its last step after somebody
    bool diedCrouched = false;
    int32_t corpseSteps = 0; // thinks since its body lies there
};
