#pragma once

#include "engine/drawing/Material.h"
#include "engine/drawing/Mesh.h"
#include "render/effects/EffectDrawing.h"
#include "render/shaders/EffectShaders.h"

#include <cstdint>
#include <limits>
#include <vector>

struct EffectEvent;

// How a shot shows its way.
enum class TracerKind : int32_t { Streak = 0, ShortLine = 1, FastStreak = 2, Line = 3, Count = 4 };

struct Tracer {
    TracerKind kind = TracerKind::Streak;
    Vector3 start, end;
    Vector3 colour;
    float lifetime = 0;
    float flightTime = std::numeric_limits<float>::infinity();
    float width = 0;
    float age = 0;

    RibbonVertex Look(float before = 0) const;
};

// The ways of shots: stretches that fly along them, and lines that get thinner.
class TracerLayer {
public:
    void Spawn(const EffectEvent& event);
    void Update(float seconds);
    void Clear() { tracers.clear(); }
    void BuildMesh(float secondsBefore);
    void Draw(const ViewShaderParams& view, int style);

private:
    std::vector<Tracer> tracers;
    std::vector<RibbonVertex> looks;
    engine::Mesh mesh;
    engine::Material material{EffectShaders::tracers};
};
