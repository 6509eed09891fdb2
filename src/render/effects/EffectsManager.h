#pragma once

#include "entities/EffectEvent.h"
#include "foundation/Service.h"
#include "render/effects/DebrisLayer.h"
#include "render/effects/HeldWeaponFire.h"
#include "render/effects/Jolts.h"
#include "render/effects/LampGlowLayer.h"
#include "render/effects/MarkLayer.h"
#include "render/effects/ParticleLayer.h"
#include "render/effects/RainLayer.h"
#include "render/effects/TracerLayer.h"
#include "render/lights/DynamicLightLayer.h"

class Entity;
struct Matrix4x4;
class PlayerCharacter;
struct ViewShaderParams;

// The effects that belong to one level and stay while the player is elsewhere.
struct LevelEffectState {
    LevelLampGlows lampGlows;
    LevelRain rain;
    LevelMarks marks;
};

// Particles, sparks, debris, marks and lights that come and go. What happens in the game is told here and nowhere else;
// the layers below know only their own elements.
class EffectsManager {
public:
    EffectsManager();

    void BindLevelState(LevelEffectState* state);
    void ResetTransient();

    // Each step, before and after the last one's effects are moved on.
    void BeginStep();
    void Update(PlayerCharacter& player, float seconds);
    // Each frame. The picture shows the world as it was so many seconds before the last step.
    void BuildMeshes(float secondsBefore);

    void HandleEvent(const EffectEvent& event);

    // What an entity carries with it, in each step. (EntityEffects.cpp)
    void SpawnEntityEffects(Entity& entity);

    // Parts of a frame: together with the opaque models; onto the resolved picture; and before everything else, with
    // the place of the weapon in the player's hand.
    void DrawOpaque(const ViewShaderParams& view, bool isStraight);
    void DrawTranslucent(const ViewShaderParams& view, bool knowsPlaces);
    void DrawNearest(const ViewShaderParams& view, const Matrix4x4& weapon);

    DynamicLightLayer lights;
    ParticleLayer particles;
    MarkLayer marks;
    TracerLayer tracers;
    DebrisLayer debris{lights};
    BodyJolts jolts;
    HandKick handKick;

private:
    static constexpr Vector3 FireColour{1, 0.5f, 0.2f};

    // WeaponFlashes.cpp
    void Show(const Effect::MuzzleFire& fire);
    void Show(const Effect::HeldWeaponFire& fire);
    void Show(const Effect::WeaponFlash& flash);
    void Show(const Effect::RicochetBack& ricochet);

    // EffectEvents.cpp
    void Show(const Effect::Tracer& tracer);
    void Show(const Effect::Bubbles& bubbles);
    void Show(const Effect::Impact& impact);
    void Show(const Effect::Ricochet& ricochet);
    void Show(const Effect::Sparks& sparks);
    void Show(const Effect::Blood& blood);
    void Show(const Effect::Jolt& jolt);
    void Show(const Effect::Mark& mark);
    void Show(const Effect::Explosion& explosion);
    void Show(const Effect::BloodSpray& spray);
    void Show(const Effect::SparkSpray& spray);
    void Show(const Effect::FireSpray& spray);
    void Show(const Effect::Flame& flame);
    void Show(const Effect::Wisp& wisp);
    void Show(const Effect::RisingSmoke& smoke);
    void Show(const Effect::DriftingSmoke& smoke);
    void Show(const Effect::Rain& falling);
    void Show(const Effect::LampGlow& glow);
    void Show(const Effect::ViewCut& cut);
    void Show(const Effect::Zoom& zoom);

    void ShowTrail(const Entity& entity);
    void ShowHeldWeapon(const PlayerCharacter& player);
    void ShowModelTags(const Entity& entity);

    LampGlowLayer lampGlows{particles};
    RainLayer rain;
    HeldWeaponFire heldWeapon;
};

inline EffectsManager& Effects() {
    return The<EffectsManager>();
}
