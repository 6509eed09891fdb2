#pragma once

#include "entities/Entity.h"
#include "foundation/AnimationMove.h"

#include <array>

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
inline constexpr int32_t AttackOrder = 0x20; // the player's third order: go where he points
inline constexpr int32_t CloseCombat = 0x40; // carries no gun
inline constexpr int32_t LeavesHeights = 0x80;
inline constexpr int32_t StandUpRequest = 0x100;
inline constexpr int32_t HasGoal = 0x200; // its walk target comes before any enemy
inline constexpr int32_t RequestedGoal = 0x1000;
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

// The last voice line a character said.
struct SpokenLine {
    int32_t category = 0;
    int32_t index = 0;
    int32_t replyCategory = 0;
    SoundEventId lastVoiceLineEvent;
};

// Whoever can fight, talk and be remembered: people, beasts and the player. Those who decide for themselves are actors.
class Character : public Entity {
public:
    Character() = default;
    // From a block of a map's entity text.
    Character(const MapKeys& keys);

    Character* AsCharacter() override { return this; }

    // --- Who it is
    int32_t characterId = 0;       // CharacterNames.h
    int32_t actorFlags = 0;        // ActorFlag
    int32_t participantIndex = -1; // place in the table of relations; -1: none
    int32_t bodyKind = 0;
    float scale = 0;
    int32_t modelVariant = 0;
    int32_t skinVariant = 0;
    std::string skinNames;
    std::string groupName;

    // --- The move it plays
    AnimationMove currentMove;
    int32_t currentMoveId = 0;
    std::array<int32_t, MoveRole::Count> roleMoves{}; // move id of each role
    float standHeight = 0;                            // top of the box when upright
    float pauseUntil = 0;
    float desiredYaw = 0;

    // --- Whom it deals with
    CharacterRef enemy;
    CharacterRef followTarget; // whom a companion follows
    CharacterRef talkPartner;
    EntityRef threatEntity;
    std::string leaderName;
    int32_t warningLevel = 0;
    int32_t playerHitCount = 0;
    int32_t orderMode = 0;
    float orderTime = 0;

    // --- Where it goes
    EntityRef walkTarget;
    EntityRef steerTarget;
    EntityRef navGoal;
    EntityRef routeTarget;
    EntityRef combatPoint;
    EntityRef homeMarker;
    EntityRef waitMarker;
    EntityRef leader;
    std::string combatPointLabel;
    std::string pendingChaseLabel;
    std::string deathLabel;
    int32_t noRouteCount = 0;
    int32_t seenLinkCount = 0;
    float navQueryTime = 0;
    float coverSearchTime = 0;
    float pathWaitUntil = 0;
    Vector3 progressPlace; // where a runner was when it last got along
    float progressTime = 0;
    float chaseTime = 0; // of its last step after somebody
    float sideStepTime = 0;
    int32_t sideStepSide = 0;

    // --- How it fights
    float attackRange = 0;
    float awarenessRange = 0;
    int32_t aimSpreadShift = 0;
    int32_t bulletDamage = 0;
    float fireHeat = 0;
    float reactionDelay = 0;
    float holdUntil = 0;
    float lowStanceUntil = 0;
    float lastDodgeTime = 0;
    float lastActivityTime = 0;
    float alertTime = 0;
    Vector3 alertPoint;

    // --- What others hear of it
    SpokenLine lastLine;
    float speechEndTime = 0;
    float talkSearchTime = 0;
    Vector3 lastFootstepPosition;
    float lastFootstepTime = 0;
    float shotNoiseTime = 0;
    Vector3 shotNoiseOrigin;
    Vector3 shotAngles;
    int32_t shotNoiseFlag = 0;

    // --- Life and death
    int32_t shatterHealth = 0;
    int32_t deathCause = 0;
    float painDebounceUntil = 0;
    float liquidDamageUntil = 0;
    float airUntil = 0;
    float fallStartZ = 0;
    float lastAirborneTime = 0;
    bool diedCrouched = false;
    int32_t corpseSteps = 0; // thinks since its body lies there

    // --- Story
    int32_t storyFlags = 0;
    CharacterRef engagedCharacter;
    EntityRef zoneTrigger;
    float zoneEnteredAt = 0;
    int32_t zoneNumber = 0;

    // --- What decisions ask of it; the player does nothing.
    virtual bool DecideAttack() { return false; }
    // It is in somebody's way, who moves it about or wants to get past.
    virtual void WalkTo(Vector3) {}
    virtual void SteerClearOf(const Entity&) {}
    // A shot is on its way from there.
    virtual void SeekCover(Entity&) {}
    virtual void TakeHurt(Character*, float) {}
    // Shows how much a part of the body has taken.
    virtual void UpdateDamageSkin(int32_t /*part*/, int32_t /*subPart*/) {}
    // When it dies: at once, and before the story hears of it.
    virtual void LayDown(const Entity&) {}
    virtual void DropItemAndFireDeathTargets() {}
    virtual void PickUprightMove() {}
    virtual void PickIdleMove() {}
    virtual void DodgeShot(Entity*, bool) {}
    virtual void ForgetEnemy() {}
    virtual void SayAlertLine(Character*) {}
    // The player has launched a shell at it.
    virtual void AvoidShell(float) {}

    // --- The move it plays. firstRecord asks for the first record of the move instead of the current frame's.
    virtual float FrameDistance(bool) { return 0; }
    virtual bool RunsAndAims(bool) { return false; }
    virtual int32_t FrameAiId(bool) { return 0; }
    virtual int32_t FrameEventId(bool) { return 0; }
    virtual int32_t MoveEndActionId() { return 0; }
    virtual void RunFrameAi(bool, float) {}
    virtual void SetMove(int32_t) {}
    virtual void RunFrameEvent(bool) {}
    virtual void RunMoveEndAction() {}
    virtual AnimationMove GetMove(int32_t) { return {}; }
};

inline CharacterRef& CharacterRef::operator=(Entity* entity) {
    reference = entity ? entity->AsCharacter() : nullptr;
    return *this;
}
inline Character* CharacterRef::Get() const {
    return static_cast<Character*>(reference.Get());
}

// None for nobody, and for everything that is no character.
inline Character* ToCharacter(Entity* entity) {
    return entity ? entity->AsCharacter() : nullptr;
}
inline const Character* ToCharacter(const Entity* entity) {
    return entity ? entity->AsCharacter() : nullptr;
}
