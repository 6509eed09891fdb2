#pragma once

#include "foundation/Vector.h"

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
    void Clear() { chunks.clear(); }

    struct Chunk {
        Vector3 position, velocity;
        float life = 0; // seconds left
        DebrisBurst::Trail trail = DebrisBurst::Trail::Fire;
        bool isLit = false;
    };

private:
    // False when the chunk is stuck.
    static bool Move(Chunk& chunk, float seconds);
    void LeaveTrail(const Chunk& chunk);

    std::vector<Chunk> chunks;
    SpriteLayer& sprites;
    DynamicLightLayer& lights;
};
