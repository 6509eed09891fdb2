#include "render/effects/DebrisLayer.h"

#include "assets/map/MapFormat.h"
#include "render/effects/SpriteLayer.h"
#include "render/lights/DynamicLightLayer.h"
#include "render/PictureDice.h"
#include "world/collision/CollisionWorld.h"

static constexpr size_t Room = 256;

void DebrisLayer::SpawnExplosionDebris(const DebrisBurst& burst, Vector3 origin, Vector3 direction) {
    for (int32_t i = 0; i < burst.count && chunks.size() < Room; ++i) {
        Vector3 way = direction;
        for (int axis = 0; axis < 3; ++axis)
            way[axis] += Dice().RandomSpread(burst.spread);
        const float speed = burst.speed + Dice().RandomScaled(burst.speedSpread);
        const float life = burst.life + Dice().RandomScaled(burst.lifeSpread);
        chunks.push_back({origin, Normalized(way) * speed, life, burst.trail, burst.isLit});
    }
}

bool DebrisLayer::Move(Chunk& chunk, float seconds) {
    constexpr float gravity = 250, bounce = 0.8f;
    if (chunk.velocity == ZeroVector) return false;
    chunk.velocity.z -= gravity * seconds;
    const Vector3 target = chunk.position + chunk.velocity * seconds;
    const TraceResult trace = Collision().Trace(chunk.position, {}, {}, target, nullptr, ContentMask::Shot);
    if (trace.startSolid || trace.allSolid || trace.fraction == 0) return false;
    chunk.position = trace.endPosition;
    if (trace.fraction < 1) {
        const Vector3 normal = trace.plane.normal;
        chunk.velocity = (chunk.velocity - normal * (2 * Dot(normal, chunk.velocity))) * bounce;
    }
    return true;
}

void DebrisLayer::LeaveTrail(const Chunk& chunk) {
    if (chunk.trail == DebrisBurst::Trail::Crumbs)
        return sprites.Add(SpriteSet::Crumbs,
                           {.position = chunk.position, .halfSize = {2, 2}, .lifetime = 6 * 0.04f, .pageCount = 6});
    sprites.Add(SpriteSet::FireTrails, {.position = chunk.position,
                                        .halfSize = {0.7f, 0.7f},
                                        .growth = {3, 3},
                                        .lifetime = 14 * 0.08f,
                                        .pageCount = 14});
}

void DebrisLayer::Update(float seconds) {
    constexpr Vector3 glowColour{1, 0.5f, 0.5f};
    constexpr float glowRadius = 20;
    for (Chunk& chunk : chunks) {
        const Vector3 before = chunk.position;
        chunk.life -= seconds;
        if (chunk.life > 0 && !Move(chunk, seconds)) chunk.life = 0;
        if (chunk.life <= 0) continue;
        if (chunk.isLit) lights.AddEntityLightFromEffect(chunk.position, before, glowColour, glowRadius);
        LeaveTrail(chunk);
    }
    std::erase_if(chunks, [](const Chunk& chunk) { return chunk.life <= 0; });
}
