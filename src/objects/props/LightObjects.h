#pragma once

#include "entities/Entity.h"

// The lights of a map: points (44, 45), fixtures with a model (46 to 50) and shimmers (51). With a style of the level's
// own each use switches them.
class MapLight : public Entity {
public:
    MapLight(int32_t kind, const PairListMap& keys, SpawnKeyScratch& scratch);
    void Use(Entity* other, Entity* activator);

    void ListSaved(SavedFields& saved) override;
    void Load(const SaveRecordGroup& group) override;

private:
    void SetUpSwitch();
    void SetUpFixture();
    void Register();
    void ApplyPattern() const;
};

// A glow that never goes out; the kinds 52 to 54 differ in its size.
class GlowPoint : public Entity {
public:
    GlowPoint(int32_t kind, const PairListMap& keys, SpawnKeyScratch& scratch);
    void Think();

    void ListSaved(SavedFields& saved) override;

private:
    float strength = 0;
    int32_t flameSize = 0;
};
