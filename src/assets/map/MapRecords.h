#pragma once

#include "engine/drawing/Graphics.h"
#include "foundation/Vector.h"

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>

struct SurfaceBatchMesh;
namespace engine {
class Mesh;
}

// The records of a loaded map. They refer to each other by their place in the arrays of their MapData.

struct Vector2Int {
    int32_t x = 0, y = 0;

    friend bool operator==(Vector2Int, Vector2Int) = default;
};

// Holds the points p with normal . p = distance.
struct MapPlane {
    Vector3 normal;
    float distance = 0;
    int32_t type = 3; // 0, 1, 2: the normal is +x, +y, +z; 3: any other
};

// Nodes and leaves hold just what traces and look-ups need, so that large maps stay in the processor's cache. What only
// drawing asks for stands at the same place of another array.

// A child from 0 up is a node, a negative one the leaf -1 - child.
struct MapNode {
    const MapPlane* plane = nullptr;
    std::array<int32_t, 2> children{}; // front, back
};

struct MapLeaf {
    int32_t contents = 0; // ContentFlag
    int32_t firstLeafBrush = 0;
    int32_t leafBrushCount = 0;
    int32_t cluster = 0; // negative: none
    int32_t area = 0;
};

struct MapNodeView {
    Vector3 mins, maxs;
};

struct MapLeafView {
    Vector3 mins, maxs;
    int32_t firstLeafFace = 0;
    int32_t leafFaceCount = 0;
};

struct MapTextureInfo {
    Vector3 sAxis;
    float sOffset = 0;
    Vector3 tAxis;
    float tOffset = 0;
    int32_t flags = 0;    // SurfaceFlag
    int32_t contents = 0; // of the last brush that uses it on a drawn side
    int32_t value = 0;
    std::string name;
    int32_t textureIndex = -1; // in the surface texture registry, -1: not drawn
};

struct MapFace {
    engine::IndexRange Triangles() const { return {firstIndex, 3 * (edgeCount - 2)}; }

    int32_t side = 0; // not 0: it looks against its plane's normal
    int32_t firstSurfaceEdge = 0;
    int32_t edgeCount = 0;
    int32_t planeIndex = 0;
    int32_t textureInfo = 0;
    std::array<uint8_t, 4> lightStyles{}; // 255: none from here on
    int32_t lightImageOffset = 0;

    // Its light samples lie in the level's light image, once for each of its styles, side by side.
    bool isLit = false;
    Vector2Int textureMins;
    Vector2Int lightImageSize;
    Vector2Int lightCorner; // where those of the first style begin
    int32_t lightStep = 0;  // from there to those of the next one

    // Kept by the world renderer.
    int32_t flags = 0; // SurfaceFlag
    int32_t textureIndex = 0;
    SurfaceBatchMesh* batch = nullptr;         // where it lies with others that show the same picture
    std::shared_ptr<engine::Mesh> orderedMesh; // or with all those that are drawn in the order in which they stand
    int32_t firstIndex = 0;                    // of its triangles, in either
    mutable std::optional<bool> isUnderSky;    // known once it has been drawn
};

struct MapEdge {
    int32_t firstVertex = 0;
    int32_t secondVertex = 0;
};

struct MapBrush {
    int32_t contents = 0; // ContentFlag
    int32_t sideCount = 0;
    int32_t firstSide = 0;
    int32_t checkStamp = -1; // the last trace that tested it
};

struct MapBrushSide {
    int32_t planeIndex = 0;
    int32_t textureInfo = -1; // -1: none
};

// Model 0 is the world, the others are the brush models of entities.
struct MapModel {
    Vector3 mins, maxs; // a unit wider on each side than its brushes
    Vector3 origin;
    int32_t headNode = 0;
    int32_t firstFace = 0;
    int32_t faceCount = 0;
};

struct MapArea {
    int32_t firstPortal = 0;
    int32_t portalCount = 0;
    int32_t floodNumber = 0; // areas with the same number are joined by open portals
    int32_t floodValidity = 0;
};

struct MapAreaPortal {
    int32_t portalNumber = 0;
    int32_t otherArea = 0;
};

// Where the compressed rows of a cluster begin in the row bytes.
struct ClusterRowOffsets {
    int32_t visible = 0;
    int32_t hearable = 0;
};
