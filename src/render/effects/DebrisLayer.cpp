/*
 * Simulates thrown chunks and draws them as ribbons. Throw fills the chunk list; each step Update
 * ages and moves the chunks by tracing through the world, and those that burn leave a short trail
 * segment and, if lit, a light. BuildMesh then turns segments and chips into two ribbon meshes as
 * they looked a given time before the last step, and the draw methods show whatever was built
 * last. So Update has to come before BuildMesh, and BuildMesh before drawing.
 */
#include "render/effects/DebrisLayer.h"

#include "assets/map/MapFormat.h"
#include "foundation/RandomNumbers.h"
#include "render/lights/DynamicLightLayer.h"
#include "render/ShaderProperties.h"
#include "render/world/ViewShaderParams.h"
#include "world/collision/CollisionWorld.h"

#include <algorithm>
#include <cmath>

// A chunk adds at most one segment per step, so the second limit is 128 steps' worth for a full
// set of 256 burning chunks.
static constexpr size_t Room = 256, TrailRoom = 32768;
// This is 1.12 seconds. Even the slower fading of 8 leaves only exp(-8.96), about 0.0001 of the
// heat, by then, so a segment is invisible when it is removed.
static constexpr float TrailLifetime = 14 * 0.08f;

void DebrisLayer::Throw(const DebrisBurst& burst, Vector3 origin, Vector3 direction) {
    // A burst that doesn't fit is cut short, and the chunks already flying keep their places. A
    // count of zero or less throws nothing.
    for (int32_t i = 0; i < burst.count && chunks.size() < Room; ++i) {
        Vector3 way = direction;
        for (int axis = 0; axis < 3; ++axis)
            way[axis] += PictureRandom().RandomSpread(burst.spread);
        const float speed = burst.speed + PictureRandom().RandomScaled(burst.speedSpread);
        const float life = burst.life + PictureRandom().RandomScaled(burst.lifeSpread);
        // The scattered direction is normalized before the speed is applied, so a wide spread
        // changes where a chunk flies but not how fast.
        chunks.push_back({.position = origin,
                          .velocity = Normalized(way) * speed,
                          .life = life,
                          .kind = burst.kind,
                          .isLit = burst.isLit,
                          .size = burst.size * (0.3f + PictureRandom().RandomScaled(0.7f)),
                          .turns = 4 + PictureRandom().RandomScaled(12)});
    }
}

bool DebrisLayer::Move(Chunk& chunk, float seconds) {
    constexpr float gravity = 250, bounce = 0.8f;
    if (chunk.velocity == ZeroVector) return false;
    // Gravity is applied first, so the same step already moves with the new velocity.
    chunk.velocity.z -= gravity * seconds;
    const Vector3 target = chunk.position + chunk.velocity * seconds;
    // The whole way of the step is traced, not just its end, or a fast chunk could pass through a
    // thin wall.
    const TraceResult trace = Collision().Trace(chunk.position, {}, {}, target, nullptr, ContentMask::Shot);
    // A chunk that starts inside something or can't advance at all counts as stuck. Its position
    // is left alone, and Update then ends its life.
    if (trace.startSolid || trace.allSolid || trace.fraction == 0) return false;
    chunk.position = trace.endPosition;
    if (trace.fraction < 1) {
        const Vector3 normal = trace.plane.normal;
        // Mirrors the velocity at the surface and keeps 0.8 of it. With velocity (100, 0, -50) on
        // a floor with normal (0, 0, 1), the dot product is -50, the mirrored velocity (100, 0,
        // 50) and the result (80, 0, 40). The way left after the hit is dropped for this step.
        chunk.velocity = (chunk.velocity - normal * (2 * Dot(normal, chunk.velocity))) * bounce;
    }
    return true;
}

// It glows out at once where the chunk has passed, and the chunk itself cools down while it bounces on.
RibbonVertex DebrisLayer::Trail::Look(float before) const {
    const float halfWidth = isSpark ? 0.9f : 1.5f, fading = isSpark ? 18 : 8;
    // A new segment has age 0, so looking back before the last step would give a negative age and
    // a glow above its heat; the max prevents that. A spark segment of age 0.1 with nothing to
    // look back has exp(-1.8), about 0.17 of its heat, and both width and colour shrink by it.
    const float glow = heat * std::exp(-fading * std::max(age - before, 0.0f));
    return {.start = start,
            .halfStartWidth = halfWidth * glow,
            .end = end,
            .halfEndWidth = halfWidth * glow,
            .colour = Vector3{1, 0.9f, 0.8f} * glow};
}

// A splinter or a stone, as it turns.
RibbonVertex DebrisLayer::Chunk::Look(float before) const {
    constexpr Vector3 brown{0.8f, 0.62f, 0.45f}, grey{0.6f, 0.6f, 0.65f};
    constexpr float vanishing = 0.3f;
    const bool isWood = kind == DebrisBurst::Kind::Wood;
    // The 1 added to the age gives chips with different turns different angles from the start. In
    // the last 0.3 seconds the chip shrinks: with 0.15 seconds left it has half its size.
    const float angle = turns * (1 + age), reach = size * std::min(life / vanishing, 1.0f);
    const Vector3 place = position - velocity * before;
    // As 0.6 and 0.8 squared add up to 1, this is a tilted circle and the chip keeps its length
    // while it turns.
    const Vector3 along = Vector3{std::cos(angle), 0.6f * std::sin(angle), 0.8f * std::sin(angle)} * reach;
    const float halfWidth = reach * (isWood ? 0.35f : 1.2f);
    return {.start = place - along,
            .halfStartWidth = halfWidth,
            .end = place + along,
            .halfEndWidth = halfWidth * 0.7f,
            .colour = isWood ? brown : grey};
}

void DebrisLayer::LeaveTrail(const Chunk& chunk, Vector3 before) {
    constexpr float cooling = 1.3f;
    // When the room is used up, new segments are left out until old ones expire.
    if (chunk.IsChip() || trails.size() == TrailRoom) return;
    trails.push_back({.start = before,
                      .end = chunk.position,
                      .heat = std::exp(-cooling * chunk.age),
                      .isSpark = chunk.kind == DebrisBurst::Kind::Sparks});
}

void DebrisLayer::Update(float seconds) {
    constexpr Vector3 glowColour{1, 0.5f, 0.5f};
    constexpr float glowRadius = 20;
    // Old segments age before the chunks move, so those added below start at age 0.
    for (Trail& trail : trails)
        trail.age += seconds;
    std::erase_if(trails, [](const Trail& trail) { return trail.age >= TrailLifetime; });
    for (Chunk& chunk : chunks) {
        const Vector3 before = chunk.position;
        chunk.life -= seconds;
        chunk.age += seconds;
        // Move is not called for a chunk whose time is up. A stuck one is only marked here and
        // erased after the loop, which must not change the list it walks through.
        if (chunk.life > 0 && !Move(chunk, seconds)) chunk.life = 0;
        if (chunk.life <= 0) continue;
        if (chunk.isLit) lights.AddMovingLight(chunk.position, before, glowColour, glowRadius);
        LeaveTrail(chunk, before);
    }
    std::erase_if(chunks, [](const Chunk& chunk) { return chunk.life <= 0; });
}

void DebrisLayer::BuildMesh(float secondsBefore) {
    const auto build = [this](engine::Mesh& mesh) {
        // An empty list is still passed on if the mesh holds something, or the last ribbons would
        // stay on screen for good. With both empty there is nothing to do.
        if (!looks.empty() || !mesh.IsEmpty()) EffectDrawing::SetPoints<RibbonVertex>(mesh, looks);
        looks.clear();
    };
    for (const Trail& trail : trails)
        looks.push_back(trail.Look(secondsBefore));
    build(trailMesh);
    // Burning chunks have no ribbon of their own; their trails, built above, stand for them.
    for (const Chunk& chunk : chunks)
        if (chunk.IsChip()) looks.push_back(chunk.Look(secondsBefore));
    build(chipMesh);
}

static void DrawRibbons(engine::Material& material, int pass, std::string_view picture, const ViewShaderParams& view,
                        const engine::Mesh& mesh) {
    if (mesh.IsEmpty()) return;
    view.ApplyToMaterial(material);
    material.SetMatrix(ShaderProperty::ModelMatrix, {});
    EffectDrawing::Draw(material, pass, picture, view, mesh);
}

void DebrisLayer::DrawTrails(const ViewShaderParams& view) {
    DrawRibbons(trailMaterial, 0, "stream", view, trailMesh);
}

void DebrisLayer::DrawChips(const ViewShaderParams& view) {
    DrawRibbons(chipMaterial, 1, "tracer", view, chipMesh);
}
