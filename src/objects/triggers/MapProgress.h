#pragma once

#include "entities/Entity.h"

// Used by the living player, it takes him to the map that it names.
class MapExit165 : public Entity {
public:
    MapExit165(const PairListMap& keys, SpawnKeyScratch& scratch);
    void Use(Entity* other, Entity* activator);
};

// Sets flags that later maps can wait for, until the player leaves the unit.
class UnitFlagSetter166 : public Entity {
public:
    UnitFlagSetter166(const PairListMap& keys, SpawnKeyScratch& scratch);
    void Use(Entity* other, Entity* activator);
};

// Fires its targets once its flags have all been set.
class UnitFlagWatcher167 : public Entity {
public:
    UnitFlagWatcher167(const PairListMap& keys, SpawnKeyScratch& scratch);
    void Think();

    void ListSaved(SavedFields& saved) override;
};
