/*
 * Sets a man-sized box down on the floor beneath its written place, so that characters sent there
 * find ground.
 */
#include "objects/triggers/FloorPoint.h"

#include "assets/map/MapFormat.h"
#include "entities/BodySize.h"
#include "world/collision/CollisionWorld.h"

FloorPoint::FloorPoint(int32_t kind, const MapKeys& keys) : Entity(keys) {
    constexpr float deepest = 4000;
    kindId = kind;
    boundsMin = BodyMins;
    boundsMax = BodyMaxs;
    if (asGoal.postRadius == 0) asGoal.postRadius = 512;
    TraceResult floor = Collision().Trace(position + Vector3{0, 0, 0.1f}, boundsMin, boundsMax,
                                          position - Vector3{0, 0, deepest}, this, ContentMask::Player);
    // Moves only if the box started free and hit something within 4000 units; otherwise the
    // written place stays.
    if (!floor.startSolid && !floor.allSolid && floor.fraction < 1) position = floor.endPosition;
}
