#pragma once

#include "foundation/Vector.h"

#include <string_view>

class MapData;

// Models have no light images. They take over some of the light that falls on the floor where they are, so that they
// fit into bright yards and dark cellars alike.

// What the floor below a place got of the map's light, 1 being full; nothing where no floor is near.
Vector4 LightBelow(const MapData& map, Vector3 place);
// The name of the picture of that floor, if it lies no deeper than this.
std::string_view FloorBelow(const MapData& map, Vector3 place, float depth);
// The strongest on any side of a thing that darkens the floor below itself.
Vector4 LightAround(const MapData& map, Vector3 place);
