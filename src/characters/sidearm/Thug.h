#pragma once

#include "characters/sidearm/SidearmFighter.h"
#include "entities/Kinds.h"

// Thugs. They run about more than the others, and don't duck.
class Thug : public SidearmFighter {
public:
    static constexpr int32_t Kind = Kinds::Thug;

    Thug(const MapKeys& keys);
    explicit Thug(const CompanionRecord& record);

    bool DecideAttack() override;
    void PickUprightMove() override;

private:
    bool DecideShot();
    bool DecideStrike();
    void FireAside(LeftOrRight side) override;
};
