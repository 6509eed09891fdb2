#pragma once

#include "entities/Entity.h"

// A second body of a prop that is drawn otherwise than the first, mostly translucent, or what is left of a broken one.
// Its prop moves and animates it.
class AttachedPart : public Entity {
public:
    explicit AttachedPart(int32_t kind);
    void PlaceAt(Entity& owner, float ahead = 0);
};
