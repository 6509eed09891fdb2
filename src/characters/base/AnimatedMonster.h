#pragma once

#include "entities/Entity.h"

// The base of all characters: plays moves frame by frame, fights, talks and dies.
class AnimatedMonster : public Entity {
public:
    using Entity::Entity;

    void DropItemAndFireDeathTargets();
    // Shows how much a part of the body has taken.
    void UpdateDamageSkin(int32_t part, int32_t subPart, float damage);
};
