#pragma once

#include "characters/armed/CharacterKind.h"
#include "characters/base/AnimatedMonster.h"

#include <string>
#include <string_view>

struct CompanionRecord;

// The characters that carry weapons, kinds 18 and 21 to 25: fighters, guards and those who go along with the player.
// They talk when nothing threatens them.
class ArmedCharacter : public AnimatedMonster {
public:
    bool AttackChoiceCheckA() override { return true; }
    bool AttackChoiceCheckB() override { return true; }
    bool ChaseCheck() override { return true; }
    bool TargetSearchCheck() override { return true; }
    bool StandMoveCheck() override { return true; }
    bool ForgetEnemyCheck() override { return true; }

    bool OnCheckAttack() override;
    void PickIdleMove() override;
    // Turns to the other one, or goes out of its way.
    void DodgeShot(Entity* other, bool toward) override;
    // It burns, and runs about.
    void ForgetEnemy(Entity* other) override;

    void Pain(Entity* attacker, float knockback, float damageTaken, int32_t part);
    void Die(Entity* inflictor, Entity* attacker, int32_t damageDealt, Vector3 point, int32_t part);

protected:
    ArmedCharacter(const CharacterKind& kind, const PairListMap& keys, SpawnKeyScratch& scratch)
        : AnimatedMonster(kind.moves.Moves(), keys, scratch), kind(kind) {}
    // Comes along from another level.
    ArmedCharacter(const CharacterKind& kind, const CompanionRecord& record);

    // A kind's constructor sets up the body, adds its weapon and whatever else is its own, and ends with one of the two
    // starts.
    void InitBody(std::string_view headModel = "head");
    void LoadModel(size_t slot, std::string_view name);
    void StartAtSpawn(std::string_view itemClassName);
    void StartAsCompanion(const CompanionRecord& record);

    bool HasWeaponInHand() const { return (*modelSlots)[WeaponSlot].hiddenMeshMask == 0; }
    void ShowWeapon(bool shown) { (*modelSlots)[WeaponSlot].hiddenMeshMask = shown ? 0 : 3; }

    virtual void SayPainLine(Entity& attacker) = 0;
    virtual void SayDeathLine(Entity& attacker) = 0;
    // As ItemTable::GiveForVariant knows it.
    virtual std::string DroppedWeapon() const = 0;

    static constexpr size_t WeaponSlot = 3;
    const CharacterKind& kind;

private:
    void LoadSkins();
    int32_t ChoosePainMove(Entity& attacker, int32_t part) const;
    const DeathFall& ChooseFall(int32_t part) const;
    void FallDown(const DeathFall& fall);
};
