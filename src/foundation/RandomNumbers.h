#pragma once

#include "foundation/Service.h"

#include <cstdint>
#include <optional>

// Dice: the same seed throws the same numbers on every machine.
class RandomNumbers {
public:
    // Every run draws other numbers unless it is given a seed.
    explicit RandomNumbers(std::optional<uint64_t> seed = {});

    // From 0 to below max; 0 for a max of 0.
    int RandomInt(int max);
    int RandomBits(int mask) { return RandomInt(32768) & mask; }
    // 0 to 1; 1 itself comes up now and then by rounding.
    float RandomUnit();
    float RandomScaled(float scale) { return RandomUnit() * scale; }
    // -1 to 1.
    float RandomSigned() { return (RandomUnit() - 0.5f) * 2; }
    float RandomSpread(float spread) { return (RandomUnit() - 0.5f) * 2 * spread; }

private:
    uint32_t Next();

    uint64_t state;
};

struct PictureRandomNumbers : RandomNumbers {
    PictureRandomNumbers() : RandomNumbers(1) {}
};

// What hurts, moves, decides or is saved throws Random(). What one only sees, such as smoke, rubble and blood, throws
// PictureRandom(): another flame in a level, or a richer picture, changes no fight.
inline RandomNumbers& Random() {
    return The<RandomNumbers>();
}

inline RandomNumbers& PictureRandom() {
    return The<PictureRandomNumbers>();
}
