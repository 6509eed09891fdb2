#include "objects/movers/DoorTriggerField.h"

#include "entities/LevelRecord.h"
#include "entities/Sides.h"
#include "objects/movers/DoorMover.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"

DoorTriggerField::DoorTriggerField() {
    kindId = Kind;
    collisionKind = CollisionKind::Trigger;
    moveKind = MoveKind::None;
    answersTouch = true;
}

// Its box is the world's: the field itself stays at the origin.
void DoorTriggerField::Start(DoorMover& door, Vector3 mins, Vector3 maxs) {
    boundsMin = mins;
    boundsMax = maxs;
    ownerEntity = &door;
    Collision().LinkEntity(*this);
}

void DoorTriggerField::Touch(Entity* other, const Contact&) {
    constexpr float touchPause = 1;

    Entity* door = ownerEntity;
    if (!door || !door->isActive) return World().Free(*this);
    if (!other->IsAlive() || other->collisionKind == CollisionKind::Brush) return; // its own leaf may have health, too
    const bool isToggled = (door->spawnOptions & DoorOption::Toggle) != 0;
    if (isToggled && !static_cast<DoorMover*>(door)->IsShut()) return; // nobody shuts it by coming near
    if (other->side != Side::Player && (door->spawnOptions & DoorOption::FriendsOnly) && other->IsActor()) return;
    const float now = Level().levelTime;
    if (nextTouchTime > now) return;
    nextTouchTime = now + touchPause;
    door->BeUsed(other, other);
}
