#pragma once

#include "entities/Entity.h"

// Fires the targets of an entity that has a delay, when the delay is over (kind 250).
class DelayedUseEntity : public Entity {
public:
    DelayedUseEntity();
    void Arm(const Entity& fired, Entity* activator);
    void Think();

    void ListSaved(SavedFields& saved) override;
};
