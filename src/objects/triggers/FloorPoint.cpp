#include "objects/triggers/FloorPoint.h"

#include "assets/map/MapFormat.h"
#include "world/collision/CollisionWorld.h"

FloorPoint::FloorPoint(int32_t kind, const MapKeys& keys) : Entity(keys) {
    constexpr float deepest = 4000;
    kindId = kind;
    boundsMin = {-16, -16, -24};
    boundsMax = {16, 16, 48};
    if (postRadius == 0) postRadius = 512;
    TraceResult floor = Collision().Trace(position + Vector3{0, 0, 0.1f}, boundsMin, boundsMax,
                                          position - Vector3{0, 0, deepest}, this, ContentMask::Player);
    if (!floor.startSolid && !floor.allSolid && floor.fraction < 1) position = floor.endPosition;
}
