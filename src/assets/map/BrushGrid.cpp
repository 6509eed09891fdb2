/*
 * Divides the box of the world model into cells and lists for each cell the brushes whose boxes
 * come within Reach of it. The constructor collects the brushes, counts the entries per cell and
 * then fills one flat array, `inCells`, which `firstInCell` cuts into a run for each cell.
 * FindNear takes the cell that holds the middle of a box and returns its run without a search.
 * Without nodes, or beyond a limit, `size` is zero and FindNear refuses every box, so callers need
 * another way to find brushes.
 */
#include "assets/map/BrushGrid.h"

#include "assets/map/MapData.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numeric>

namespace {

constexpr float CellSize = 64;
constexpr std::array<float, 3> Reach{40, 40, 48}; // how far around a cell it knows all brushes: a body and a step

BrushGrid::BoxedBrush BoxAround(const MapData& map, int32_t number) {
    // Starts endless and shrinks only by planes that look exactly along an axis. Slanted sides are
    // ignored, so the box may be larger than the brush but not smaller.
    constexpr float endless = std::numeric_limits<float>::infinity();
    const MapBrush& brush = map.brushes[number];
    BrushGrid::BoxedBrush box{{-endless, -endless, -endless}, {endless, endless, endless}, brush.contents, number};
    for (int32_t i = 0; i < brush.sideCount; ++i) {
        const MapPlane& plane = map.planes[map.brushSides[brush.firstSide + i].planeIndex];
        for (int axis = 0; axis < 3; ++axis) {
            if (plane.normal[axis] == 1) box.maxs[axis] = std::min(box.maxs[axis], plane.distance);
            // A plane that looks down the axis has its distance with the sign turned: -32 means a
            // lower bound at 32.
            if (plane.normal[axis] == -1) box.mins[axis] = std::max(box.mins[axis], -plane.distance);
        }
    }
    return box;
}

} // namespace

BrushGrid::BrushGrid(const MapData& map) {
    constexpr float mostCells = 1 << 20; // no real level has more, nor brushes in so many
    if (map.nodeCount == 0) return;
    const MapModel& world = map.models[0];
    corner = world.mins;
    std::array<float, 3> cells;
    for (int axis = 0; axis < 3; ++axis)
        cells[axis] = std::max(std::ceil((world.maxs[axis] - world.mins[axis]) / CellSize), 1.0f);
    // Compared as floats, before the cast, because huge counts wouldn't fit an integer. The
    // negation also refuses NaN.
    if (!(cells[0] * cells[1] * cells[2] <= mostCells)) return;
    std::ranges::transform(cells, size.begin(), [](float count) { return static_cast<int32_t>(count); });

    TakeBrushes(map);
    float places = 0;
    for (const BoxedBrush& brush : brushes)
        places += static_cast<float>(CellsNear(brush).Count());
    // `inCells` holds brush numbers in 16 bits, and its length is limited to 4 * 2^20 = 4194304
    // entries.
    if (brushes.size() > UINT16_MAX || places > 4 * mostCells) {
        size = {};
        return;
    }
    // One element more than there are cells, so that the last run has an end too.
    firstInCell.resize(static_cast<size_t>(size[0]) * size[1] * size[2] + 1);
    for (const BoxedBrush& brush : brushes)
        ForEachCellNear(brush, [&](size_t cell) { ++firstInCell[cell]; });
    // Makes each element the end of its cell's run: counts of 2, 0, 3 and the extra 0 become 2, 2,
    // 5, 5. Filling counts them down to the starts: 0, 2, 2, 5.
    std::partial_sum(firstInCell.begin(), firstInCell.end(), firstInCell.begin());
    inCells.resize(firstInCell.back());
    // Backwards, because each run is filled from its end; so the numbers rise within a cell.
    for (size_t i = brushes.size(); i-- > 0;)
        ForEachCellNear(brushes[i], [&](size_t cell) { inCells[--firstInCell[cell]] = static_cast<uint16_t>(i); });
}

// Those of the world alone: the others stand elsewhere by now.
void BrushGrid::TakeBrushes(const MapData& map) {
    std::vector<bool> isTaken(map.brushCount);
    std::vector<int32_t> open{map.models[0].headNode};
    while (!open.empty()) {
        const int32_t number = open.back();
        open.pop_back();
        if (number >= 0) {
            open.insert(open.end(), map.nodes[number].children.begin(), map.nodes[number].children.end());
            continue;
        }
        // Negative numbers are leaves: -1 is leaf 0, -4 is leaf 3.
        const MapLeaf& leaf = map.leaves[-1 - number];
        for (int32_t i = 0; i < leaf.leafBrushCount; ++i) {
            const int32_t brush = map.leafBrushes[leaf.firstLeafBrush + i];
            // Several leaves may name the same brush, which must be listed once. One without sides
            // would get an endless box and land in every cell.
            if (isTaken[brush] || map.brushes[brush].sideCount == 0) continue;
            isTaken[brush] = true;
            brushes.push_back(BoxAround(map, brush));
        }
    }
}

BrushGrid::Cells BrushGrid::CellsNear(const BoxedBrush& brush) const {
    Cells cells;
    for (int axis = 0; axis < 3; ++axis) {
        const auto cellAt = [&](float place) {
            const float number = std::floor((place - corner[axis]) / CellSize);
            // Clamped while still a float, since the infinity of an endless box can't be cast. The
            // limits lie one cell outside, so that a brush wholly beyond the grid gets an empty
            // range.
            return static_cast<int32_t>(std::clamp(number, -1.0f, static_cast<float>(size[axis])));
        };
        cells.first[axis] = std::max(cellAt(brush.mins[axis] - Reach[axis]), 0);
        cells.end[axis] = std::min(cellAt(brush.maxs[axis] + Reach[axis]) + 1, size[axis]);
    }
    return cells;
}

size_t BrushGrid::Cells::Count() const {
    size_t count = 1;
    for (int axis = 0; axis < 3; ++axis)
        count *= static_cast<size_t>(std::max(end[axis] - first[axis], 0));
    return count;
}

template <class Visit> void BrushGrid::ForEachCellNear(const BoxedBrush& brush, const Visit& visit) const {
    const auto [first, end] = CellsNear(brush);
    // x runs fastest, then y, then z. FindNear computes its cell number in the same order, and the
    // two must agree.
    for (int32_t z = first[2]; z < end[2]; ++z)
        for (int32_t y = first[1]; y < end[1]; ++y)
            for (int32_t x = first[0]; x < end[0]; ++x)
                visit((static_cast<size_t>(z) * size[1] + y) * size[0] + x);
}

bool BrushGrid::FindNear(Vector3 mins, Vector3 maxs, std::span<const uint16_t>& found) const {
    size_t cell = 0;
    for (int axis = 2; axis >= 0; --axis) {
        // A box of at most twice Reach extends no further than Reach from its middle, and the
        // cell's list covers that distance. Along x this allows 80 units.
        if (maxs[axis] - mins[axis] > 2 * Reach[axis]) return false;
        // With a corner at -128, a box from 0 to 32 has its middle at 16: (16 + 128) / 64 = 2.25,
        // so cell 2.
        const float place = ((mins[axis] + maxs[axis]) / 2 - corner[axis]) / CellSize;
        if (!(place >= 0 && place < static_cast<float>(size[axis]))) return false;
        cell = cell * size[axis] + static_cast<size_t>(place);
    }
    found = std::span(inCells).subspan(firstInCell[cell], firstInCell[cell + 1] - firstInCell[cell]);
    return true;
}
