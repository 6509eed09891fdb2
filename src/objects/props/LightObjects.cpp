/*
 * Sets up map lights and standing flames. A Glow only shows a halo; other map lights set up their
 * switch, register a lamp or shimmer and, if they are fixtures, get a model. Use flips the Off bit
 * in spawnOptions and ApplyPattern turns that bit into the pattern of the light's style.
 * StandingFlame shows its wisp from a think that renews itself.
 */
#include "objects/props/LightObjects.h"

#include "entities/EffectEvent.h"
#include "entities/GameState.h"
#include "entities/Kinds.h"
#include "entities/MapKeys.h"
#include "entities/SavedFields.h"
#include "entities/SaveRecords.h"
#include "objects/props/PropTable.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityModels.h"
#include "world/lights/Lighting.h"

#include <algorithm>

namespace {

Vector3 HalfBoxOf(int32_t kind) {
    switch (kind) {
    case Kinds::Fixture: return {8, 8, 8};
    case Kinds::Chandelier: return {36, 34, 32};
    case Kinds::Lantern: return {8, 8, 12};
    case Kinds::LightPanel: return {16, 16, 4};
    default: return {4, 4, 8};
    }
}

} // namespace

MapLight::MapLight(int32_t kind, const MapKeys& keys) : Entity(keys) {
    const bool isFixture = kind != Kinds::RealLight && kind != Kinds::Light;
    kindId = kind;
    if (kind == Kinds::Glow) {
        ShowHalo(keys);
        return;
    }
    SetUpSwitch();
    Register(keys);
    if (isFixture) SetUpFixture();
}

void MapLight::SetUpSwitch() {
    // Load later reads answersUse to learn whether there is a pattern to apply.
    if (lighting.style < LevelLights::FirstStyle) return;
    answersUse = true;
    ApplyPattern();
}

void MapLight::ApplyPattern() const {
    // The pattern is set for the style, so lamps registered with the same style change together.
    Lights().SetStyle(lighting.style, (spawnOptions & LightOption::Off) ? Lighting::OffPattern : Lighting::OnPattern);
}

void MapLight::ShowHalo(const MapKeys& keys) {
    ShowEffect(
        Effect::LampGlow{.lamp = *this, .shape = keys.Int("halo"), .size = static_cast<float>(keys.Int("halo_size"))});
}

// An early return skips only the lamp; a fixture still gets its model afterwards. A Light of 100
// ends at the faintness test, while one of 101 with LightsPeople gets a lamp of radius 128. A
// RealLight passes both tests whatever its radius.
void MapLight::Register(const MapKeys& keys) {
    constexpr int32_t faintLight = 100, leastRadius = 128;
    const bool isReal = kindId == Kinds::RealLight;
    const int32_t radius = keys.Int("light", 300);
    if (!isReal && (spawnOptions & LightOption::Shimmer)) return ShowHalo(keys);
    if (!isReal && radius <= faintLight) return;
    const Vector3 colour = keys.Vector("colour"); // none is white
    if (isReal || (spawnOptions & LightOption::LightsPeople))
        Lights().AddLamp(position, static_cast<float>(std::max(radius, leastRadius)), lighting.style,
                         colour == ZeroVector ? Vector3{1, 1, 1} : colour);
    if (isReal || kindId == Kinds::Light) worldFlags |= WorldFlag::Hidden;
}

void MapLight::SetUpFixture() {
    worldFlags |= WorldFlag::OwnSurface;
    boundsMax = HalfBoxOf(kindId);
    boundsMin = -boundsMax;
    using namespace CandleLook;
    SetMainModel(*this, kindId == Kinds::Candle ? VariantOf("main", spawnOptions, {Plain, Bulb, GreenShade, RedGlass})
                                                : "main");
    drawn.kind = DrawKind::Model;
    drawn.flags |= DrawFlag::NoLightSampling | DrawFlag::StyledAlpha;
    Collision().LinkEntity(*this);
}

void MapLight::Use(Entity*, Entity*) {
    spawnOptions ^= LightOption::Off;
    ApplyPattern();
}

void MapLight::ListSaved(SavedFields& saved) {
    saved.Record(SavedRecord::Light, spawnOptions);
}

void MapLight::Load(const SaveRecordGroup& group) {
    Entity::Load(group);
    // The constructor applied the pattern from the map's options; the saved Off bit may differ, so
    // it is applied again.
    if (answersUse) ApplyPattern();
}

StandingFlame::StandingFlame(int32_t kind, const MapKeys& keys) : Entity(keys) {
    kindId = kind;
    // Strength is capped at 10 but has no lower limit.
    strength = std::min(keys.Float("strength", 5), 10.0f);
    flameSize = kind == Kinds::FlameSmall ? 8 : kind == Kinds::FlameLarge ? 32 : 24;
    ScheduleThink<&StandingFlame::Think>(0.1f);
    Collision().LinkEntity(*this);
}

void StandingFlame::Think() {
    ScheduleThink<&StandingFlame::Think>(0.1f);
    ShowEffect(Effect::Wisp{position, static_cast<float>(flameSize), strength});
}

void StandingFlame::ListSaved(SavedFields& saved) {
    // Strength and size follow from the kind and the map keys, so only the time is recorded.
    saved.Record(SavedRecord::Flame, thinkDueTime);
}
