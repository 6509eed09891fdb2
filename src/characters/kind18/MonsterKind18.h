#pragma once

#include "characters/armed/ArmedCharacter.h"

// Thugs with a pistol (kind 18), or with a club when their spawn options say so.
class MonsterKind18 : public ArmedCharacter {
public:
    MonsterKind18(const PairListMap& keys, SpawnKeyScratch& scratch);
    explicit MonsterKind18(const CompanionRecord& record);

    bool AlertLineCheck() override { return true; }
    void SayAlertLine(Entity* other) override;
    bool DecideAttack() override;
    void PickUprightMove() override;

    void RunFrameEvent(bool firstRecord) override;
    void RunMoveEndAction() override;

private:
    static const MoveTable Moves;
    static const CharacterKind Kind;

    void Init();

    // Decisions
    bool DecideShot();
    bool StepAside(Vector3 direction);
    bool DecideStrike();
    bool StandUpToStrike();

    // What frames do
    void FireAimedBullets(float forwardOffset, bool fromLeftHand);
    // Runs past its enemy and fires to the side. 1: to its left.
    void FireWhileAdvancing(int32_t side);
    void ReconsiderWhileFiring(Entity& target, float distance);
    void MeleeStrike();
    void FrameCloseIn();
    void EndActionFindTarget();

    void SayPainLine(Entity& attacker) override;
    void SayDeathLine(Entity& attacker) override;
    std::string DroppedWeapon() const override { return "carried43"; }

    // A line only when it has been silent for a while.
    void SaySometimes(int32_t category, int32_t lineCount);
};
