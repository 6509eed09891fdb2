#pragma once

#include "entities/Kinds.h"

// A box that stands for one part of a character's body, while a shot asks which part it strikes.
class HitPartBox : public Entity {
public:
    static constexpr int32_t Kind = Kinds::HitPartBox;

    HitPartBox() {
        kindId = Kind;
        collisionKind = CollisionKind::Box;
    }
    void RestoreLinks(const SaveRecordGroup&) override {} // only a shot links it

    int32_t part = 0; // BodySlot
    int32_t mesh = 0;
};
