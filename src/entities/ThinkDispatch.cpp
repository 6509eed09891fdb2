#include "combat/items/ItemPickupEntity.h"
#include "entities/Dispatch.h"
#include "objects/attached/Projectiles.h"
#include "objects/attached/WeaponEntityBase.h"
#include "objects/triggers/DelayedUseEntity.h"

// What each think id runs.

void Entity::RunThink() {
    auto run = [this](auto method) { RunCallback(*this, thinkHandler, method); };
    switch (thinkHandler) {
    case ThinkId::None: return;
    case ThinkId::ItemPickupEntityThink: return run(&ItemPickupEntity::Think);
    case ThinkId::ItemPickupEntityMakeTouchable: return run(&ItemPickupEntity::MakeTouchable);
    case ThinkId::EntityKind273Think: return run(&EntityKind273::Think);
    case ThinkId::FreeSelf: return run(&Entity::FreeSelfThink);
    case ThinkId::BouncingProjectileBaseThink: return run(&BouncingProjectileBase::Think);
    case ThinkId::ItemPickupEntityDropToFloor: return run(&ItemPickupEntity::DropToFloor);
    case ThinkId::ItemPickup30DropToFloor: return run(&ItemPickup30::DropToFloor);
    case ThinkId::DelayedUseEntityThink: return run(&DelayedUseEntity::Think);
    case ThinkId::WeaponEntityBaseThink: return run(&WeaponEntityBase::Think);
    default: LogMissingCallback(*this, "think", static_cast<int32_t>(thinkHandler));
    }
}
