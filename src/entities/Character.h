#pragma once

#include "entities/CharacterParts.h"
#include "entities/Entity.h"
#include "foundation/AnimationMove.h"

#include <array>
#include <memory>

struct PlayerRecord;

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

// Whoever can fight, talk and be remembered: people, beasts and the player. Those who decide for themselves are actors.
class Character : public Entity {
public:
    static constexpr float ArmsLength = 128;     // who is nearer can soon be struck
    static constexpr float ThreatDistance = 200; // a weapon in the hand of who is nearer means a fight
    static constexpr float StrikeReach = 96;     // from how near one attacks with a blade in his hand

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
    int32_t relationPlace = -1; // place in the table of relations; -1: none
    int32_t temperament = 0;    // from 1, timid, to 7, fearless
    int32_t money = 0;
    std::string groupName;  // who joins a fight together
    int32_t storyFlags = 0; // of the player: StoryFlags.h; others have their own
    Outfit outfit;
    float scale = 1; // how much larger than its model
    LevelPlan plan;

    // --- The move it plays
    CurrentMove currentMove;
    std::array<int32_t, MoveRole::Count> roleMoves{}; // its move for each role
    bool playsFast = false;                           // at two and a half times the speed
    Stance stance;
    Gait gait;

    // --- Whom it deals with
    CharacterRef enemy;
    CharacterRef leader; // whom a companion follows
    Reaction reaction;
    Sighting enemySeen; // the last one
    Attention attention;
    Voice voice;
    Dialogue dialogue;
    Orders orders;
    Footsteps footsteps;
    Noise noise; // its last one

    // --- Where it goes
    EntityRef post;
    EntityRef home;
    WalkPlan walk;
    Hunt hunt;
    Travel travel;
    Territory territory;

    // --- How it fights, and what that does to it
    Armament attack;
    float lastActivityTime = 0; // when it last warned somebody, looked for cover, or struck in passing
    bool isImmune = false;      // to all damage, and to quarrels
    Vitals vitals;
    Burning burning;
    Fall fall;
    Death death;

    // --- What decisions ask of it; the player does nothing.
    virtual bool CanFight() const { return true; }
    virtual bool DecideAttack() { return false; }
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

// The player as all rooms know him. What he does stands in `player/PlayerEntity.h`.
class PlayerCharacter : public Character {
public:
    PlayerCharacter();
    ~PlayerCharacter() override;

    PlayerCharacter* AsPlayer() override { return this; }

    // What the game keeps of him alone.
    PlayerRecord& Record() { return *record; }
    const PlayerRecord& Record() const { return *record; }

private:
    const std::unique_ptr<PlayerRecord> record;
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
