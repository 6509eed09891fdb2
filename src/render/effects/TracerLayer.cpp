#include "render/effects/TracerLayer.h"

#include "entities/EffectEvent.h"
#include "entities/GameState.h"
#include "render/ShaderProperties.h"
#include "render/world/ViewShaderParams.h"

#include <algorithm>

static constexpr size_t Room = 4096;

// Of a streak, and how far it flies in each step; 0 for lines.
static float StreakLength(TracerKind kind) {
    return kind == TracerKind::Streak ? 20.0f : kind == TracerKind::FastStreak ? 50.0f : 0.0f;
}

RibbonVertex Tracer::Look(float before) const {
    const float time = age - before, left = 1 - time / lifetime, halfWidth = width / 2 * left;
    const Vector3 way = Normalized(end - start);
    if (const float length = std::min(StreakLength(kind), Distance(start, end)); length > 0) {
        const Vector3 head = start + way * (length * time / StepSeconds);
        return {.start = head - way * length, .end = head, .halfEndWidth = halfWidth, .colour = colour};
    }
    return {.start = start,
            .halfStartWidth = kind == TracerKind::ShortLine ? halfWidth / 2 : halfWidth,
            .end = end,
            .halfEndWidth = halfWidth,
            .colour = colour};
}

void TracerLayer::Spawn(const EffectEvent& event) {
    constexpr float shortLineLength = 300, widthOfCount = 0.25f;
    if (event.subKind < 0 || event.subKind >= static_cast<int32_t>(TracerKind::Count) || tracers.size() == Room) return;
    Tracer tracer{.kind = static_cast<TracerKind>(event.subKind),
                  .start = event.position,
                  .end = event.endPosition,
                  .colour = event.colour,
                  .lifetime = event.magnitude,
                  .width = event.count * widthOfCount};
    const float length = Distance(tracer.start, tracer.end);
    if (tracer.kind == TracerKind::ShortLine && length > shortLineLength)
        tracer.end = tracer.start + Normalized(tracer.end - tracer.start) * shortLineLength;
    // A streak ends with the last whole step before the end of its way.
    if (const float step = StreakLength(tracer.kind); step > 0)
        tracer.flightTime = std::max(1.0f, std::floor(length / step)) * StepSeconds;
    tracers.push_back(tracer);
}

void TracerLayer::Update(float seconds) {
    for (Tracer& tracer : tracers)
        tracer.age += seconds;
    std::erase_if(tracers,
                  [](const Tracer& tracer) { return tracer.age >= std::min(tracer.lifetime, tracer.flightTime); });
}

void TracerLayer::BuildMesh(float secondsBefore) {
    if (tracers.empty() && mesh.IsEmpty()) return;
    looks.clear();
    for (const Tracer& tracer : tracers)
        looks.push_back(tracer.Look(secondsBefore));
    EffectDrawing::SetPoints<RibbonVertex>(mesh, looks);
}

void TracerLayer::Draw(const ViewShaderParams& view, int style) {
    if (mesh.IsEmpty()) return;
    view.ApplyToMaterial(material);
    material.SetMatrix(ShaderProperty::ModelMatrix, {});
    EffectDrawing::Draw(material, 0, "tracer", style, mesh);
}
