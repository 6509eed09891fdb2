#pragma once

#include "entities/Entity.h"

// A box that stands for one part of a character's body, while a shot asks which part it strikes.
class HitPartEntity268 : public Entity {
public:
    HitPartEntity268() {
        kindId = 268;
        collisionKind = CollisionKind::Box;
        stateFlags |= StateFlag::HitPart;
    }
    void RestoreLinks(const SaveRecordGroup&) override {} // only a shot links it
};
