/*
 * Hashes lattice cells into repeatable numbers, blends neighbouring cells into smooth bumps and
 * sums ever finer layers of them.
 */
#include "texturewriter/Noise.h"

#include <cmath>

float CellNoise(int x, int y, uint32_t seed) {
    uint32_t h = static_cast<uint32_t>(x) * 0x9E3779B1u ^ static_cast<uint32_t>(y) * 0x85EBCA77u ^ seed * 0xC2B2AE3Du;
    h = (h ^ (h >> 15)) * 0x2C1B3C6Du;
    h = (h ^ (h >> 12)) * 0x297A2D39u;
    return static_cast<float>((h ^ (h >> 15)) & 0xFFFFFF) / 16777215.0f;
}

static float SmoothNoise(float u, float v, int columns, int rows, uint32_t seed) {
    float x = u * static_cast<float>(columns), y = v * static_cast<float>(rows);
    float left = std::floor(x), top = std::floor(y);
    auto ease = [](float t) { return t * t * (3 - 2 * t); };
    float fx = ease(x - left), fy = ease(y - top);
    // The lattice closes on itself so that opposite edges of the picture match: with 8 columns,
    // cell 8 reads cell 0 and cell -1 reads cell 7.
    auto wrap = [](float i, int count) { return ((static_cast<int>(i) % count) + count) % count; };
    auto at = [&](float i, float j) { return CellNoise(wrap(i, columns), wrap(j, rows), seed); };
    float upper = at(left, top) + (at(left + 1, top) - at(left, top)) * fx;
    float lower = at(left, top + 1) + (at(left + 1, top + 1) - at(left, top + 1)) * fx;
    return upper + (lower - upper) * fy;
}

float SmoothNoise(float u, float v, int cells, uint32_t seed) {
    return SmoothNoise(u, v, cells, cells, seed);
}

float GrainNoise(float u, float v, int columns, int rows, int octaves, uint32_t seed) {
    float sum = 0, weight = 0.5f, total = 0;
    for (int i = 0; i < octaves; ++i) {
        // Doubling keeps the cell counts whole, so the finer layers tile too.
        sum += weight * SmoothNoise(u, v, columns << i, rows << i, seed + static_cast<uint32_t>(i) * 17);
        total += weight;
        weight *= 0.5f;
    }
    // Dividing by the weights used keeps the result within 0 to 1: two octaves weigh 0.5 + 0.25 =
    // 0.75. At least one octave is needed, or this is 0 / 0.
    return sum / total;
}

float CloudNoise(float u, float v, int cells, int octaves, uint32_t seed) {
    return GrainNoise(u, v, cells, cells, octaves, seed);
}
