#pragma once

#include "entities/Kinds.h"

// Used by the living player, it takes him to the map that it names.
class MapExit : public Entity {
public:
    static constexpr int32_t Kind = Kinds::MapExit;

    MapExit(const PairListMap& keys, SpawnKeyScratch& scratch);
    void Use(Entity* other, Entity* activator);
};

// Sets flags that later maps can wait for, until the player leaves the unit.
class UnitFlagSetter : public Entity {
public:
    static constexpr int32_t Kind = Kinds::UnitFlagSetter;

    UnitFlagSetter(const PairListMap& keys, SpawnKeyScratch& scratch);
    void Use(Entity* other, Entity* activator);
};

// Fires its targets once its flags have all been set.
class UnitFlagWatcher : public Entity {
public:
    static constexpr int32_t Kind = Kinds::UnitFlagWatcher;

    UnitFlagWatcher(const PairListMap& keys, SpawnKeyScratch& scratch);
    void Think();

    void ListSaved(SavedFields& saved) override;
};
