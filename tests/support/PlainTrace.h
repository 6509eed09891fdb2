#pragma once

#include "world/collision/TraceResult.h"

#include <cstdint>

class MapData;

// A box that passes a brush so closely that it stays within 1/32 of a unit of its surface. The tree notices some of
// these.
enum class Graze { Counts, Ignored };

// What CollisionWorld::TraceThroughTree has to answer for the world, found by looking at every brush of the map. The
// surface isn't looked up.
TraceResult PlainTrace(const MapData& map, Vector3 start, Vector3 end, Vector3 mins, Vector3 maxs, int32_t contentMask,
                       Graze graze = Graze::Counts);
