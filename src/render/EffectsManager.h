#pragma once

#include "foundation/Vector.h"

#include <cstdint>

class Entity;

// The effects that lie in one level for good.
struct LevelEffectState {};

// What an effect is to be, beside its kind; senders set what matters to it.
struct EffectEvent {
    int32_t kind = 0;
    int32_t subKind = 0;
    Vector3 position{};
    Vector3 direction{};
    int32_t count = 0;
    int32_t color = 0;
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

private:
    LevelEffectState* levelState = nullptr;
};
