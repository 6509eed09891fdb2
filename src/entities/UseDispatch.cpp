#include "combat/items/ItemPickupEntity.h"
#include "entities/Dispatch.h"

// What each use id runs.

void Entity::DispatchUse(Entity* other, Entity* activator) {
    auto run = [&](auto method) { RunCallback(*this, useHandler, method, other, activator); };
    switch (useHandler) {
    case UseId::None: return;
    case UseId::ItemPickupEntityReveal: return run(&ItemPickupEntity::Reveal);
    default: LogMissingCallback(*this, "use", static_cast<int32_t>(useHandler));
    }
}
