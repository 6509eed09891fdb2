#pragma once

#include "entities/Entity.h"
#include "entities/Kinds.h"

// The map itself, always in slot 0: says what the level is like as a whole.
class WorldEntity : public Entity {
public:
    static constexpr int32_t Kind = Kinds::WorldEntity;

    WorldEntity(const MapKeys& keys);
};
