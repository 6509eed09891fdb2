/*
 * Turns the blocked id stored in an entity into a call of the matching class's handler, passing on
 * the other entity; None does nothing, and an id without a case goes to LogMissingCallback.
 */
#include "entities/Dispatch.h"
#include "objects/brushes/SmallBrushes.h"
#include "objects/movers/DoorMover.h"
#include "objects/movers/PathMover36.h"

// What each blocked id runs.

void Entity::DispatchBlocked(Entity* other) {
    auto run = [&](auto method) { RunCallback(*this, blockedHandler, method, other); };
    switch (blockedHandler) {
    case BlockedId::None: return;
    case BlockedId::DoorMoverBlocked: return run(&DoorMover::Blocked);
    case BlockedId::PathMover36Blocked: return run(&PathMover36::Blocked);
    case BlockedId::RotatingBrush30Blocked: return run(&RotatingBrush30::Blocked);
    default: LogMissingCallback(*this, "blocked", static_cast<int32_t>(blockedHandler));
    }
}
