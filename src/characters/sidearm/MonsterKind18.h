#pragma once

#include "characters/sidearm/SidearmFighter.h"

// Thugs. They run about more than the others, and don't duck.
class MonsterKind18 : public SidearmFighter {
public:
    MonsterKind18(const PairListMap& keys, SpawnKeyScratch& scratch);
    explicit MonsterKind18(const CompanionRecord& record);

    bool DecideAttack() override;
    void PickUprightMove() override;

private:
    bool DecideShot();
    bool DecideStrike();
    void FireAside(int32_t side) override;
};
