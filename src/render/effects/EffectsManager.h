#pragma once

#include "foundation/Vector.h"
#include "render/lights/DynamicLightLayer.h"

#include <cstdint>

class Entity;
struct Matrix4x4;
struct ViewShaderParams;

// The effects that lie in one level for good.
struct LevelEffectState {};

// What happened where. Each kind reads only what matters to it.
struct EffectEvent {
    int32_t kind = 0;
    Vector3 position = {};
    Vector3 endPosition = {};
    Vector3 direction = {};
    Vector3 normal = {}; // of a marked surface; for flashes of shots a colour
    Vector3 extent = {};
    float magnitude = 0;
    float count = 0;
    float intensity = 0;
    int32_t subKind = 0;
};

// Particles, sparks, debris, marks and lights that come and go.
class EffectsManager {
public:
    void BindLevelState(LevelEffectState* state) { levelState = state; }
    LevelEffectState* GetLevelState() const { return levelState; }
    void ResetTransient();

    // Each step, before and after the last one's effects are moved on.
    void BeginTick();
    void Update(Entity& player, float seconds);
    // Each frame.
    void BuildMeshes();

    void HandleEvent(const EffectEvent& event);
    void SpawnEntityEffects(Entity& entity);
    // Motes or a shimmer that a light of the map keeps around it.
    void RegisterAmbientEmitter(Entity& light);
    void SpawnWeaponFlash(int32_t kind, Vector3 position);
    void SpawnWeaponFlashAt(int32_t kind, Vector3 position);
    // A short light where a character fires.
    void SpawnMonsterFlash(Vector3 position);
    // Smoke and light at the weapon in the player's hand.
    void SpawnViewWeaponEffect(int32_t kind, bool flag, int32_t value, int32_t weaponFrame);

    // Parts of a frame in the given visual style: together with the opaque models; onto the resolved picture; and at the
    // weapon in the player's hand, which stands where the matrix says.
    void DrawOpaque(const ViewShaderParams&, int) {}
    void DrawTranslucent(const ViewShaderParams&, int) {}
    void DrawViewModelEffects(const ViewShaderParams&, int, const Matrix4x4&) {}

    DynamicLightLayer lights;

private:
    LevelEffectState* levelState = nullptr;
};
