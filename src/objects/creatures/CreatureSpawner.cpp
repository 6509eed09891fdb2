/*
 * Sends out rats or fish one at a time at marked points, as long as some remain. Each think picks
 * a point by chance, makes a creature there and takes one off the count; the death of a creature
 * with a matching label gives one back. The spawner's damage, health and target label pass to the
 * creature.
 */
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/Kinds.h"
#include "entities/MapKeys.h"
#include "entities/SavedFields.h"
#include "foundation/RandomNumbers.h"
#include "objects/creatures/SmallCreature.h"
#include "world/collision/CollisionWorld.h"
#include "world/collision/MapVisibility.h"
#include "world/EntitySearch.h"
#include "world/EntityWorld.h"

#include <vector>

CreatureSpawner::CreatureSpawner(int32_t kind, const MapKeys& keys) : Entity(keys) {
    kindId = kind;
    remaining = keys.Int("most", 5);
    if (damage == 0) damage = 2;
    if (health < 1) health = 10;
    // Without a target there are no points to find, so it never starts to think.
    if (!labels.target.empty()) ScheduleThink<&CreatureSpawner::Think>(0.05f);
}

void CreatureSpawner::Think() {
    constexpr float pause = 5, swimmersWatch = 1; // for a place that has become free
    // Booked before the early returns, so that a failed try is followed by another. Fish try again
    // after one second, but wait five after a success.
    ScheduleThink<&CreatureSpawner::Think>(SendsRats() ? pause : swimmersWatch);
    // The test is for zero, so a negative count doesn't hold it back.
    const Entity* point = remaining != 0 ? ChoosePoint() : nullptr;
    if (!point) return;
    auto* creature = World().Create<SmallCreature>(SendsRats() ? Rat::Spawned : Fish::Spawned);
    if (!creature) return;
    ScheduleThink<&CreatureSpawner::Think>(pause);
    creature->PlaceAtSpot(*this, point->position);
    --remaining;
}

// None when the chance falls on a point in view: the more of them he sees, the fewer come.
Entity* CreatureSpawner::ChoosePoint() const {
    const int32_t pointKind = SendsRats() ? Kinds::RatMarker : Kinds::FishMarker;
    std::vector<Entity*> points;
    for (Entity* point : EntitiesOfKind(pointKind))
        if (point->label == labels.target) points.push_back(point);
    if (points.empty()) return nullptr;
    Entity* chosen = points[Random().RandomInt(static_cast<int>(points.size()))];
    // If three of four points are in view, about one try in four brings a rat. Fish come whether
    // their point is seen or not.
    const bool isSeen = SendsRats() && Collision().Visibility().IsInVisibleSet(Player()->position, chosen->position);
    return isSeen ? nullptr : chosen;
}

void CreatureSpawner::ListSaved(SavedFields& saved) {
    // The time of the next think is kept too, so a load doesn't cut the pause short.
    saved.Record(kindId, remaining, thinkDueTime);
}
