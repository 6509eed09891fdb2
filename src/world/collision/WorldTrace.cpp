#include "assets/map/MapData.h"
#include "assets/map/MapFormat.h"
#include "assets/ModelCache.h"
#include "entities/Character.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"

#include <algorithm>

// Traces through the map and all that stands in it.

namespace {

bool IsSpared(const Entity& entity, const Entity* passEntity, int32_t contentMask) {
    if ((entity.worldFlags & WorldFlag::Body) && !(contentMask & ContentFlag::Body)) return true;
    if (!passEntity) return false;
    if (entity.ownerEntity == passEntity || passEntity->ownerEntity == &entity) return true;
    // The player walks through the companions who follow him, and they through him. He steps over whoever falls.
    const bool makesWay = Follows(entity, *passEntity) || entity.deathState == DeathState::Dead;
    if (passEntity->isPlayer) return makesWay && contentMask == ContentMask::Player;
    bool isStep = contentMask == ContentMask::Walker || contentMask == ContentMask::AllClips;
    return isStep && entity.isPlayer && Follows(*passEntity, entity);
}

// Boxes never turn.
Vector3 AnglesOf(const Entity& entity) {
    return entity.collisionKind == CollisionKind::Brush ? entity.eulerAngles : ZeroVector;
}

struct Box {
    Vector3 mins, maxs;
};

// All that a box touches on its way, and a unit more on each side.
Box SweptBounds(Vector3 start, Vector3 mins, Vector3 maxs, Vector3 end) {
    Box swept;
    for (int axis = 0; axis < 3; ++axis) {
        bool rising = start[axis] < end[axis];
        swept.mins[axis] = (rising ? start : end)[axis] + mins[axis] - 1;
        swept.maxs[axis] = (rising ? end : start)[axis] + maxs[axis] + 1;
    }
    return swept;
}

// Whether a box that moves from start to end may touch another one. Most that are near the way aren't on it, and this
// is much cheaper than a trace through their shape.
bool MayTouch(const Entity& entity, Vector3 start, Vector3 mins, Vector3 maxs, Vector3 end) {
    constexpr float margin = 1;
    float first = 0, last = 1; // of the way, as far as it is within the bounds of all axes
    for (int axis = 0; axis < 3; ++axis) {
        const float low = entity.absBoundsMin[axis] - maxs[axis] - margin - start[axis];
        const float high = entity.absBoundsMax[axis] - mins[axis] + margin - start[axis];
        const float way = end[axis] - start[axis];
        if (way == 0) {
            if (low > 0 || high < 0) return false;
            continue;
        }
        first = std::max(first, std::min(low / way, high / way));
        last = std::min(last, std::max(low / way, high / way));
    }
    return first <= last;
}

} // namespace

TraceResult CollisionWorld::Sweep(const Entity& entity, Vector3 start, Vector3 end, int32_t contentMask) {
    return Trace(start, entity.boundsMin, entity.boundsMax, end, &entity, contentMask);
}

TraceResult CollisionWorld::Trace(Vector3 start, Vector3 mins, Vector3 maxs, Vector3 end, const Entity* passEntity,
                                  int32_t contentMask) {
    TraceResult trace = TraceThroughWorld(start, mins, maxs, end, contentMask);
    trace.entity = World().GetWorldEntity();
    if (trace.fraction != 0) ClipAgainstEntities(trace, start, mins, maxs, end, passEntity, contentMask);
    return trace;
}

void CollisionWorld::ClipAgainstEntities(TraceResult& trace, Vector3 start, Vector3 mins, Vector3 maxs, Vector3 end,
                                         const Entity* passEntity, int32_t contentMask) {
    Box swept = SweptBounds(start, mins, maxs, end);
    int32_t count = QueryEntitiesInBox(swept.mins, swept.maxs, nearEntities, SectorListKind::Solid);
    for (int32_t i = 0; i < count && !trace.allSolid; ++i) {
        Entity& entity = *nearEntities[i];
        if (&entity == passEntity || IsSpared(entity, passEntity, contentMask)) continue;
        if (!MayTouch(entity, start, mins, maxs, end)) continue;
        auto headNode = ModelHeadNodeFor(entity);
        if (!headNode) continue;
        TraceResult hit =
            TraceInModel(start, mins, maxs, end, *headNode, contentMask, entity.position, AnglesOf(entity));
        bool startsInside = hit.startSolid && !hit.allSolid;
        if (startsInside && hit.fraction > trace.fraction) {
            trace.startSolid = true; // but what stops the move is still the earlier hit
        } else if (hit.startSolid || hit.fraction < trace.fraction) {
            hit.startSolid |= trace.startSolid;
            hit.entity = &entity;
            trace = hit;
        }
    }
}

std::optional<int32_t> CollisionWorld::ModelHeadNodeFor(const Entity& entity) {
    if (entity.collisionKind != CollisionKind::Brush) return BoxModelFor(entity.boundsMin, entity.boundsMax);
    return entity.model.entry ? entity.model.entry->headNode : std::nullopt;
}

int32_t CollisionWorld::PointContents(Vector3 point) {
    int32_t contents = ContentsFromNode(point, map->models[0].headNode);
    int32_t count = QueryEntitiesInBox(point, point, nearEntities, SectorListKind::Solid);
    for (int32_t i = 0; i < count; ++i) {
        const Entity& entity = *nearEntities[i];
        if (auto headNode = ModelHeadNodeFor(entity))
            contents |= ContentsInModel(point, *headNode, entity.position, AnglesOf(entity));
    }
    return contents;
}
