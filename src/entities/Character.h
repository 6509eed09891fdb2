#pragma once

#include "entities/CharacterParts.h"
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

// What is heard of a character in a step. The first two count on by the kind of surface underfoot, 0 to 8.
namespace StepEvent {
inline constexpr int32_t Footstep = 2;
inline constexpr int32_t Landing = 11;
inline constexpr int32_t HardLanding = 20;
inline constexpr int32_t VeryHardLanding = 21;
} // namespace StepEvent

namespace ActorFlag {
inline constexpr int32_t StaysWhenFacing = 0x1; // takes no step toward whom it faces, but may step aside
inline constexpr int32_t SaysNothing = 0x4;     // shocked by fire, or kept quiet by the story
inline constexpr int32_t AttackOrder = 0x20;    // the player's third order: go where he points
inline constexpr int32_t CloseCombat = 0x40;    // carries no gun
inline constexpr int32_t LeavesHeights = 0x80;
inline constexpr int32_t StandUpRequest = 0x100;
inline constexpr int32_t ErrandComesFirst = 0x200; // its walk target comes before any enemy
inline constexpr int32_t StaysInCover = 0x1000;
inline constexpr int32_t StoryOrder = 0x4000; // an order to go that the story takes
inline constexpr int32_t Immune = 0x8000;     // to all damage, and to quarrels
inline constexpr int32_t KeepsGesturing = 0x10000;
inline constexpr int32_t ClimbsToNode = 0x20000;
inline constexpr int32_t WaitOrder = 0x40000; // waits at its marker
inline constexpr int32_t TakesCover = 0x80000;
inline constexpr int32_t FastFrames = 0x200000; // plays its moves at two and a half times the speed
inline constexpr int32_t StopsAtPlayerClips = 0x400000;
inline constexpr int32_t NoNavigation = 0x800000;
inline constexpr int32_t TiltsToSlope = 0x1000000;
inline constexpr int32_t Talks = 0x2000000;
inline constexpr int32_t AimsAside = 0x4000000;   // fires to the side and doesn't turn for it
inline constexpr int32_t StepBlocked = 0x8000000; // the last step of a move that walks
inline constexpr int32_t Hurries = 0x10000000;
inline constexpr int32_t HurriesMore = 0x20000000;
inline constexpr int32_t ReactionPending = 0x40000000; // has noticed the player and needs a moment
} // namespace ActorFlag

// Whoever can fight, talk and be remembered: people, beasts and the player. Those who decide for themselves are actors.
class Character : public Entity {
public:
    static constexpr float ArmsLength = 128; // who is nearer can soon be struck

    Character() = default;
    // From a block of a map's entity text.
    Character(const MapKeys& keys);

    Character* AsCharacter() override { return this; }

    // By its temperament.
    bool IsTimid() const { return temperament <= 2; }
    bool IsBold() const { return temperament >= 4; }
    bool IsFearless() const { return temperament >= 7; }

    // --- Who it is
    int32_t person = 0;         // CharacterNames.h
    int32_t actorFlags = 0;     // ActorFlag
    int32_t relationPlace = -1; // place in the table of relations; -1: none
    int32_t voiceSet = 0;       // VoiceSet
    int32_t temperament = 0;    // from 1, timid, to 7, fearless
    int32_t money = 0;
    std::string groupName; // who joins a fight together
    Outfit outfit;
    float scale = 1; // how much larger than its model
    LevelPlan plan;

    // --- The move it plays
    AnimationMove currentMove;
    int32_t currentMoveId = 0;
    std::array<int32_t, MoveRole::Count> roleMoves{}; // move id of each role
    float standHeight = 0;                            // top of the box when upright
    float pauseUntil = 0;                             // it stands there so long, unless it fights
    float desiredYaw = 0;
    float turnSpeed = 0;

    // --- Whom it deals with
    CharacterRef enemy;
    CharacterRef killer; // none if it was nobody
    CharacterRef leader; // whom a companion follows
    CharacterRef talkPartner;
    Attention attention;
    int32_t warningLevel = 0;
    PlayerOrder lastOrder; // that the player has given

    // --- Where it goes
    EntityRef walkTarget; // an errand
    EntityRef navGoal;    // from where it can deal with whom it hunts
    EntityRef hunted;     // and whom that is, or what it hides from
    EntityRef post;
    EntityRef home;
    EntityRef waitMarker; // where a companion was told to wait
    Travel travel;
    int32_t seenLinkCount = 0;

    // --- How it fights
    float attackRange = 0;
    float awarenessRange = 0;
    int32_t aimSpreadShift = 0;
    int32_t bulletDamage = 0;
    float fireHeat = 0;
    float reactionDelay = 0;
    float joinDelay = 0;     // seconds until it takes over a quarrel of its group
    float holdsOutUntil = 0; // takes no cover
    float crouchesUntil = 0;
    float lastActivityTime = 0;
    SideStep lastSideStep;
    Sighting enemySeen; // the last one

    // --- What others hear of it
    SpokenLine lastLine;
    float speechEndTime = 0;
    float talkSearchTime = 0;
    Footsteps footsteps;
    Noise noise; // its last one

    // --- Life and death
    static constexpr float AirSupply = 12; // seconds under water
    float airUntil = 0;
    float painDebounceUntil = 0;
    float liquidDamageUntil = 0;
    int32_t regenCounter = 0; // steps since it got a point of health back
    Burning burning;
    Fall fall;
    int32_t shatterHealth = 0;
    int32_t deathCause = 0;
    int32_t corpseThinks = 0; // thinks since its body lies there

    // --- Story
    int32_t storyFlags = 0;
    CharacterRef pointedEnemy; // whom the player has sent his companions against
    Territory territory;

    // It stands as it is for so long, whoever comes or hurts it, but not once it is dead. The player walks on.
    void HoldStill(float seconds) {
        velocity = {};
        SetThinkDue(seconds);
    }
    // What one calls who has no name of his own; empty: as his side is called in this chapter.
    virtual std::string_view CommonName() const { return {}; }

    // --- What decisions ask of it; the player does nothing.
    virtual bool CanFight() const { return true; }
    virtual bool DecideAttack() { return false; }
    virtual float StrikeReach() const { return 96; } // from how near it attacks with a blade in its hand
    // It is in somebody's way, who moves it about or wants to get past.
    virtual void WalkTo(Vector3) {}
    virtual void SteerClearOf(const Entity&) {}
    // A shot is on its way from there.
    virtual void SeekCover(Entity&) {}
    virtual void TakeHurt(Character*, float) {}
    // Shows how much a part of the body has taken.
    virtual void UpdateDamageSkin(int32_t /*part*/, int32_t /*mesh*/) {}
    // When it dies: at once, and before the story hears of it.
    virtual void LayDown(const Entity&) {}
    virtual void DropItemAndFireDeathTargets() {}
    virtual void PickUprightMove() {}
    virtual void PickIdleMove() {}
    void TurnTo(Entity* other) { ChooseTurn(other, true); }
    void GiveWay(Entity* other) { ChooseTurn(other, false); }
    virtual void RunBurning() {}
    virtual void SayAlertLine(Character*) {}
    // The player has launched something at it.
    virtual void AvoidMissile(float) {}

    // --- The move it plays: what it does on the frame that shows, and on the first one, counted from the lowest
    const AnimationFrame& CurrentFrame() const { return currentMove.At(frame); }
    const AnimationFrame& FirstFrame() const { return currentMove.At(currentMove.LowestFrame()); }
    virtual void RunFrameDecision() {}
    virtual void SetMove(int32_t) {}
    virtual void RunFrameAction() {}
    virtual void RunMoveEndAction() {}
    virtual AnimationMove GetMove(int32_t) { return {}; }

protected:
    // Turns to somebody, or out of his way.
    virtual void ChooseTurn(Entity* /*other*/, bool /*toward*/) {}
};

inline CharacterRef& CharacterRef::operator=(Entity* entity) {
    reference = entity ? entity->AsCharacter() : nullptr;
    return *this;
}
inline Character* CharacterRef::Get() const {
    return static_cast<Character*>(reference.Get());
}

// Somebody whom the other leads, such as a companion of the player.
inline bool Follows(const Entity& follower, const Entity& other) {
    const Character* character = follower.AsCharacter();
    return character && character->leader == &other;
}

inline bool IsBurning(const Entity& entity) {
    const Character* character = entity.AsCharacter();
    return character && character->burning.time > 0;
}

// None for nobody, and for everything that is no character.
inline Character* ToCharacter(Entity* entity) {
    return entity ? entity->AsCharacter() : nullptr;
}
inline const Character* ToCharacter(const Entity* entity) {
    return entity ? entity->AsCharacter() : nullptr;
}
