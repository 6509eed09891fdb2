/*
 * Shows shots as streaks that fly or as lines that thin out. Spawn stores a shot with the time it
 * may be seen, Update ages and removes, BuildMesh turns those left into ribbons for a moment
 * before the current step, and Draw shows the mesh built last.
 */
#include "render/effects/TracerLayer.h"

#include "entities/EffectEvent.h"
#include "entities/GameState.h"
#include "render/ShaderProperties.h"
#include "render/world/ViewShaderParams.h"

#include <algorithm>

static constexpr size_t Room = 4096;

// Of a streak, and how far it flies in each step; 0 for lines.
static float StreakLength(TracerLook look) {
    return look == TracerLook::Streak ? 20.0f : look == TracerLook::FastStreak ? 50.0f : 0.0f;
}

RibbonVertex FlyingTracer::At(float before) const {
    const float time = age - before, left = 1 - time / lifetime, halfWidth = width / 2 * left;
    const Vector3 way = Normalized(end - start);
    // A streak moves by its own length in each step, so its tail stands where its head was a step
    // ago. On a shorter way the length is cut to that way; lines have length 0 and skip this.
    if (const float length = std::min(StreakLength(look), Distance(start, end)); length > 0) {
        const Vector3 head = start + way * (length * time / StepSeconds);
        return {.start = head - way * length, .end = head, .halfEndWidth = halfWidth, .colour = colour};
    }
    return {.start = start,
            .halfStartWidth = look == TracerLook::ShortLine ? halfWidth / 2 : halfWidth,
            .end = end,
            .halfEndWidth = halfWidth,
            .colour = colour};
}

void TracerLayer::Spawn(const Effect::Tracer& shot) {
    constexpr float shortLineLength = 300, unitOfWidth = 0.25f;
    if (tracers.size() == Room) return;
    FlyingTracer tracer{shot};
    tracer.width *= unitOfWidth;
    const float length = Distance(tracer.start, tracer.end);
    // Cut before the flight begins; only the end moves, so the direction stays.
    if (tracer.look == TracerLook::ShortLine && length > shortLineLength)
        tracer.end = tracer.start + Normalized(tracer.end - tracer.start) * shortLineLength;
    // A streak ends with the last whole step before the end of its way.
    if (const float step = StreakLength(tracer.look); step > 0)
        tracer.flightTime = std::max(1.0f, std::floor(length / step)) * StepSeconds;
    tracers.push_back(tracer);
}

void TracerLayer::Update(float seconds) {
    for (FlyingTracer& tracer : tracers)
        tracer.age += seconds;
    // A fast streak over 130 units has floor(130 / 50) = 2 steps of flight, one over 15 units
    // still gets 1. Lines have no end of flight, so their lifetime decides.
    std::erase_if(
        tracers, [](const FlyingTracer& tracer) { return tracer.age >= std::min(tracer.lifetime, tracer.flightTime); });
}

void TracerLayer::BuildMesh(float secondsBefore) {
    // An old mesh is still rebuilt once after the last tracer has gone, or that tracer would stay
    // in the picture.
    if (tracers.empty() && mesh.IsEmpty()) return;
    looks.clear();
    for (const FlyingTracer& tracer : tracers)
        looks.push_back(tracer.At(secondsBefore));
    EffectDrawing::SetPoints<RibbonVertex>(mesh, looks);
}

void TracerLayer::Draw(const ViewShaderParams& view) {
    if (mesh.IsEmpty()) return;
    view.ApplyToMaterial(material);
    material.SetMatrix(ShaderProperty::ModelMatrix, {});
    EffectDrawing::Draw(material, 0, "tracer", view, mesh);
}
