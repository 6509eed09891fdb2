#pragma once

#include "characters/armed/CharacterKind.h"
#include "characters/base/Actor.h"

struct CompanionRecord;

// The characters that carry weapons: fighters, guards and those who go along with the player.
// They talk when nothing threatens them.
class ArmedCharacter : public Actor {
public:
    void PickIdleMove() override;
    // Turns to the other one, or goes out of its way.
    void ChooseTurn(Entity* other, bool toward) override;
    // The player has launched something at it.
    void AvoidMissile(float secondsLeft) override;
    // It burns, and runs about.
    void RunBurning() override;
    void SayAlertLine(Character* other) override;

    void RunFrameAction() override;
    void RunMoveEndAction() override;

    void Pain(const Hit& hit) override;
    void Die(const Hit& hit) override;

    virtual int32_t WeaponItem() const = 0; // ItemIndex

protected:
    ArmedCharacter(const CharacterKind& kind, const MapKeys& keys) : Actor(kind.moves.Moves(), keys), kind(kind) {}
    // Comes along from another level.
    ArmedCharacter(const CharacterKind& kind, const CompanionRecord& record);

    // --- Set-up (ArmedCharacter.cpp)
    // Instead of `BecomeKind`: with the models and the moves of the kind.
    void InitBody();
    // Instead of `StartAtSpawn`.
    void StartAsCompanion(const CompanionRecord& record);

    bool HasWeaponInHand() const { return (*model.slots)[BodySlot::Weapon].IsWhole(); }

    // --- Moves: what the kind adds to the actions that all share
    virtual void ActOnFrame(int32_t action) = 0;
    virtual void EndIdleMove() = 0;
    virtual void EndMove(int32_t /*action*/) {}

    // --- Attacks (Attacks.cpp)
    // True, for `DecideAttack` to pass on.
    bool StartAttack(int32_t move);
    // Starts the move when the player threatens it with fire and it can step back.
    bool BackOffFromFire(int32_t move);
    // By one of the two moves, with its eyes on the enemy. The better it fights, the more often.
    bool StepToFreeSide(float room, int32_t rightMove, int32_t leftMove);
    virtual bool StepAside() = 0;
    // Whether something was in the way of its last step. It forgets that with the question.
    bool TakeStepBlocked();
    // Before a gun that points at it, it doesn't stand still. The shot goes off all the same.
    void ReconsiderWhileFiring(float distance, int32_t moveWhenAside);

    // --- Voices (Voices.cpp)
    // And not against him: he may have killed a friend.
    bool FightsBesidePlayer() const;
    // For long enough to say something in a fight again.
    bool HasBeenSilent() const;
    virtual void SayAttackLine();
    virtual void CryInPain(Character* attacker) = 0;
    virtual void CryDying(Character* attacker);

    virtual bool CanFlinch() const { return true; }

    const CharacterKind& kind;
    std::span<const int32_t> gestures = kind.gestures;

private:
    // Neither when it stays.
    LeftOrRight ChooseSideStep(float room);
    void SayPainLine(Character* attacker);
    void SayDeathLine(Character* attacker);
    int32_t ChoosePainMove(const Entity& attacker, int32_t part) const;
    DeathFall ChooseFall(int32_t part) const;
    void FallDown(const DeathFall& fall);
    void FlyWith(const Entity& missile);
};
