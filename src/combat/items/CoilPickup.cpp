#include "combat/items/ItemPickup.h"
#include "entities/EntityTable.h"
#include "entities/SaveRecords.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"

namespace {

constexpr int32_t RecordId = 215;

} // namespace

CoilPickup::CoilPickup(const MapKeys& keys) : ItemPickup(Kind, keys) {}

CoilPickup::CoilPickup(Entity& dropper, std::string_view kindName) : ItemPickup(Kind, dropper, kindName) {}

void CoilPickup::DropToFloor() {
    BecomeTouchable();
    placed = true;
    TraceResult floor = SweepToFloor();
    if (floor.startSolid) { // it hangs on a wall or stands in something
        boundsMin = {-7, -7, -16};
        boundsMax = {7, 7, 16};
        moveKind = MoveKind::None;
        velocity.z = 0;
        position.z += 1;
    } else {
        position = floor.endPosition;
    }
    HideTeamMember();
    if (spawnOptions & PickupOption::Solid) {
        collisionKind = CollisionKind::Box;
        answersTouch = false;
        drawFlags &= ~DrawFlag::Pulses;
    }
    if (spawnOptions & PickupOption::HiddenUntilUsed) {
        worldFlags |= WorldFlag::Hidden;
        collisionKind = CollisionKind::None;
        answersUse = true;
        drawFlags &= ~DrawFlag::Pulses;
    }
    Collision().LinkEntity(*this);
}

void CoilPickup::Reveal() {
    if (spawnOptions & PickupOption::HiddenUntilUsed) {
        renderFlags |= RenderFlag::LitByLamps;
        lightSamplePosition = {-99999.9f, -99999.9f, -99999.9f}; // sampled with the next step
    }
    ItemPickup::Reveal();
}

void CoilPickup::Save(SaveRecordGroup& group) {
    ItemPickup::Save(group);
    EntitySaveRecord record;
    record.id = RecordId;
    record.ints = {renderFlags,
                   spawnOptions,
                   placed,
                   stateFlags,
                   -1 /* of a field that is gone */,
                   Entities().SlotForSave(teamNext)};
    record.vectors = {lightSamplePosition, boundsMin, boundsMax, velocity};
    group.AddRecord(std::move(record));
}

void CoilPickup::Load(const SaveRecordGroup& group) {
    ItemPickup::Load(group);
    const EntitySaveRecord& record = group.FindRecord(RecordId);
    renderFlags = record.Int(0);
    spawnOptions = record.Int(1);
    placed = record.Int(2) == 1;
    stateFlags = record.Int(3);
    lightSamplePosition = record.Vector(0);
    boundsMin = record.Vector(1);
    boundsMax = record.Vector(2);
    velocity = record.Vector(3);
    if (placed || !WillRun<&ItemPickup::DropToFloor>()) TakeModel(); // else settling does it
}

void CoilPickup::RestoreLinks(const SaveRecordGroup& group) {
    ItemPickup::RestoreLinks(group);
    const EntitySaveRecord& record = group.FindRecord(RecordId);
    if (int32_t slot = record.Int(5); slot != -1) teamNext = World().GetEntity(slot);
}
