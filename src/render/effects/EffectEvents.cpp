#include "assets/map/MapFormat.h"
#include "assets/settings/FightSettings.h"
#include "assets/sounds/ThingSounds.h"
#include "entities/Character.h"
#include "entities/EffectEvent.h"
#include "entities/GameState.h"
#include "foundation/PictureRandom.h"
#include "render/effects/EffectsManager.h"
#include "render/WorldRenderer.h"
#include "world/sound/SoundSystem.h"

#include <algorithm>

namespace {

DebrisBurst SparksOfMetal(int32_t count) {
    return {.kind = DebrisBurst::Kind::Sparks,
            .count = count,
            .speed = 100,
            .speedSpread = 120,
            .life = 0.5f,
            .lifeSpread = 0.25f};
}

DebrisBurst SparksOfRicochet() {
    return {.kind = DebrisBurst::Kind::Sparks,
            .spread = 0.5f,
            .count = 4 + PictureRandom().RandomInt(4),
            .speed = 100,
            .speedSpread = 120,
            .life = 0.35f,
            .lifeSpread = 0.25f};
}

DebrisBurst Splinters() {
    return {.kind = DebrisBurst::Kind::Wood,
            .spread = 0.7f,
            .count = 6 + PictureRandom().RandomInt(5),
            .speed = 50,
            .speedSpread = 80,
            .life = 0.5f,
            .lifeSpread = 0.6f,
            .size = 2.2f,
            .isLit = false};
}

DebrisBurst ChipsOfWall() {
    return {.kind = DebrisBurst::Kind::Stone,
            .spread = 0.8f,
            .count = 3 + PictureRandom().RandomInt(3),
            .speed = 50,
            .speedSpread = 70,
            .life = 0.4f,
            .lifeSpread = 0.5f,
            .size = 0.8f,
            .isLit = false};
}

DebrisBurst DropsOfFire(float count) {
    return {.count = static_cast<int32_t>(std::clamp(count, 0.0f, 256.0f)),
            .speed = 100,
            .speedSpread = 50,
            .life = 0.75f,
            .lifeSpread = 0.5f,
            .isLit = false};
}

// For each thing that the player may want more or less of.
float AmountFactor() {
    return FightOptions().DebrisFactor();
}

// The player's own drops would fly right before the eye and hide the fight.
bool IsOnPlayer(Vector3 place) {
    const Character* player = Player();
    if (!player) return false;
    constexpr float skin = 2;
    for (int axis = 0; axis < 3; ++axis)
        if (place[axis] < player->absBoundsMin[axis] - skin || place[axis] > player->absBoundsMax[axis] + skin)
            return false;
    return true;
}

// A few drops in any direction near the given one. No two are alike, or they would fly as a string of beads.
void AddDrops(ParticleLayer& particles, const EffectEvent& event, float count, float spread, float lift) {
    for (int i = 0; static_cast<float>(i) < count; ++i) {
        Vector3 way = event.direction;
        for (int axis = 0; axis < 3; ++axis)
            way[axis] += PictureRandom().RandomSpread(spread);
        Vector3 velocity = Normalized(way) * (20 + PictureRandom().RandomScaled(150));
        velocity.z += PictureRandom().RandomScaled(lift);
        particles.AddDrop(event.position, velocity, 0.2f + PictureRandom().RandomScaled(0.35f));
    }
}

} // namespace

struct EffectsManager::Explosion {
    int32_t kind = 0;
    float scale = 1;   // how much of the event's magnitude adds to its reach
    int32_t sound = 0; // 0: none
    DebrisBurst debris{};
    int32_t moreDebris = 0; // at random

    // None: an event of that kind is no explosion.
    static const Explosion* Find(int32_t kind);
};

const EffectsManager::Explosion* EffectsManager::Explosion::Find(int32_t kind) {
    constexpr int32_t boom = ThingSound::Explosion, smallBoom = ThingSound::SmallExplosion;
    static constexpr Explosion explosions[] = {
        {.kind = EffectKind::BigExplosion,
         .scale = 2,
         .sound = boom,
         .debris = {.count = 20, .speed = 500, .speedSpread = 300, .life = 1.5f, .lifeSpread = 2.5f}},
        {.kind = EffectKind::Explosion,
         .scale = 1.6f,
         .sound = boom,
         .debris = {.count = 10, .speed = 200, .speedSpread = 100, .life = 1.5f, .lifeSpread = 1.5f},
         .moreDebris = 10},
        {.kind = EffectKind::SmallExplosion,
         .scale = 0.4f,
         .sound = smallBoom,
         .debris = {.count = 10, .speed = 200, .speedSpread = 100, .life = 1, .lifeSpread = 1}},
        {.kind = EffectKind::Flash, .scale = 2},
        {.kind = EffectKind::GrenadeExplosion,
         .scale = 0.75f,
         .sound = smallBoom,
         .debris = {.count = 10, .speed = 200, .speedSpread = 100, .life = 1.5f, .lifeSpread = 1.5f},
         .moreDebris = 10},
    };
    const Explosion* found = std::ranges::find(explosions, kind, &Explosion::kind);
    return found == std::end(explosions) ? nullptr : found;
}

void EffectsManager::Explode(const Explosion& explosion, const EffectEvent& event) {
    constexpr float leastReach = 40, mostReach = 260, lightTime = 1, soundDistance = 450;
    const float reach = std::min(leastReach + event.magnitude * explosion.scale, mostReach);
    DebrisBurst burst = explosion.debris;
    burst.count += PictureRandom().RandomInt(explosion.moreDebris);
    debris.Throw(burst, event.position, event.direction);
    for (const auto kind : {DebrisBurst::Kind::Wood, DebrisBurst::Kind::Stone})
        debris.Throw({.kind = kind,
                      .spread = 1,
                      .count = static_cast<int32_t>(reach / 8),
                      .speed = reach,
                      .speedSpread = reach * 2,
                      .life = 1,
                      .lifeSpread = 2,
                      .size = reach / 22,
                      .isLit = false},
                     event.position, event.direction);
    particles.SpawnBlast(event.position, reach);
    lights.AddFadingLight(event.position, FireColour * 2, reach * 3, lightTime);
    if (explosion.sound > 0) Sound().PlayAt(explosion.sound, event.position, {.distance = soundDistance});
}

void EffectsManager::SprayDrops(const EffectEvent& event) {
    constexpr float mostDrops = 8192; // the number comes from the map
    const float count = std::min(event.count, mostDrops);
    if (event.subKind == SprayOf::Blood) AddDrops(particles, event, count * AmountFactor(), 0.5f, 240);
    if (event.subKind == SprayOf::Sparks)
        debris.Throw(SparksOfMetal(static_cast<int32_t>(count)), event.position, event.direction);
}

void EffectsManager::PlaceMark(const EffectEvent& event) {
    switch (event.subKind) {
    case MarkOf::Blood: return marks.AddMark(MarkSet::Blood, event.position, event.normal, event.extent);
    case MarkOf::Bullet: return marks.AddMark(MarkSet::BulletMarks, event.position, event.normal, event.extent);
    case MarkOf::Water: return marks.AddRipple(event.position, event.normal, event.extent);
    case MarkOf::BloodPool: return marks.AddPool(event.position, event.normal, event.extent.x, event.magnitude);
    default: return;
    }
}

void EffectsManager::HandleEvent(const EffectEvent& event) {
    if (const Explosion* explosion = Explosion::Find(event.kind)) return Explode(*explosion, event);
    const auto size = static_cast<float>(event.size);
    switch (event.kind) {
    case EffectKind::Impact: debris.Throw(ChipsOfWall(), event.position, event.direction); [[fallthrough]];
    case EffectKind::RisingSmoke:
    case EffectKind::DirectedSmoke:
    case EffectKind::ShotImpact: return particles.SpawnPuffs(event);
    case EffectKind::Blood:
        if (IsOnPlayer(event.position) || AmountFactor() == 0) return;
        particles.SpawnBloodMist(event.position, event.direction);
        return AddDrops(particles, event, event.magnitude * AmountFactor(), 0.4f, 60);
    case EffectKind::Ricochet:
        debris.Throw(SparksOfRicochet(), event.position, event.direction);
        return lights.AddFadingLight(event.position, FireColour, 20, 2);
    case EffectKind::Sparks:
        return debris.Throw(event.subKind & SurfaceFlag::Wood ? Splinters()
                                                              : SparksOfMetal(4 + PictureRandom().RandomInt(4)),
                            event.position, event.direction);
    case EffectKind::Spray: return SprayDrops(event);
    case EffectKind::Bubbles: return particles.SpawnBubbles(event.position, event.endPosition);
    case EffectKind::Wisp: return particles.SpawnWisp(ParticleSet::Wisps, event.position, size, event.intensity);
    case EffectKind::Embers: return particles.SpawnWisp(ParticleSet::Embers, event.position, size, event.intensity);
    case EffectKind::Burning: return particles.SpawnBurning(event);
    case EffectKind::Rain: return rain.Spawn(event);
    case EffectKind::Mark: return PlaceMark(event);
    case EffectKind::FireSpray: return debris.Throw(DropsOfFire(event.count), event.position, event.direction);
    case EffectKind::WeaponFlash: return SpawnWeaponFlash(event.position, event.magnitude);
    case EffectKind::ShotFlash: return SpawnShotFlash(event.position);
    case EffectKind::MuzzleFire: return SpawnMuzzleFire(event.position);
    case EffectKind::HeldWeaponFire: return SpawnHeldWeaponFire(event.subKind, event.frame);
    case EffectKind::LampGlow: return lampGlows.Register(event);
    case EffectKind::ViewCut: return ResetTransient();
    case EffectKind::Zoom: return Renderer().mainView.SetFieldOfView(event.magnitude);
    case EffectKind::Tracer: return tracers.Spawn(event);
    default: return;
    }
}
