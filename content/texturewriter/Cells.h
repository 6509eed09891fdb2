#pragma once

#include <algorithm>
#include <cmath>

// A cell of a regular layout: which one, and how far the point lies from its edges (in units of the picture).
struct Cell {
    int column, row;
    float u, v; // 0 to 1 inside the cell
    float edge;
};

inline Cell FindCell(float u, float v, int columns, int rows, float shift) {
    float y = v * static_cast<float>(rows);
    int row = static_cast<int>(y);
    float x = (u + (row % 2 != 0 ? shift / static_cast<float>(columns) : 0)) * static_cast<float>(columns);
    int column = static_cast<int>(std::floor(x));
    float inX = x - static_cast<float>(column), inY = y - static_cast<float>(row);
    float toX = std::min(inX, 1 - inX) / static_cast<float>(columns);
    float toY = std::min(inY, 1 - inY) / static_cast<float>(rows);
    return {column % columns, row, inX, inY, std::min(toX, toY)};
}
