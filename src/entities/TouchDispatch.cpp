#include "combat/items/ItemPickupEntity.h"
#include "entities/Dispatch.h"
#include "objects/attached/Projectiles.h"

// What each touch id runs. Only a touch that a trace found has a plane and a surface.

void Entity::DispatchTouch(Entity* other, const MapPlane* plane, const MapTexInfo* surface) {
    auto run = [&](auto method) { RunCallback(*this, touchHandler, method, other, plane, surface); };
    switch (touchHandler) {
    case TouchId::None: return;
    case TouchId::ItemPickupEntityDispatchTouch: return run(&ItemPickupEntity::TouchUnlessOwner);
    case TouchId::ItemPickupEntityTouch: return run(&ItemPickupEntity::Touch);
    case TouchId::BouncingProjectileBaseTouch: return run(&BouncingProjectileBase::Touch);
    case TouchId::ShootableProjectile271Touch: return run(&ShootableProjectile271::Touch);
    default: LogMissingCallback(*this, "touch", static_cast<int32_t>(touchHandler));
    }
}
