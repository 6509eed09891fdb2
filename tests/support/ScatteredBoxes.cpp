#include "support/ScatteredBoxes.h"

#include <algorithm>
#include <numeric>
#include <vector>

MapSource ScatteredBoxes(int count, std::mt19937& random) {
    // Each box keeps to a cell of its own, as overlapping ones would cut the map into countless splinters.
    constexpr int rows = 20, layers = 6, cellWidth = 120, cellHeight = 100;
    std::vector<int> cells(rows * rows * layers);
    std::iota(cells.begin(), cells.end(), 0);
    std::ranges::shuffle(cells, random);
    cells.resize(count);

    const SideLook look{"wall", SurfaceFlag::NoDraw}; // nobody looks at so many faces
    MapSource source;
    source.AddRoom({-1200, -1200, -300}, {1200, 1200, 300}, "wall");
    for (SourceBrush& wall : source.World().brushes) {
        for (SourceSide& side : wall.sides)
            side.look = look;
    }
    auto random8 = [&](int low, int high) {
        return static_cast<float>(8 * std::uniform_int_distribution(low, high)(random));
    };
    for (int cell : cells) {
        Vector3 corner{static_cast<float>(cell % rows * cellWidth - 1200),
                       static_cast<float>(cell / rows % rows * cellWidth - 1200),
                       static_cast<float>(cell / rows / rows * cellHeight - 300)};
        Vector3 mins = corner + Vector3{random8(0, 5), random8(0, 5), random8(0, 4)};
        Vector3 size{random8(2, 9), random8(2, 9), random8(2, 7)};
        bool isWater = cell % 5 == 0;
        SourceBrush brush =
            SourceBrush::Box(mins, mins + size, look, isWater ? ContentFlag::Water : ContentFlag::Solid);
        if (cell % 3 == 0) {
            // A slope from the lower edge on one side to the upper edge on the other.
            Vector3 normal = Normalized({size.z, 0, size.x});
            brush.sides.push_back({{normal, Dot(normal, mins + Vector3{size.x, 0, 0})}, look});
        }
        source.World().brushes.push_back(brush);
    }
    return source;
}
