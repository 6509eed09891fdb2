#include "entities/Dispatch.h"
#include "objects/attached/Projectiles.h"
#include "objects/movers/DoorMover.h"
#include "objects/movers/SlidingMover33.h"
#include "objects/props/Debris.h"
#include "player/PlayerEntity.h"

// What each death id runs.

void Entity::DispatchDeath(Entity* inflictor, Entity* attacker, int32_t damageDealt, Vector3 point, int32_t part,
                           int32_t subPart) {
    auto run = [&](auto method) {
        RunCallback(*this, deathHandler, method, inflictor, attacker, damageDealt, point, part, subPart);
    };
    switch (deathHandler) {
    case DeathId::None: return;
    case DeathId::PlayerEntityDie: return run(&PlayerEntity::Die);
    case DeathId::SlidingMover33Die: return run(&SlidingMover33::Die);
    case DeathId::DoorMover34Die: return run(&DoorMover::Die);
    case DeathId::ShootableProjectile271Die: return run(&ShootableProjectile271::Die);
    case DeathId::RuntimeEntity280Die: return run(&RuntimeEntityBase::Die);
    default: LogMissingCallback(*this, "death", static_cast<int32_t>(deathHandler));
    }
}
