#pragma once

#include "engine/drawing/Material.h"
#include "engine/drawing/Mesh.h"
#include "foundation/Vector.h"
#include "render/effects/EffectDrawing.h"
#include "render/shaders/EffectShaders.h"

#include <cstdint>
#include <vector>

class SpriteLayer;
class DynamicLightLayer;

// A shower of sparks or burning bits. All values have a fixed part and a random one.
struct DebrisBurst {
    enum class Trail { Fire, Crumbs };

    Trail trail = Trail::Fire;
    float spread = 0.4f; // of the direction, on each axis
    int32_t count = 0;
    float speed = 0, speedSpread = 0;
    float life = 0, lifeSpread = 0;
    bool isLit = true;
};

// Small bodies that fall and bounce. They are only seen by what they leave behind and by their light.
class DebrisLayer {
public:
    DebrisLayer(SpriteLayer& sprites, DynamicLightLayer& lights) : sprites(sprites), lights(lights) {}

    void SpawnExplosionDebris(const DebrisBurst& burst, Vector3 origin, Vector3 direction);
    void Update(float seconds);
    void Clear() {
        chunks.clear();
        trails.clear();
    }
    void BuildMesh(float secondsBefore);
    void Draw(const ViewShaderParams& view, int style);

    struct Chunk {
        Vector3 position, velocity;
        float life = 0, age = 0; // seconds left and passed
        DebrisBurst::Trail trail = DebrisBurst::Trail::Fire;
        bool isLit = false;
    };
    // The burning way of a chunk in one step.
    struct Trail {
        Vector3 start, end;
        float heat = 1; // of the chunk
        float age = 0;

        RibbonVertex Look(float before) const;
    };
    const std::vector<Trail>& Trails() const { return trails; }

private:
    // False when the chunk is stuck.
    static bool Move(Chunk& chunk, float seconds);
    void LeaveTrail(const Chunk& chunk, Vector3 before);

    std::vector<Chunk> chunks;
    std::vector<Trail> trails;
    std::vector<RibbonVertex> looks; // of the trails
    engine::Mesh mesh;
    engine::Material material{EffectShaders::trails};
    SpriteLayer& sprites;
    DynamicLightLayer& lights;
};
