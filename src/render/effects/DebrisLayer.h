#pragma once

#include "engine/drawing/Material.h"
#include "engine/drawing/Mesh.h"
#include "foundation/Vector.h"
#include "render/effects/EffectDrawing.h"
#include "render/shaders/EffectShaders.h"

#include <cstdint>
#include <vector>

class DynamicLightLayer;

// A shower of sparks, burning bits or chips. All values have a fixed part and a random one.
struct DebrisBurst {
    enum class Kind { Fire, Sparks, Wood, Stone };

    Kind kind = Kind::Fire;
    float spread = 0.4f; // of the direction, on each axis
    int32_t count = 0;
    float speed = 0, speedSpread = 0;
    float life = 0, lifeSpread = 0;
    float size = 1; // of the largest chip
    bool isLit = true;
};

// Small bodies that fall and bounce. What burns is only seen by the trail that it leaves and by its light.
class DebrisLayer {
public:
    explicit DebrisLayer(DynamicLightLayer& lights) : lights(lights) {}

    void Throw(const DebrisBurst& burst, Vector3 origin, Vector3 direction);
    void Update(float seconds);
    void Clear() {
        chunks.clear();
        trails.clear();
    }
    void BuildMesh(float secondsBefore);
    void DrawChips(const ViewShaderParams& view);
    void DrawTrails(const ViewShaderParams& view);

    struct Chunk {
        Vector3 position, velocity;
        float life = 0, age = 0; // seconds left and passed
        DebrisBurst::Kind kind = DebrisBurst::Kind::Fire;
        bool isLit = false;
        float size = 1;
        float turns = 0; // radians a second

        bool IsChip() const { return kind == DebrisBurst::Kind::Wood || kind == DebrisBurst::Kind::Stone; }
        RibbonVertex Look(float before) const; // of a chip
    };
    // The burning way of a chunk in one step.
    struct Trail {
        Vector3 start, end;
        float heat = 1; // of the chunk
        bool isSpark = false;
        float age = 0;

        RibbonVertex Look(float before) const;
    };

private:
    // False when the chunk is stuck.
    static bool Move(Chunk& chunk, float seconds);
    void LeaveTrail(const Chunk& chunk, Vector3 before);

    std::vector<Chunk> chunks;
    std::vector<Trail> trails;
    std::vector<RibbonVertex> looks; // of what is being built
    engine::Mesh trailMesh, chipMesh;
    engine::Material trailMaterial{EffectShaders::trails}, chipMaterial{EffectShaders::tracers};
    DynamicLightLayer& lights;
};
