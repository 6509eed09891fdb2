#pragma once

#include "entities/Entity.h"

// What burns in a candle's place.
namespace CandleLook {
inline constexpr int32_t Plain = 16;
inline constexpr int32_t Bulb = 32;
inline constexpr int32_t GreenShade = 64;
inline constexpr int32_t RedGlass = 128;
} // namespace CandleLook

// The lights of a map: points, fixtures with a model and shimmers. With a style of the level's own each use switches
// them.
class MapLight : public Entity {
public:
    MapLight(int32_t kind, const MapKeys& keys);
    void Use(Entity* other, Entity* activator) override;

    void ListSaved(SavedFields& saved) override;
    void Load(const SaveRecordGroup& group) override;

private:
    void SetUpSwitch();
    void SetUpFixture();
    void Register(const MapKeys& keys);
    void ShowHalo(const MapKeys& keys);
    void ApplyPattern() const;
};

// A flame that never goes out, in three sizes.
class StandingFlame : public Entity {
public:
    StandingFlame(int32_t kind, const MapKeys& keys);
    void Think();

    void ListSaved(SavedFields& saved) override;

private:
    float strength = 0;
    int32_t flameSize = 0;
};
