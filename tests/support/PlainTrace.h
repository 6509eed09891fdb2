#pragma once

#include "world/collision/TraceResult.h"

#include <cstdint>
#include <vector>

class MapData;
struct MapBrush;

// A box that passes a brush so closely that it stays within 1/32 of a unit of its surface. The tree notices some of
// these.
enum class Graze { Counts, Ignored };

// What CollisionWorld::TraceThroughTree has to answer for the world, found by looking at every brush of the map. The
// surface isn't looked up.
class PlainTracer {
public:
    explicit PlainTracer(const MapData& map);

    TraceResult Trace(Vector3 start, Vector3 end, Vector3 mins, Vector3 maxs, int32_t contentMask,
                      Graze graze = Graze::Counts) const;

private:
    // The box around a brush, as far as it has sides along the axes.
    struct BoxedBrush {
        Vector3 mins, maxs;
        const MapBrush* brush;
    };

    const MapData& map;
    std::vector<BoxedBrush> brushes;
};
