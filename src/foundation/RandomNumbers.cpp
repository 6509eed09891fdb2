/*
 * Each draw moves one 64-bit state on by a constant step and scrambles a copy of it, so the order
 * of calls decides who gets which number.
 */
#include "foundation/RandomNumbers.h"

#include <random>

RandomNumbers::RandomNumbers(std::optional<uint64_t> seed) : state(seed ? *seed : std::random_device()()) {}

int RandomNumbers::RandomInt(int max) {
    // Scales instead of taking a remainder: a draw of 0x80000000 with a max of 6 gives 3.
    return static_cast<int>(static_cast<uint64_t>(Next()) * static_cast<uint32_t>(max) >> 32);
}

float RandomNumbers::RandomUnit() {
    return static_cast<float>(Next() * 0x1p-32);
}

// SplitMix64: small, quick, and any seed will do.
uint32_t RandomNumbers::Next() {
    uint64_t mixed = state += 0x9E3779B97F4A7C15;
    mixed = (mixed ^ mixed >> 30) * 0xBF58476D1CE4E5B9;
    mixed = (mixed ^ mixed >> 27) * 0x94D049BB133111EB;
    return static_cast<uint32_t>(mixed >> 32);
}
