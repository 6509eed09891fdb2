/*
 * Leads from an entity's blockedHandler to the method that answers being blocked. The id picks the
 * method and RunCallback checks that the entity is of its class. `None` does nothing, and an id
 * without a case is logged.
 */
#include "kinds/Dispatch.h"
#include "objects/brushes/SmallBrushes.h"
#include "objects/movers/DoorMover.h"
#include "objects/movers/Lift.h"
#include "objects/movers/WallSwitch.h"

// What each blocked id runs.

void Entity::DispatchBlocked(Entity* other) {
    auto run = [&](auto method) { RunCallback(*this, blockedHandler, method, other); };
    switch (blockedHandler) {
    case BlockedId::None: return;
    case BlockedId::DoorMoverBlocked: return run(&DoorMover::Blocked);
    case BlockedId::LiftBlocked: return run(&Lift::Blocked);
    case BlockedId::RotatingBrushBlocked: return run(&RotatingBrush::Blocked);
    case BlockedId::WallSwitchBlocked: return run(&WallSwitch::Blocked);
    default: LogMissingCallback(*this, "blocked", static_cast<int32_t>(blockedHandler));
    }
}
