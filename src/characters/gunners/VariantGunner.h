#pragma once

#include "characters/armed/ArmedCharacter.h"
#include "characters/gunners/GunnerKind.h"

// Guards, soldiers and troopers with one of six weapons.
class VariantGunner : public ArmedCharacter {
public:
    VariantGunner(const GunnerKind& kind, const MapKeys& keys);
    VariantGunner(const GunnerKind& kind, const CompanionRecord& record);

    bool DecideAttack() override;
    void PickUprightMove() override;
    void SayAlertLine(Character*) override {} // they shoot first

protected:
    void ListSaved(SavedFields& saved) override;
    void ActOnFrame(int32_t action) override;

private:
    struct Aim {
        Vector3 muzzle;
        Vector3 direction;
        float distance;
    };

    void Init();
    void EndIdleMove() override;
    void CryInPain(Character*) override {}
    int32_t WeaponItem() const override { return Weapon().item; }

    // Decisions
    const GunnerWeapon& Weapon() const;
    const GunnerMoves& Attacks() const { return gunner.attacks[arm]; }
    bool Carries(GunnerArm::Index weapon) const { return arm == weapon; }
    bool StepAside() override;
    bool AttackWalking();

    // What frames do
    void FireWeapon();
    // The heavy gun's three rounds at a time.
    void FireVolley();
    void FireAside();
    void RepeatFire();
    void FinishShot();
    void PlayReloadSound();
    // Breaks off to load.
    bool LoadIfEmpty(int32_t magazine);
    bool PauseInBurst();
    // The standing, walking or running one of three moves, as its attack was.
    void GoOnAfterAttack(int32_t firstMove);

    Aim AimAtEnemy() const;
    bool FindClearPath();
    void Shoot(const Aim& aim);
    void FireHeavyRound(const Aim& aim);
    void FireFlame(const Aim& aim);
    void PlayShotSound(int32_t catalogueEntry, float range = 300);

    const GunnerKind& gunner;
    GunnerArm::Index arm = GunnerArm::Shotgun;
    int32_t shotsFired = 0; // since it last loaded
    int32_t burstRound = 0;
    int32_t burstPause = 0; // steps of the pause so far; 0: none
    int32_t flameSound = 0;
    bool mustPump = false; // the shotgun, before its next shot
};
