#pragma once

#include "foundation/GameMath.h"
#include "foundation/Service.h"

// The picture draws from dice of its own, so that what is shown, and how richly, changes nothing that happens.
struct PictureDice : GameMath {
    PictureDice() : GameMath(1) {}
};

inline GameMath& Dice() {
    return The<PictureDice>();
}
