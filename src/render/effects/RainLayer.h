#pragma once

#include "engine/drawing/Material.h"
#include "engine/drawing/Mesh.h"
#include "render/effects/EffectDrawing.h"
#include "render/shaders/EffectShaders.h"

#include <memory>
#include <vector>

namespace Effect {
struct Rain;
}

// Drops that fall through a box for ever. Only how far they have fallen changes.
struct RainColumn {
    Vector3 boxMin, boxMax;
    float fallen = 0;
    engine::Mesh drops;
};

// The places of a level where it drips or rains.
using LevelRain = std::vector<std::unique_ptr<RainColumn>>;

class RainLayer {
public:
    void BindLevel(LevelRain* newLevel) { level = newLevel; }
    void Spawn(const Effect::Rain& rain);
    void Update(float seconds);
    void Draw(const ViewShaderParams& view);

private:
    LevelRain* level = nullptr;
    engine::Material material{EffectShaders::rain};
};
