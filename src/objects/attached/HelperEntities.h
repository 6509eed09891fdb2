#pragma once

#include "entities/Entity.h"

// Entities without body or picture that services make to carry one piece of work.

// A point that a character walks to, out of the way of a mover. It goes after three seconds.
class EntityKind245 : public Entity {
public:
    EntityKind245() { kindId = 245; }

    void Start(Entity* owner, Vector3 point);
    void Think() { Release(); }
    // Frees it; whoever was on the way to it forgets it.
    void Release();
};
