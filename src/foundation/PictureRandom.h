#pragma once

#include "foundation/RandomNumbers.h"
#include "foundation/Service.h"

// The picture draws from dice of its own, so that what is shown, and how richly, changes nothing that happens.
struct PictureRandomNumbers : RandomNumbers {
    PictureRandomNumbers() : RandomNumbers(1) {}
};

inline RandomNumbers& PictureRandom() {
    return The<PictureRandomNumbers>();
}
