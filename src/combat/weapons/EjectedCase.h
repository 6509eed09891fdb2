#pragma once

#include "combat/damage/Rubble.h"

// The small pieces that fly out of the player's weapons.
class EjectedCase : public Rubble {
public:
    explicit EjectedCase(int32_t kind);
    void Launch(const PlayerCharacter& player);

private:
    void Age() override { eulerAngles += angularVelocity; }
};
