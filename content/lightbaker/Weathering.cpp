/*
 * Works out a tone from the place alone. Dice gives fixed values at the corners of a grid, Bumps
 * blends them, and WeatheredTone adds up bumps of several sizes and seeds. Nothing is stored, so
 * faces that meet at a place find the same bumps there.
 */
#include "lightbaker/Weathering.h"

#include <algorithm>
#include <cmath>
#include <cstdint>

namespace {

float Dice(int x, int y, int z, uint32_t seed) {
    // Unsigned arithmetic lets negative coordinates wrap. The low 24 bits, divided by the largest
    // such number, give 0 to 1.
    uint32_t h = static_cast<uint32_t>(x) * 0x9E3779B1u ^ static_cast<uint32_t>(y) * 0x85EBCA77u ^
                 static_cast<uint32_t>(z) * 0xC2B2AE3Du ^ seed * 0x27D4EB2Fu;
    h = (h ^ (h >> 15)) * 0x2C1B3C6Du;
    h = (h ^ (h >> 12)) * 0x297A2D39u;
    return static_cast<float>((h ^ (h >> 15)) & 0xFFFFFF) / 16777215.0f;
}

// Smooth, -0.5 to 0.5, with bumps of that size.
float Bumps(Vector3 place, Vector3 size, uint32_t seed) {
    const Vector3 at{place.x / size.x, place.y / size.y, place.z / size.z};
    // A bare cast rounds toward zero and would merge the cells on both sides of it; floor puts
    // -0.23 in cell -1.
    const int x = static_cast<int>(std::floor(at.x)), y = static_cast<int>(std::floor(at.y)),
              z = static_cast<int>(std::floor(at.z));
    // Flat at 0 and 1, so that cells join without a crease.
    const auto ease = [](float t) { return t * t * (3 - 2 * t); };
    const float tx = ease(at.x - std::floor(at.x)), ty = ease(at.y - std::floor(at.y)),
                tz = ease(at.z - std::floor(at.z));
    const auto row = [&](int j, int k) {
        return std::lerp(Dice(x, y + j, z + k, seed), Dice(x + 1, y + j, z + k, seed), tx);
    };
    return std::lerp(std::lerp(row(0, 0), row(1, 0), ty), std::lerp(row(0, 1), row(1, 1), ty), tz) - 0.5f;
}

} // namespace

Vector3 WeatheredTone(Vector3 place, Vector3 normal, float grain, float toFloor) {
    float tone = 0;
    float share = 0.28f;
    for (const float size : {430.0f, 170.0f, 70.0f}) {
        // Bumps too fine for the grain are left out: at 32, size 70 goes and 170 stays. The share
        // shrinks regardless.
        if (size > 3 * grain) tone += share * Bumps(place, {size, size, size}, static_cast<uint32_t>(size));
        share *= 0.8f;
    }
    const float warmth = 0.08f * Bumps(place, {610, 610, 610}, 7);
    float dirt = 0;
    // Full up to a normal.z of 0.4 either way, none from 0.6: floors and ceilings get no dirt.
    if (const float steepness = Clamp01(3 - 5 * std::fabs(normal.z)); steepness > 0) {
        // Rain and damp run down in streaks, and splash up from the floor.
        const float streak = Bumps(place, {46, 46, 420}, 11) + 0.5f * Bumps(place, {90, 90, 700}, 13);
        dirt = std::clamp(0.9f * streak, -0.08f, 0.22f);
        // Between 0.2 and 1 times the highest splash, so never zero as a divisor.
        const float splash = HighestSplash * (0.6f + 0.8f * Bumps(place, {60, 60, 60}, 17));
        dirt += 0.24f * std::clamp(1 - toFloor / splash, 0.0f, 1.0f);
        dirt *= steepness;
    }
    const float light = 1 + tone - dirt + 0.03f;
    return {light * (1 + warmth + 0.15f * dirt), light, light * (1 - warmth - 0.2f * dirt)};
}
