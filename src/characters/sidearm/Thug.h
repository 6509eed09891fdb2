#pragma once

#include "characters/sidearm/SidearmFighter.h"

// Thugs. They run about more than the others, and don't duck.
class Thug : public SidearmFighter {
public:
    using SidearmFighter::SidearmFighter;

    bool DecideAttack() override;
    void PickUprightMove() override;

private:
    bool DecideShot();
    bool DecideStrike();
    void FireAside(LeftOrRight side) override;
};
