/*
 * Settles a pickup on the floor or where it hangs, applies its spawn options, and keeps its state
 * in saves. Settling fixes place and box first, then solidity and hiding, and links the entity
 * last, so that the collision world gets the final shape. Save and Load pair their values by
 * position, so a change in one list needs the same change in the other.
 */
#include "combat/items/ItemPickup.h"
#include "entities/SaveRecords.h"
#include "world/collision/CollisionWorld.h"

CoilPickup::CoilPickup(const MapKeys& keys) : ItemPickup(Kind, keys) {}

CoilPickup::CoilPickup(Entity& dropper, std::string_view kindName) : ItemPickup(Kind, dropper, kindName) {}

void CoilPickup::DropToFloor() {
    BecomeTouchable();
    placed = true;
    TraceResult floor = SweepToFloor();
    // No floor can be found from inside something solid, so it stays where it is, one unit higher,
    // with a fixed box and no movement.
    if (floor.startSolid) { // it hangs on a wall or stands in something
        boundsMin = {-7, -7, -16};
        boundsMax = {7, 7, 16};
        moveKind = MoveKind::None;
        velocity.z = 0;
        position.z += 1;
    } else {
        position = floor.endPosition;
    }
    if (spawnOptions & PickupOption::Solid) {
        collisionKind = CollisionKind::Box;
        answersTouch = false;
        drawn.pulses = false;
    }
    // Comes after the solid option and wins over it: with both set, the pickup has no collision
    // while it is hidden.
    if (spawnOptions & PickupOption::HiddenUntilUsed) {
        worldFlags |= WorldFlag::Hidden;
        collisionKind = CollisionKind::None;
        answersUse = true;
        drawn.pulses = false;
    }
    Collision().LinkEntity(*this);
}

void CoilPickup::Reveal() {
    if (spawnOptions & PickupOption::HiddenUntilUsed) {
        drawn.flags |= DrawFlag::LitByLamps;
        lighting.sampledAt = LampLight::NotSampled; // sampled with the next step
    }
    ItemPickup::Reveal();
}

void CoilPickup::Save(SaveRecordGroup& group) {
    ItemPickup::Save(group);
    EntitySaveRecord record;
    record.id = Kind;
    record.ints = {drawn.flags, spawnOptions, placed, stateFlags};
    record.vectors = {lighting.sampledAt, boundsMin, boundsMax, velocity};
    group.AddRecord(std::move(record));
}

void CoilPickup::Load(const SaveRecordGroup& group) {
    // The base class goes first, so that the values from this record are the ones that stay.
    ItemPickup::Load(group);
    const EntitySaveRecord& record = group.FindRecord(Kind);
    drawn.flags = record.Int(0);
    spawnOptions = record.Int(1);
    placed = record.Int(2) == 1;
    stateFlags = record.Int(3);
    lighting.sampledAt = record.Vector(0);
    boundsMin = record.Vector(1);
    boundsMax = record.Vector(2);
    velocity = record.Vector(3);
    if (placed || !WillRun<&ItemPickup::DropToFloor>()) TakeModel(); // else settling does it
}
