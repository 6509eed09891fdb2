#pragma once

#include <cstdint>

// A cell of a regular layout: which one, and how far the point lies from its edges (in units of the picture).
struct Cell {
    int column, row;
    float u, v; // 0 to 1 inside the cell
    float edge;
};

// Each second row is shifted by that share of a cell; their sides lie up to `uneven` of one off.
Cell FindCell(float u, float v, int columns, int rows, float shift, float uneven = 0);

// The flat side on which a point lies, of those that a stone has broken into.
struct Facet {
    float light = 0; // -1 to 1: how it faces the light from above and the left
    float edge = 0;  // how far the next one is, in widths of a facet
    float below = 0; // how far the point lies below the middle, in the same widths
};

Facet FindFacet(float u, float v, int columns, int rows, uint32_t seed);
