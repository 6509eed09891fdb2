/*
 * Keeps columns of rain whose drops are placed once and then only shifted. Spawn measures how far
 * the rain can fall and fills the column, Update advances one distance per column, and Draw hands
 * that distance to the shader. The columns belong to the list given to BindLevel; without one, all
 * three do nothing.
 */
#include "render/effects/RainLayer.h"

#include "assets/map/MapFormat.h"
#include "entities/EffectEvent.h"
#include "entities/GameState.h"
#include "foundation/RandomNumbers.h"
#include "render/ShaderProperties.h"
#include "render/world/ViewShaderParams.h"
#include "render/WorldRenderer.h"
#include "world/collision/CollisionWorld.h"

#include <algorithm>

static constexpr float FallingSpeed = 150;

void RainLayer::Spawn(const Effect::Rain& rain) {
    constexpr size_t room = 64;
    constexpr int32_t mostDrops = 1000;
    constexpr float deepest = 8192;
    if (!level || level->size() == room) return;
    const Vector3 half = rain.extent / 2;
    // Measured from the bottom of the rain's box, down to the first solid or liquid, so that drops
    // end on water too. Rain that starts inside something solid is left out.
    const Vector3 start = rain.position - Vector3{0, 0, half.z};
    const TraceResult trace = Collision().Trace(start, {}, {}, start - Vector3{0, 0, deepest}, nullptr,
                                                ContentMask::Solid | ContentFlag::Liquids);
    if (trace.startSolid || trace.allSolid) return;

    auto column = std::make_unique<RainColumn>();
    column->boxMin = {rain.position.x - half.x, rain.position.y - half.y, trace.endPosition.z};
    column->boxMax = rain.position + Vector3{half.x, half.y, 0};
    const float height = column->boxMax.z - column->boxMin.z;
    // Clamped before the cast, as a negative number would turn into a huge size.
    std::vector<RainVertex> drops(static_cast<size_t>(std::clamp(rain.drops, 0, mostDrops)));
    for (RainVertex& drop : drops) {
        const float x = PictureRandom().RandomSpread(half.x), y = PictureRandom().RandomSpread(half.y);
        drop.position = rain.position + Vector3{x, y, -PictureRandom().RandomScaled(height)};
    }
    EffectDrawing::SetPoints<RainVertex>(column->drops, drops);
    level->push_back(std::move(column));
}

void RainLayer::Update(float seconds) {
    if (!level) return;
    for (const auto& column : *level) {
        // At least 1, since a remainder by zero is not a number. In a height of 400, 397.5 plus
        // 7.5 wraps to 5.
        const float height = std::max(1.0f, column->boxMax.z - column->boxMin.z);
        column->fallen = std::fmod(column->fallen + FallingSpeed * seconds, height);
    }
}

void RainLayer::Draw(const ViewShaderParams& view) {
    if (!level || level->empty()) return;
    view.ApplyToMaterial(material);
    const float before = (1 - view.stepFraction) * StepSeconds;
    for (const auto& column : *level) {
        if (!Renderer().mainView.BoxInFrustum(column->boxMin, column->boxMax)) continue;
        const float bottom = column->boxMin.z;
        // Goes back to the moment being drawn, with the same speed as in Update. Just after a wrap
        // this can be below zero.
        material.SetVector(ShaderProperty::Fall,
                           {column->fallen - FallingSpeed * before, column->boxMax.z - bottom, bottom, 0});
        EffectDrawing::Draw(material, 0, "rain", view, column->drops);
    }
}
