#pragma once

#include "assets/map/MapFormat.h"
#include "player/PlayerEntity.h"
#include "support/player/PlayersBody.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntitySearch.h"

// What the scripted player finds around himself.

inline bool CanSee(Vector3 eye, Vector3 place, const Entity* target = nullptr) {
    const TraceResult sight = Collision().Trace(eye, place, &PlayersBody(), ContentMask::Solid);
    return sight.fraction == 1 || (target && sight.entity == target);
}

// Or close to it.
bool IsAround(const Entity& volume, Vector3 place);
// Somebody whose middle is there neither falls nor burns.
bool IsGround(Vector3 place);
// He stands on dry ground, comes to no harm and stays in the map.
bool IsFloor(Vector3 place);

// No pit, no deep water and no turning rolls in between.
bool HasFloorUpTo(Vector3 place);
// From where he looks.
Vector3 PlaceBeside(float ahead, float aside);
bool HasFloor(float ahead, float aside);
// The same for somebody who doesn't stop at once.
bool CanRun(float ahead, float aside);

template <class Fits> Entity* FindEntity(Fits fits) {
    for (Entity* entity : ActiveEntities())
        if (fits(*entity)) return entity;
    return nullptr;
}

// The same among people and beasts.
template <class Fits> Character* FindActor(Fits fits) {
    for (Entity* entity : ActiveEntities())
        if (Character* actor = entity->AsActor(); actor && fits(*actor)) return actor;
    return nullptr;
}

constexpr float Anywhere = 100000;

template <class Fits> Entity* FindNearest(float within, Fits fits) {
    Entity* nearest = nullptr;
    for (Entity* entity : ActiveEntities()) {
        const float distance = Distance(entity->Middle(), PlayersBody().position);
        if (distance >= within || !fits(*entity)) continue;
        nearest = entity;
        within = distance;
    }
    return nearest;
}
