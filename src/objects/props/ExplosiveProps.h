#pragma once

#include "objects/props/DraggableProp.h"

// Heavy things that burst into pieces when they are destroyed, some after an explosion.
class ActivePropBase3 : public DraggableProp {
public:
    // Deaths: with an explosion, which may set off others, or quietly.
    void Die(Entity* inflictor, Entity* attacker);
    void Die2(Entity* inflictor, Entity* attacker);
    // The end, a step or two later.
    void Think3();

    void ListSaved(SavedFields& saved) override;

protected:
    ActivePropBase3(int32_t kind, const PairListMap& keys, SpawnKeyScratch& scratch);
    void SetBox(Vector3 mins, Vector3 maxs);
    void BeDestroyedBy(DeathId death);
};

// A barrel that explodes (80, 81).
class ExplosiveProp : public ActivePropBase3 {
public:
    ExplosiveProp(int32_t kind, const PairListMap& keys, SpawnKeyScratch& scratch);
};

// What can only be pushed and broken (98, 133, 134).
class PushableProp : public ActivePropBase3 {
public:
    PushableProp(int32_t kind, const PairListMap& keys, SpawnKeyScratch& scratch);
    void Touch(Entity* other, const MapPlane* plane);
};

// Falls over at the first touch, and out comes what it holds.
class BreakableProp99 : public ActivePropBase3 {
public:
    BreakableProp99(const PairListMap& keys, SpawnKeyScratch& scratch);
    void Touch(Entity* other);
    void Think();

    void Load(const SaveRecordGroup& group) override;
};
