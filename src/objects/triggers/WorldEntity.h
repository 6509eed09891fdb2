#pragma once

#include "entities/Entity.h"

// The map itself, always in slot 0: says what the level is like as a whole.
class WorldEntity : public Entity {
public:
    static constexpr int32_t Kind = 185;

    WorldEntity(const PairListMap& keys, SpawnKeyScratch& scratch);
};
