/*
 * Marks on surfaces live in pools of fixed size that belong to the level, while ripples belong to
 * the layer and vanish after a short time. Adding, growing or binding a level only flags a pool as
 * changed; BuildMesh then turns the flagged pools into meshes, and Draw shows the meshes as they
 * are. So BuildMesh has to run after Update and before Draw. Most marks stand still, and for them
 * nothing is rebuilt.
 */
#include "render/effects/MarkLayer.h"

#include "foundation/RandomNumbers.h"
#include "render/world/ViewShaderParams.h"

#include <algorithm>

namespace {

constexpr size_t RippleRoom = 192;

struct SetRow {
    std::string_view picture;
    size_t room = 0;
};
// In the order of MarkSet, which is the index here as well as for the pools and the meshes.
constexpr std::array<SetRow, static_cast<size_t>(MarkSet::Count)> rows = {
    {{"blood_spray", 2048}, {"blood_pool", 256}, {"bullet_mark", 2048}}};

} // namespace

MarkVertex SurfaceMark::Look() const {
    // Growth stops at growthTime, even if the mark gets older, as a ripple may.
    const float grown = growth * std::min(age, growthTime);
    // whole in the first half of its life
    return {.position = position,
            .opacity = std::min(1.0f, 2 * (1 - age / lifetime)),
            .normal = normal,
            .halfSize = halfSize + Vector2{grown, grown},
            .variant = variant};
}

// The pool fills up first and is then used as a ring.
void LevelMarks::Add(MarkSet set, const SurfaceMark& mark) {
    Pool& pool = pools[static_cast<size_t>(set)];
    const size_t room = rows[static_cast<size_t>(set)].room;
    if (pool.marks.size() < room) pool.marks.push_back(mark);
    else pool.marks[pool.next] = mark;
    // It also moves on while the pool is filling, so it is back at 0, the oldest mark, just when
    // the last place is taken.
    pool.next = (pool.next + 1) % room;
    pool.changed = true;
}

void LevelMarks::Update(float seconds) {
    for (Pool& pool : pools) {
        for (SurfaceMark& mark : pool.marks) {
            // Age serves only for growth here, as these marks last for ever. A mark that is fully
            // grown, or never grows, is passed over, so that its pool need not be rebuilt.
            if (mark.age >= mark.growthTime) continue;
            mark.age += seconds;
            pool.changed = true;
        }
    }
}

void MarkLayer::BindLevel(LevelMarks* newLevel) {
    level = newLevel;
    ripples.clear();
    if (!level) return;
    // The meshes still show the level before this one, so all must be rebuilt, even from empty
    // pools.
    for (LevelMarks::Pool& pool : level->pools)
        pool.changed = true;
}

void MarkLayer::Add(MarkSet set, SurfaceMark mark) {
    constexpr float nearer = 0.45f;
    if (!level) return;
    // Callers give a place half a unit before the surface; this leaves 0.05, close to it but not
    // within it.
    mark.position -= mark.normal * nearer;
    mark.variant = PictureRandom().RandomBits(3);
    level->Add(set, mark);
}

void MarkLayer::AddMark(MarkSet set, Vector3 position, Vector3 normal, float width) {
    const float bulletMark = 2 + PictureRandom().RandomScaled(0.8f);
    // A bullet mark has its own random size, and `width` is ignored.
    const Vector2 halfSize =
        set == MarkSet::BulletMarks ? Vector2{bulletMark, bulletMark} : Vector2{width / 2, width / 2};
    Add(set, {.position = position, .normal = normal, .halfSize = halfSize});
}

// From 16 to 80 wide, each side gains 32, which takes 4 s at 8 a second. If `grownWidth` is not
// the larger one, the time is not above zero, and Look shows the final width at once.
void MarkLayer::AddPool(Vector3 position, Vector3 normal, float width, float grownWidth) {
    constexpr float growth = 8;
    Add(MarkSet::Pools, {.position = position,
                         .normal = normal,
                         .halfSize = {width / 2, width / 2},
                         .growth = growth,
                         .growthTime = (grownWidth - width) / 2 / growth});
}

void MarkLayer::AddRipple(Vector3 position, Vector3 normal, float width) {
    constexpr float lifetime = 2 / 3.0f;
    // Unlike the marks of the level, a new ripple is dropped when there is no room: the old ones
    // are gone soon anyway.
    if (ripples.size() == RippleRoom) return;
    ripples.push_back({.position = position,
                       .normal = normal,
                       .halfSize = {width / 2, width / 2},
                       .growth = 10,
                       .growthTime = lifetime,
                       .lifetime = lifetime});
}

void MarkLayer::Update(float seconds) {
    if (level) level->Update(seconds);
    for (SurfaceMark& ripple : ripples)
        ripple.age += seconds;
    std::erase_if(ripples, [](const SurfaceMark& ripple) { return ripple.age >= ripple.lifetime; });
}

void MarkLayer::SetMesh(engine::Mesh& mesh, const std::vector<SurfaceMark>& marks) {
    // One buffer serves all the meshes in turn, so that it needn't be allocated anew each time.
    looks.clear();
    for (const SurfaceMark& mark : marks)
        looks.push_back(mark.Look());
    EffectDrawing::SetPoints<MarkVertex>(mesh, looks);
}

void MarkLayer::BuildMesh() {
    // Ripples change all the time, so their mesh is rebuilt while there are any, and once more
    // after the last has gone, to empty it.
    if (!ripples.empty() || !rippleMesh.IsEmpty()) SetMesh(rippleMesh, ripples);
    if (!level) return;
    for (size_t i = 0; i < meshes.size(); ++i) {
        LevelMarks::Pool& pool = level->pools[i];
        if (pool.changed) SetMesh(meshes[i], pool.marks);
        pool.changed = false;
    }
}

void MarkLayer::Draw(const ViewShaderParams& view, bool isStraight) {
    const int pass = isStraight ? EffectShaders::MarkPass::OntoPicture : EffectShaders::MarkPass::IntoColour;
    view.ApplyToMaterial(material);
    // Without a level the meshes may still hold the marks of the last one, so they must not be
    // drawn.
    for (size_t i = 0; level && i < meshes.size(); ++i)
        if (!meshes[i].IsEmpty()) EffectDrawing::Draw(material, pass, rows[i].picture, view, meshes[i]);
    if (!rippleMesh.IsEmpty()) EffectDrawing::Draw(material, pass, "ripple", view, rippleMesh);
}
