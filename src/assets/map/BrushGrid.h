#pragma once

#include "foundation/Vector.h"

#include <array>
#include <cstdint>
#include <span>
#include <vector>

class MapData;

// Which brushes of a level are near a place: for short moves, which would spend most of their time on the way down the
// tree.
class BrushGrid {
public:
    BrushGrid() = default;
    explicit BrushGrid(const MapData& map);

    // The box around a brush, endless where no side bounds it along an axis.
    struct BoxedBrush {
        Vector3 mins, maxs;
        int32_t contents;
        int32_t brush;
    };
    const BoxedBrush& Brush(uint16_t number) const { return brushes[number]; }

    // False for a box that is too large or lies outside the level; else `found` has all brushes that may touch it.
    bool FindNear(Vector3 mins, Vector3 maxs, std::span<const uint16_t>& found) const;

private:
    struct Cells {
        std::array<int32_t, 3> first, end;
        size_t Count() const;
    };

    void TakeBrushes(const MapData& map);
    Cells CellsNear(const BoxedBrush& brush) const;
    template <class Visit> void ForEachCellNear(const BoxedBrush& brush, const Visit& visit) const;

    std::vector<BoxedBrush> brushes;
    Vector3 corner; // of the first cell
    std::array<int32_t, 3> size{};
    std::vector<uint32_t> firstInCell; // of `inCells`, and the end of the last cell
    std::vector<uint16_t> inCells;
};
