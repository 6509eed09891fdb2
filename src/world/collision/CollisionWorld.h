#pragma once

#include "entities/EntityTable.h"
#include "entities/SectorTree.h"
#include "foundation/Service.h"
#include "foundation/Vector.h"
#include "world/collision/TraceResult.h"

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>

class Entity;
class MapData;
class MapVisibility;
struct TraceSweep;

// Answers every question about space in the current level: where a moving box stops, what lies at a point, which
// entities are near. One for the whole run; a level's map is attached when the level becomes current.
class CollisionWorld {
public:
    CollisionWorld();
    ~CollisionWorld();
    CollisionWorld(const CollisionWorld&) = delete;
    CollisionWorld& operator=(const CollisionWorld&) = delete;

    // Also hands the map to the visibility. Entities linked into the map before must be unlinked first.
    void AttachMap(MapData* map);
    MapData* Map() const { return map; }
    MapVisibility& Visibility() const { return *visibility; }
    void ResetVisibilityCache();

    // Whoever changes an entity's position, angles, box or collision kind links it again.
    void LinkEntity(Entity& entity);
    void UnlinkEntity(Entity& entity);
    // Fills `found` with linked entities whose boxes touch the box and answers how many there are.
    int32_t QueryEntitiesInBox(Vector3 mins, Vector3 maxs, std::span<Entity*> found, SectorListKind kind) const;

    // Moves a box (relative to the moving point) through the map and the solid entities, past `passEntity`, what it
    // owns and its owner.
    TraceResult Trace(Vector3 start, Vector3 mins, Vector3 maxs, Vector3 end, const Entity* passEntity,
                      int32_t contentMask);
    // A point.
    TraceResult Trace(Vector3 start, Vector3 end, const Entity* passEntity, int32_t contentMask) {
        return Trace(start, {}, {}, end, passEntity, contentMask);
    }
    // The entity's own box.
    TraceResult Sweep(const Entity& entity, Vector3 start, Vector3 end, int32_t contentMask);
    // ContentFlag of the map and of all solid entities at the point.
    int32_t PointContents(Vector3 point);

    // The same through the world alone.
    TraceResult TraceThroughWorld(Vector3 start, Vector3 mins, Vector3 maxs, Vector3 end, int32_t contentMask);
    // And through the tree below one node; model 0's head node is the world.
    TraceResult TraceThroughTree(Vector3 start, Vector3 mins, Vector3 maxs, Vector3 end, int32_t headNode,
                                 int32_t contentMask);
    // Through the tree of a brush model that stands at `position`, turned by `angles`. The box isn't turned.
    TraceResult TraceInModel(Vector3 start, Vector3 mins, Vector3 maxs, Vector3 end, int32_t headNode,
                             int32_t contentMask, Vector3 position, Vector3 angles);
    int32_t ContentsFromNode(Vector3 point, int32_t headNode) const;
    int32_t ContentsInModel(Vector3 point, int32_t headNode, Vector3 position, Vector3 angles) const;
    // Head node of the box model, which keeps this shape until the next call.
    int32_t BoxModelFor(Vector3 mins, Vector3 maxs);
    // Where an entity's shape begins in the tree; none for a brush entity without a model.
    std::optional<int32_t> ModelHeadNodeFor(const Entity& entity);
    int32_t LeafAtPoint(Vector3 point) const;

private:
    bool TracePastNearBrushes(const TraceSweep& sweep, TraceResult& result) const;
    bool GoesInto(const TraceSweep& sweep, const MapBrush& brush) const;
    void TraceNodeStep(const TraceSweep& sweep, TraceResult& result, int32_t number, float startFraction,
                       float endFraction, Vector3 start, Vector3 end);
    void ClipToBrush(const TraceSweep& sweep, TraceResult& result, const MapBrush& brush) const;
    void TestPosition(const TraceSweep& sweep, TraceResult& result, int32_t number, Vector3 boxMin, Vector3 boxMax);
    void TestInBrush(const TraceSweep& sweep, TraceResult& result, const MapBrush& brush) const;
    template <class Test>
    void ForEachBrush(const TraceSweep& sweep, const TraceResult& result, int32_t leaf, const Test& test);
    int32_t LeafAtPointFrom(int32_t node, Vector3 point) const;
    bool IsTurned(int32_t headNode, Vector3 angles) const;

    void ClipAgainstEntities(TraceResult& trace, Vector3 start, Vector3 mins, Vector3 maxs, Vector3 end,
                             const Entity* passEntity, int32_t contentMask);

    MapData* map = nullptr;
    std::unique_ptr<MapVisibility> visibility;
    const MapTextureInfo defaultSurface; // of whatever has no surface of its own
    int32_t checkStamp = 0;              // number of the last trace through a tree
    std::array<Entity*, EntityTable::SlotCount> nearEntities{};
};

inline CollisionWorld& Collision() {
    return The<CollisionWorld>();
}
