#pragma once

#include "characters/armed/ArmedCharacter.h"
#include "characters/sidearm/SidearmKind.h"

namespace SidearmOption {
inline constexpr int32_t CloseCombat = 0x40;
inline constexpr int32_t NoLightSampling = 0x80;
} // namespace SidearmOption

// Bruisers, scouts, and thugs with ways of their own: they have a pistol, or a club when their spawn options say so.
class SidearmFighter : public ArmedCharacter {
public:
    SidearmFighter(const SidearmKind& kind, const MapKeys& keys);
    SidearmFighter(const SidearmKind& kind, const CompanionRecord& record);

    bool DecideAttack() override;
    void PickUprightMove() override;

protected:
    bool StrikesOnly() const { return attack.isClose; }
    bool StepAside() override;
    void ActOnFrame(int32_t action) override;
    // What comes before it may stand and fire: a shot from where it crouches, or drawing.
    bool ActBeforeShot();
    // When it has the room; one that strikes can't do it crouched.
    bool StandUpToStrike();
    void StartStrike();

    // The shot leaves the hand this far ahead.
    void FireAimedBullets(float forwardOffset, bool fromLeftHand);
    // While it steps to a side, with the other hand.
    virtual void FireAside(LeftOrRight side);

    const SidearmKind& sidearm;

private:
    void Init();
    void EndIdleMove() override;
    void EndMove(int32_t action) override;
    bool CanFlinch() const override;
    void CryInPain(Character* attacker) override;
    void CryDying(Character* attacker) override;
    int32_t WeaponItem() const override;

    // Decisions
    bool AimsSteadily() const;
    bool ChangePosture();
    // True when that takes a while.
    bool DrawGun();
    bool DecideShot();
    bool DecideStrike();

    // What frames do
    bool PauseFire();
    int32_t BlowDamage() const;
    void MeleeStrike();
    void SayStrikeLine();
    void CloseIn();
    void TurnWhenNotFacing();
    void FaceTarget();

    int32_t shotsFired = 0; // since it last loaded
};
