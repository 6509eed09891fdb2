#pragma once

#include "assets/map/MapRecords.h"

#include <cstdint>

class Entity;

inline constexpr float FloorSlope = 0.7f; // a normal that rises less is no floor to stand on

// Where a box that moved from one point to another stopped, and at what.
struct TraceResult {
    bool allSolid = false;   // the whole move lies inside one brush
    bool startSolid = false; // it began inside one
    float fraction = 0;      // part of the move made, 1: nothing was hit
    Vector3 endPosition;
    MapPlane plane;
    const MapTextureInfo* surface = nullptr; // never none in what the collision world answers
    int32_t contents = 0;                    // ContentFlag of what was hit
    Entity* entity = nullptr; // never none after CollisionWorld::Trace: the world entity for the map or for nothing

    void Clear() { *this = {}; }
};
