#pragma once

#include "engine/drawing/Material.h"
#include "engine/drawing/Mesh.h"
#include "entities/EffectEvent.h"
#include "render/effects/EffectDrawing.h"
#include "render/shaders/EffectShaders.h"

#include <limits>
#include <vector>

// A shot that is being seen.
struct FlyingTracer : Effect::Tracer {
    float flightTime = std::numeric_limits<float>::infinity();
    float age = 0;

    RibbonVertex At(float before = 0) const;
};

// The ways of shots: stretches that fly along them, and lines that get thinner.
class TracerLayer {
public:
    void Spawn(const Effect::Tracer& shot);
    void Update(float seconds);
    void Clear() { tracers.clear(); }
    void BuildMesh(float secondsBefore);
    void Draw(const ViewShaderParams& view);

private:
    std::vector<FlyingTracer> tracers;
    std::vector<RibbonVertex> looks;
    engine::Mesh mesh;
    engine::Material material{EffectShaders::tracers};
};
