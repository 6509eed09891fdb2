/*
 * Keeps a brush wall in one of two states, solid and visible or passable and hidden, and lets each
 * use change it to the other. The options settle the first state and whether a second use is
 * answered.
 */
#include "objects/brushes/SwitchableWall.h"

#include "combat/damage/DamageSystem.h"
#include "entities/MapKeys.h"
#include "entities/SavedFields.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityModels.h"

SwitchableWall::SwitchableWall(const MapKeys& keys) : Entity(keys) {
    using namespace SwitchableWallOption;
    kindId = Kind;
    moveKind = MoveKind::Push;
    collisionKind = CollisionKind::Brush;
    if (spawnOptions & LetsShotsThrough) drawn.flags |= DrawFlag::LetsShotsThrough;
    SetBrushModel(*this, model.name);
    if (spawnOptions & (Switchable | AgainAndAgain | StartsSolid)) {
        answersUse = true;
        if (spawnOptions & StartsSolid) {
            // Without this its first use would take it away for good.
            spawnOptions |= AgainAndAgain;
        } else {
            collisionKind = CollisionKind::None;
            worldFlags |= WorldFlag::Hidden;
        }
    }
    Collision().LinkEntity(*this);
}

void SwitchableWall::Use(Entity*, Entity*) {
    // Flipping is right only while the flag and collisionKind say the same, as they do from the
    // constructor on.
    worldFlags ^= WorldFlag::Hidden;
    if (collisionKind == CollisionKind::None) {
        collisionKind = CollisionKind::Brush;
        // Whoever is in the space is dealt with as the wall comes in; when it vanishes there is
        // nobody to harm.
        Damage().KillBoxOccupants(*this);
    } else {
        collisionKind = CollisionKind::None;
    }
    Collision().LinkEntity(*this);
    if (!(spawnOptions & SwitchableWallOption::AgainAndAgain)) answersUse = false;
}

void SwitchableWall::ListSaved(SavedFields& saved) {
    saved.Record(Kinds::SwitchableWall, collisionKind, worldFlags, answersUse);
}
