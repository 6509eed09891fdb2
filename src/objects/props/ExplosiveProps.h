#pragma once

#include "objects/props/DraggableProp.h"

// Heavy things that burst into pieces when they are destroyed, some after an explosion.
class HeavyProp : public DraggableProp {
public:
    void Die(const Hit& hit) override; // quietly
    // The end, a step or two later.
    void FallApart();

    void ListSaved(SavedFields& saved) override;

protected:
    HeavyProp(int32_t kind, const MapKeys& keys);
    void SetBox(Vector3 mins, Vector3 maxs);
    void Break();
};

// A barrel or bottle that explodes.
class ExplosiveProp : public HeavyProp {
public:
    ExplosiveProp(int32_t kind, const MapKeys& keys);
    // May set off others.
    void Die(const Hit& hit) override;
};

namespace BarrelOption {
inline constexpr int32_t Fixed = 2;
} // namespace BarrelOption

// What can only be pushed and broken.
class PushableProp : public HeavyProp {
public:
    PushableProp(int32_t kind, const MapKeys& keys);
    void Touch(Entity* other, const Contact& contact) override;
};

// Falls over at the first touch, and out comes what it holds.
class TopplingProp : public HeavyProp {
public:
    static constexpr int32_t Kind = 99;

    TopplingProp(const MapKeys& keys);
    void Touch(Entity* other, const Contact& contact) override;
    void Think();

    void Load(const SaveRecordGroup& group) override;
};
