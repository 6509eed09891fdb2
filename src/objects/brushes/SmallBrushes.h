#pragma once

#include "entities/Entity.h"

// A volume full of falling streaks.
class BrushEntity26 : public Entity {
public:
    BrushEntity26(const PairListMap& keys, SpawnKeyScratch& scratch);
    void Think();

    void ListSaved(SavedFields& saved) override;
};

// Tells the story that the player has been here.
class TriggerBrush27 : public Entity {
public:
    TriggerBrush27(const PairListMap& keys, SpawnKeyScratch& scratch);
    void Touch(Entity* other);
};

// Each use opens or closes an area portal. Doors work the portals that they target themselves.
class UseRelay28 : public Entity {
public:
    static constexpr int32_t Kind = 28;

    UseRelay28(const PairListMap& keys, SpawnKeyScratch& scratch);
    void Use(Entity* other, Entity* activator);

    void ListSaved(SavedFields& saved) override;
    void Load(const SaveRecordGroup& group) override;
};

// A wall that a use makes appear or vanish. Whoever stands in it then dies.
class BrushEntity32 : public Entity {
public:
    BrushEntity32(const PairListMap& keys, SpawnKeyScratch& scratch);
    void Use(Entity* other, Entity* activator);

    void ListSaved(SavedFields& saved) override;
};

// Fires its targets again and again, until a use stops it.
class BrushEntity31 : public Entity {
public:
    BrushEntity31(const PairListMap& keys, SpawnKeyScratch& scratch);
    void Use(Entity* other, Entity* activator);
    void Think();

    void ListSaved(SavedFields& saved) override;

private:
    float NextInterval() const;
};

// Turns about one axis while it is switched on, and makes characters step back.
class RotatingBrush30 : public Entity {
public:
    RotatingBrush30(const PairListMap& keys, SpawnKeyScratch& scratch);
    void Use(Entity* other, Entity* activator);
    void Touch(Entity* other);
    void Blocked(Entity* other);

    void ListSaved(SavedFields& saved) override;
};
