#pragma once

#include "entities/Entity.h"
#include "entities/Kinds.h"

// Fires the targets of an entity that has a delay, when the delay is over.
class DelayedUse : public Entity {
public:
    static constexpr int32_t Kind = Kinds::DelayedUse;

    DelayedUse();
    void Arm(const Entity& fired, Entity* activator);
    void Think();

    void ListSaved(SavedFields& saved) override;

private:
    EntityRef firedBy;
};
