/*
 * Turns the death id an entity carries into a call of the method that belongs to it. The switch
 * picks the method, and the local run passes it to RunCallback together with the entity, the id
 * and the arguments. Several ids can lead to one method, and one class can have several ids. An id
 * without a case runs nothing and is logged.
 */
#include "characters/armed/ArmedCharacter.h"
#include "characters/lesser/MonsterKind19.h"
#include "characters/lesser/MonsterKind20.h"
#include "entities/Dispatch.h"
#include "objects/attached/BodyPieces.h"
#include "objects/attached/Projectiles.h"
#include "objects/brushes/BrushEntity29.h"
#include "objects/creatures/SmallCreature.h"
#include "objects/movers/DoorMover.h"
#include "objects/movers/SlidingMover33.h"
#include "objects/props/Breakables.h"
#include "objects/props/Crates.h"
#include "objects/props/Debris.h"
#include "objects/props/ExplosiveProps.h"
#include "player/PlayerEntity.h"

// What each death id runs.

void Entity::DispatchDeath(Entity* inflictor, Entity* attacker, int32_t damageDealt, Vector3 point, int32_t part,
                           int32_t subPart) {
    // Generic, because the methods belong to different classes and so have pointers of different
    // types.
    auto run = [&](auto method) {
        // Inflictor and attacker can both be null here: ExplodeAndFree dispatches a death with
        // neither, no damage and a zero point.
        RunCallback(*this, deathHandler, method, inflictor, attacker, damageDealt, point, part, subPart);
    };
    switch (deathHandler) {
    // Having no death handler is normal, so it ends here and doesn't reach the log below.
    case DeathId::None: return;
    case DeathId::PlayerEntityDie: return run(&PlayerEntity::Die);
    case DeathId::MonsterKind19Die: return run(&MonsterKind19::Die);
    case DeathId::MonsterKind20Die: return run(&MonsterKind20::Die);
    // Kinds 18 and 21 to 25 die alike; RunCallback still gets the id each of them really has.
    case DeathId::MonsterKind18Die:
    case DeathId::MonsterKind21Die:
    case DeathId::MonsterKind22Die:
    case DeathId::MonsterKind23Die:
    case DeathId::MonsterKind24Die:
    case DeathId::MonsterKind25Die: return run(&ArmedCharacter::Die);
    case DeathId::SwimmingCreatureBaseDie:
    case DeathId::WalkingCreatureBaseDie: return run(&SmallCreature::Die);
    case DeathId::BrushEntity29Break: return run(&BrushEntity29::Break);
    case DeathId::SlidingMover33Die: return run(&SlidingMover33::Die);
    case DeathId::DoorMover34Die: return run(&DoorMover::Die);
    case DeathId::BreakablePropBaseDie: return run(&BreakablePropBase::Die);
    case DeathId::ActivePropBaseDie: return run(&ActivePropBase::Die);
    case DeathId::BreakableCrate77Die:
    case DeathId::BreakableCrate78Die:
    case DeathId::BreakableCrate79Die: return run(&BreakableCrateBase::Die);
    case DeathId::ActivePropBase3Die: return run(&ActivePropBase3::Die);
    // Same class as the line above: the id alone decides between Die and Die2, so changing
    // deathHandler changes how such an entity dies.
    case DeathId::ActivePropBase3Die2: return run(&ActivePropBase3::Die2);
    case DeathId::BreakableProp69Die: return run(&BreakableProp69::Die);
    case DeathId::BreakableProp92Die: return run(&BreakableProp92::Die);
    case DeathId::ShatterPropBaseDie: return run(&ShatterPropBase::Die);
    case DeathId::ShootableProjectile271Die: return run(&ShootableProjectile271::Die);
    case DeathId::RuntimeEntity280Die: return run(&RuntimeEntityBase::Die);
    case DeathId::BodyPieceEntityDie: return run(&BodyPieceEntity::Die);
    default: LogMissingCallback(*this, "death", static_cast<int32_t>(deathHandler));
    }
}
