#pragma once

#include "foundation/GameMath.h"
#include "foundation/Service.h"

// The picture draws from dice of its own, so that what is shown, and how richly, changes nothing that happens.
struct PictureRandomNumbers : GameMath {
    PictureRandomNumbers() : GameMath(1) {}
};

inline GameMath& PictureRandom() {
    return The<PictureRandomNumbers>();
}
