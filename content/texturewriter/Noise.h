#pragma once

#include <cstdint>

// Noise that repeats, so that pictures made of it tile. Coordinates run from 0 to 1 over the picture.

// One random number, 0 to 1, for a cell of a lattice.
float CellNoise(int x, int y, uint32_t seed);
// Smooth, 0 to 1, with `cells` bumps across the picture.
float SmoothNoise(float u, float v, int cells, uint32_t seed);
// Several sizes of bumps on top of each other.
float CloudNoise(float u, float v, int cells, int octaves, uint32_t seed);
// The same, stretched: with fewer rows than columns it runs along v like the grain of wood.
float GrainNoise(float u, float v, int columns, int rows, int octaves, uint32_t seed);
