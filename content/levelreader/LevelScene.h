#pragma once

#include "levelreader/LevelArguments.h"
#include "mapcompiler/MapSource.h"

#include <optional>

// Where a form stands in the map: turned about z, then moved.
struct Placement {
    Vector3 offset;
    float turn = 0;                     // degrees
    std::optional<float> aboveGround{}; // what is in it stands so high above the floor, wherever that is

    Vector3 Apply(Vector3 point) const { return offset + Turned(point); }
    SourcePlane Apply(const SourcePlane& plane) const;
    // Of what stands at a point of this one.
    Placement Inner(const LevelPoint& point, float angle = 0) const;

private:
    Vector3 Turned(Vector3 way) const;
};

// What a level's source has made so far, and where its next statement stands.
struct LevelScene {
    MapSource map;
    LevelValues values;
    Placement placement;
    size_t target = 0;                          // the entity whose brushes are being read; 0: the world
    const LevelStatement* prefabSite = nullptr; // where the outermost prefab being read was placed

    SourceEntity& Target() { return map.entities[target]; }
    // What goes wrong with a prefab's parts later is the fault of the level that placed it there.
    const SourcePlace& SiteOf(const LevelStatement& statement) const {
        return prefabSite ? prefabSite->place : statement.place;
    }
};
