/*
 * Finds which cell of a repeating layout holds a point: FindCell for rows of rectangles with
 * uneven borders, FindFacet for the irregular areas around scattered points. Both wrap cell
 * numbers before asking for noise, so a cell beyond one edge of the picture gets the same noise as
 * its counterpart at the other.
 */
#include "texturewriter/Cells.h"

#include "texturewriter/Noise.h"

#include <algorithm>
#include <cmath>

namespace {

int Wrapped(int i, int count) {
    // A remainder keeps the sign of the dividend: -1 of 4 gives -1, and adding 4 brings it to 3.
    return (i % count + count) % count;
}

// Which of the cells between moved borders holds a place, and how far these lie from it.
struct Span {
    int index;
    float before, after;
};

template <class Border> Span FindSpan(float place, const Border& border) {
    int index = static_cast<int>(std::floor(place));
    // One step is enough as long as no border strays a full cell from its whole number.
    if (place < border(index)) --index;
    else if (place >= border(index + 1)) ++index;
    return {index, place - border(index), border(index + 1) - place};
}

} // namespace

Cell FindCell(float u, float v, int columns, int rows, float shift, float uneven) {
    const Span row = FindSpan(v * static_cast<float>(rows), [&](int i) {
        return static_cast<float>(i) + 0.5f * uneven * (CellNoise(Wrapped(i, rows), 0, 471) - 0.5f);
    });
    const int inRows = Wrapped(row.index, rows);
    const Span column = FindSpan(u * static_cast<float>(columns) + (inRows % 2 != 0 ? shift : 0), [&](int i) {
        return static_cast<float>(i) + uneven * (CellNoise(Wrapped(i, columns), inRows, 473) - 0.5f);
    });
    return {Wrapped(column.index, columns), inRows, column.before / (column.before + column.after),
            row.before / (row.before + row.after),
            std::min(std::min(column.before, column.after) / static_cast<float>(columns),
                     std::min(row.before, row.after) / static_cast<float>(rows))};
}

Facet FindFacet(float u, float v, int columns, int rows, uint32_t seed) {
    const float x = u * static_cast<float>(columns), y = v * static_cast<float>(rows);
    const int left = static_cast<int>(std::floor(x)), top = static_cast<int>(std::floor(y));
    float nearest = 9, second = 9, light = 0, below = 0;
    for (int row = top - 1; row <= top + 1; ++row)
        for (int column = left - 1; column <= left + 1; ++column) {
            const int i = Wrapped(column, columns), j = Wrapped(row, rows);
            const float down = y - static_cast<float>(row) - 0.1f - 0.8f * CellNoise(i, j, seed + 1);
            const float away = std::hypot(static_cast<float>(column) + 0.1f + 0.8f * CellNoise(i, j, seed) - x, down);
            // This needs the old nearest, so it comes first: with nearest 0.5 and away 0.3, the
            // 0.5 moves down to second before 0.3 replaces it.
            second = std::min(second, std::max(nearest, away));
            if (away >= nearest) continue;
            nearest = away;
            light = 2 * CellNoise(i, j, seed + 2) - 1;
            below = down;
        }
    return {light, second - nearest, below};
}
