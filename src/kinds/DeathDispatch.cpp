/*
 * Leads from an entity's deathHandler to the method that runs when it dies or breaks. The id
 * decides, not the class, so one class can have several endings, as HeavyProp has with Explode and
 * Break. A new id needs a case here, or the death is just logged.
 */
#include "characters/armed/ArmedCharacter.h"
#include "characters/lesser/Beast.h"
#include "characters/lesser/Bystander.h"
#include "combat/damage/BodyPieces.h"
#include "combat/damage/Debris.h"
#include "combat/weapons/Projectiles.h"
#include "kinds/Dispatch.h"
#include "objects/brushes/BreakableWall.h"
#include "objects/creatures/SmallCreature.h"
#include "objects/movers/DoorMover.h"
#include "objects/movers/WallSwitch.h"
#include "objects/props/Breakables.h"
#include "objects/props/Crates.h"
#include "objects/props/ExplosiveProps.h"
#include "player/PlayerEntity.h"

// What each death id runs.

void Entity::DispatchDeath(Entity* inflictor, Entity* attacker, int32_t damageDealt, Vector3 point, int32_t part,
                           int32_t subPart) {
    // RunCallback hands over as many arguments as the method declares, counted from the first. One
    // with two parameters gets inflictor and attacker; one that wants the point must also take the
    // three before it. Changing this order changes what the shorter methods receive.
    auto run = [&](auto method) {
        RunCallback(*this, deathHandler, method, inflictor, attacker, damageDealt, point, part, subPart);
    };
    switch (deathHandler) {
    case DeathId::None: return;
    case DeathId::PlayerEntityDie: return run(&PlayerEntity::Die);
    case DeathId::BystanderDie: return run(&Bystander::Die);
    case DeathId::BeastDie: return run(&Beast::Die);
    case DeathId::ArmedCharacterDie: return run(&ArmedCharacter::Die);
    case DeathId::SmallCreatureDie: return run(&SmallCreature::Die);
    case DeathId::BreakableWallBreak: return run(&BreakableWall::Break);
    case DeathId::WallSwitchDie: return run(&WallSwitch::Die);
    // The class checked is DoorMover, so a door of another class derived from it passes too.
    case DeathId::SlidingDoorDie: return run(&DoorMover::Die);
    case DeathId::CrumblingPropDie: return run(&CrumblingProp::Die);
    case DeathId::BurstingPropDie: return run(&BurstingProp::Die);
    case DeathId::CrateDie: return run(&Crate::Die);
    case DeathId::HeavyPropExplode: return run(&HeavyProp::Explode);
    case DeathId::HeavyPropBreak: return run(&HeavyProp::Break);
    case DeathId::DisplayCaseDie: return run(&DisplayCase::Die);
    case DeathId::OvenDie: return run(&Oven::Die);
    case DeathId::ShatteringPropDie: return run(&ShatteringProp::Die);
    case DeathId::ShellDie: return run(&Shell::Die);
    case DeathId::DebrisPieceDie: return run(&DebrisPiece::Die);
    case DeathId::BodyPieceDie: return run(&BodyPiece::Die);
    default: LogMissingCallback(*this, "death", static_cast<int32_t>(deathHandler));
    }
}
