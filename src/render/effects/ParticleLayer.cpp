/*
 * Particles of all kinds are kept in one pool per set, and a table says for each set how many it
 * holds and how it is drawn. Add fills the pools, Update ages the particles and removes the dead,
 * BuildMesh works out how they look at one moment, and the Draw methods show ranges of sets from
 * those meshes. BeginStep empties the sets that are filled anew in each step, so it must come
 * before that step's Add calls. Nothing added or removed is seen until BuildMesh has run again.
 */
#include "render/effects/ParticleLayer.h"

#include "engine/drawing/RenderTexture.h"
#include "foundation/RandomNumbers.h"
#include "render/ShaderProperties.h"
#include "render/world/ViewShaderParams.h"
#include "render/WorldRenderer.h"

#include <algorithm>

using namespace EffectShaders;

namespace {

struct SetRow {
    std::string_view picture;
    // When so many are alive, Add drops new ones.
    size_t room = 0;
    int pass = SpritePass::Over;
    // Cleared by BeginStep, so whoever wants such a particle to stay adds it again in each step.
    bool oneStep = false;
    bool isUpright = false; // flames are mirrored from side to side, but never upside down
    bool isDark = false;    // it has no light of its own
    bool isTurned = false;  // any way up, so that no two look alike
};

constexpr SetRow Drop(std::string_view picture) {
    return {.picture = picture, .room = 16384, .pass = SpritePass::Solid};
}
// Whether something stands before it is found by a trace; half sunk into its lamp it must show whole.
constexpr SetRow Corona(std::string_view picture) {
    return {.picture = picture, .room = 128, .pass = SpritePass::OverWorld, .oneStep = true};
}

// The index is the ParticleSet, so both must have the same order. The order also decides which
// Draw method shows a set, and what is drawn first. A row missing at the end would have no room,
// and its set would stay empty without a word.
constexpr std::array<SetRow, static_cast<size_t>(ParticleSet::Count)> rows = {{
    Drop("drop1"),
    Drop("drop2"),
    Drop("drop3"),
    Drop("drop4"),
    Drop("drop5"),
    Drop("drop6"),
    Drop("drop7"),
    Drop("drop8"),
    Drop("drop9"),
    Corona("corona1"),
    Corona("corona2"),
    Corona("corona3"),
    Corona("corona4"),
    Corona("corona5"),
    {.picture = "dust", .room = 2048, .isDark = true, .isTurned = true},                 // Dust
    {.picture = "blood_mist", .room = 512, .isDark = true, .isTurned = true},            // BloodMist
    {.picture = "puff", .room = 2048, .isDark = true, .isTurned = true},                 // Puffs
    {.picture = "puff", .room = 256, .isDark = true, .isTurned = true},                  // TagPuffs
    {.picture = "glow", .room = 2048, .isUpright = true},                                // Wisps
    {.picture = "embers", .room = 2048, .isUpright = true},                              // Embers
    {.picture = "smoke", .room = 16384, .pass = SpritePass::BehindBody, .isDark = true}, // Smoke
    {.picture = "fire", .room = 16384, .pass = SpritePass::BeforeBody},                  // Flames
    {.picture = "fire", .room = 1024, .pass = SpritePass::OverAfar},                     // Fireballs
    {.picture = "fire", .room = 1024, .oneStep = true},                                  // EntityFlames
    {.picture = "smoke", .room = 1024, .isTurned = true},                                // BlastSmoke
    {.picture = "blast", .room = 1024, .isTurned = true},                                // Blasts
    {.picture = "spark", .room = 64, .oneStep = true},                                   // TagPoints
    {.picture = "flash1", .room = 64, .isTurned = true},                                 // MuzzleFires
    {.picture = "bubble", .room = 1024},                                                 // Bubbles
    {.picture = "view_flames", .room = 32, .pass = SpritePass::Screen},                  // ScreenFlames
}};

} // namespace

// Position and velocity are those at birth and are never advanced; all is worked out from the age.
// So the same particle can be shown for any moment between two steps.
ParticleVertex Particle::Look(float before) const {
    const float time = age - before;
    ParticleVertex look{.position = position + velocity * time, .variant = variant, .light = light};
    // Half of fall times time squared: a drop with a fall of 500 is 10 units lower after 0.2 s,
    // besides what its velocity does.
    look.position.z -= fall * time * time / 2;
    look.halfSize = halfSize + growth * std::min(time, growthTime);
    // From 1 at birth to 0 at the end of its life; the fading and the pages both go by it.
    const float left = Clamp01(1 - time / lifetime);
    if (fade == Fade::None) look.opacity = opacity;
    else if (fade == Fade::Out) look.opacity = opacity * left;
    else look.opacity = opacity * std::min(left, 1 - left); // half of it at most
    // The pages are spread evenly over its life: of 8 pages, the one with offset 2 begins after a
    // quarter. The limit is for the very end, where the product is 8 and the last offset is 7.
    if (pageCount > 0) look.page = firstPage + std::min(static_cast<int32_t>((1 - left) * pageCount), pageCount - 1);
    return look;
}

void ParticleLayer::Add(ParticleSet set, Particle particle) {
    const auto index = static_cast<size_t>(set);
    Pool& pool = pools[index];
    if (pool.particles.size() == rows[index].room) return;
    if (rows[index].isDark) {
        // Taken once, where the particle is born. It keeps this light even if it drifts elsewhere,
        // which spares a lookup for each one in each frame.
        const Vector3 light = Renderer().LightOnSmoke(particle.position);
        for (int i = 0; i < 3; ++i)
            particle.light[i] *= light[i];
    }
    // Particles with pages, and upright ones, choose from fewer variants, so that none of them is
    // shown upside down.
    if (rows[index].isTurned) particle.variant = PictureRandom().RandomBits(127); // and one of 32 turns
    else particle.variant = PictureRandom().RandomBits(particle.pageCount > 0 || rows[index].isUpright ? 1 : 3);
    pool.particles.push_back(particle);
}

void ParticleLayer::AddDrop(Vector3 position, Vector3 velocity, float size) {
    // The sets of the drops must lie together right before Coronas; one of their pictures is
    // chosen at random.
    constexpr int first = static_cast<int>(ParticleSet::Drops), end = static_cast<int>(ParticleSet::Coronas);
    Add(static_cast<ParticleSet>(first + PictureRandom().RandomInt(end - first)),
        {.position = position, .velocity = velocity, .fall = 500, .halfSize = {size, size * 1.4f}, .lifetime = 1});
}

void ParticleLayer::BeginStep() {
    for (size_t i = 0; i < pools.size(); ++i)
        if (rows[i].oneStep) pools[i].particles.clear();
}

void ParticleLayer::Update(float seconds) {
    // Particles only get older here; where they are is left to Look.
    for (Pool& pool : pools) {
        for (Particle& particle : pool.particles)
            particle.age += seconds;
        std::erase_if(pool.particles, [](const Particle& particle) { return particle.age >= particle.lifetime; });
    }
    constexpr float pageTime = 0.25f; // on average
    // The chance to change is the step's share of 0.25 s: with steps of 1/60 s about one flame in
    // 15 gets another page each time, so they don't all jump together.
    for (Particle& flame : pools[static_cast<size_t>(ParticleSet::ScreenFlames)].particles)
        if (PictureRandom().RandomScaled(pageTime) < seconds) flame.firstPage = PictureRandom().RandomInt(16);
}

// The meshes keep their old content until BuildMesh runs.
void ParticleLayer::Clear() {
    for (Pool& pool : pools)
        pool.particles.clear();
}

void ParticleLayer::BuildMesh(float secondsBefore) {
    for (Pool& pool : pools) {
        // A pool that has just become empty still has a full mesh and must be built once more, or
        // its last particles would stay on the screen.
        if (pool.particles.empty() && pool.mesh.IsEmpty()) continue;
        // The buffer is shared by all pools and keeps its memory from one to the next.
        looks.clear();
        for (const Particle& particle : pool.particles)
            looks.push_back(particle.Look(secondsBefore));
        EffectDrawing::SetPoints<ParticleVertex>(pool.mesh, looks);
    }
}

// `last` is included. Sets are drawn in the order of the table, which matters where one is blended
// over another.
void ParticleLayer::Draw(const ViewShaderParams& view, ParticleSet first, ParticleSet last) {
    view.ApplyToMaterial(material);
    for (auto i = static_cast<size_t>(first); i <= static_cast<size_t>(last); ++i) {
        const SetRow& row = rows[i];
        if (!pools[i].mesh.IsEmpty()) EffectDrawing::Draw(material, row.pass, row.picture, view, pools[i].mesh);
    }
}

void ParticleLayer::DrawOpaque(const ViewShaderParams& view) {
    // All sets before Coronas, which are the drops; a set put between them would be drawn here
    // too.
    constexpr auto last = static_cast<ParticleSet>(static_cast<int>(ParticleSet::Coronas) - 1);
    Draw(view, ParticleSet::Drops, last);
}

void ParticleLayer::DrawTranslucent(const ViewShaderParams& view, bool knowsPlaces) {
    const auto target = [&](ScreenTarget which) {
        // Without these pictures the textures are set to null, so that none from an earlier call
        // stays on the material.
        return knowsPlaces ? Renderer().Targets().GetTexture(which) : nullptr;
    };
    material.SetTexture(ShaderProperty::NormalTexture, target(ScreenTarget::Normal));
    material.SetTexture(ShaderProperty::DistanceTexture, target(ScreenTarget::Distance));
    // Everything from the glows of lamps to the bubbles; the drops and the flames on the screen
    // have calls of their own.
    Draw(view, ParticleSet::Coronas, ParticleSet::Bubbles);
}

void ParticleLayer::DrawOnScreen(const ViewShaderParams& view) {
    Draw(view, ParticleSet::ScreenFlames, ParticleSet::ScreenFlames);
}
