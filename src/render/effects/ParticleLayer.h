#pragma once

#include "engine/drawing/Material.h"
#include "engine/drawing/Mesh.h"
#include "entities/EffectEvent.h"
#include "render/effects/EffectDrawing.h"
#include "render/shaders/EffectShaders.h"

#include <array>
#include <cstdint>
#include <limits>
#include <vector>

class Entity;

// Particles that are drawn together, in this order.
enum class ParticleSet {
    Drops,               // in nine shapes
    Coronas = Drops + 9, // in five shapes
    Dust = Coronas + 5,
    BloodMist,
    Puffs, // below flames, which their grey would turn green
    TagPuffs,
    Wisps,
    Embers,
    Smoke,
    Flames,
    Fireballs,
    EntityFlames,
    BlastSmoke,
    Blasts,
    TagPoints,
    MuzzleFires,
    Bubbles,
    ScreenFlames,
    Count,
};

enum class Fade { None, Out, InAndOut };

// A flat picture in the air. How it looks depends on its age alone.
struct Particle {
    Vector3 position;
    Vector3 velocity{}; // units a second
    float fall = 0;     // how much faster it falls with each second
    Vector2 halfSize = {};
    Vector2 growth{}; // a second
    float growthTime = std::numeric_limits<float>::infinity();
    float lifetime = 0;
    Fade fade = Fade::None;
    float opacity = 1;     // where it is strongest
    int32_t pageCount = 0; // of a flip-book that its life runs through; 0: a whole picture
    int32_t firstPage = 0;
    int32_t variant = 0;    // set when it is added, as is the next
    Vector3 light{1, 1, 1}; // its own colour, and from when it is added on also that of the light where it is
    float age = 0;

    // So many seconds before its age.
    ParticleVertex Look(float before = 0) const;
};

// Everything that floats: drops of blood, smoke, fire, glows, bubbles. Particles beyond the room of a set are dropped.
class ParticleLayer {
public:
    void Add(ParticleSet set, Particle particle);
    void AddDrop(Vector3 position, Vector3 velocity, float size); // of blood, in any shape

    // What scripts, shots and explosions leave in the air.
    void SpawnDust(const Effect::Impact& impact);
    void SpawnSmoke(const Effect::RisingSmoke& smoke);
    void SpawnSmoke(const Effect::DriftingSmoke& smoke);
    void SpawnBloodMist(Vector3 position, Vector3 direction);
    void SpawnGunSmoke(Vector3 muzzle, Vector3 velocity); // in each step of a shot
    void SpawnBlast(Vector3 position, float reach);
    void SpawnWisp(const Effect::Wisp& wisp);
    void SpawnBurning(const Effect::Flame& flame);
    void SpawnRocketSmoke(Vector3 position);
    void SpawnFireball(Vector3 position);
    void SpawnFlame(const Entity& entity);
    void SpawnBubbles(Vector3 start, Vector3 end);
    void SpawnScreenFlame(float strength);

    // Particles that show something as it is now live for one step.
    void BeginStep();
    void Update(float seconds);
    void Clear();
    void BuildMesh(float secondsBefore);

    void DrawOpaque(const ViewShaderParams& view);
    // Soft where they cut through surfaces, if the frame knows their places.
    void DrawTranslucent(const ViewShaderParams& view, bool knowsPlaces);
    void DrawOnScreen(const ViewShaderParams& view);

private:
    struct Pool {
        std::vector<Particle> particles;
        engine::Mesh mesh;
    };

    void Draw(const ViewShaderParams& view, ParticleSet first, ParticleSet last);

    std::array<Pool, static_cast<size_t>(ParticleSet::Count)> pools;
    std::vector<ParticleVertex> looks; // of the set that is being built
    engine::Material material{EffectShaders::particles};
};
