#pragma once

#include "foundation/Vector.h"

#include <cstdint>

class Entity;

namespace EffectKind {
inline constexpr int32_t Impact = 0;
inline constexpr int32_t Blood = 2;
inline constexpr int32_t BigExplosion = 6;
inline constexpr int32_t Ricochet = 10;
inline constexpr int32_t Sparks = 11;
inline constexpr int32_t Spray = 12; // SprayOf
inline constexpr int32_t Bubbles = 13;
inline constexpr int32_t BulletHit = 16; // shows nothing, like the splashes among the sprays
inline constexpr int32_t Wisp = 32;
inline constexpr int32_t RisingSmoke = 33;
inline constexpr int32_t Burning = 34;
inline constexpr int32_t Rain = 38;
inline constexpr int32_t Mark = 43; // MarkOf; magnitude: how wide a pool may become
inline constexpr int32_t Explosion = 45;
inline constexpr int32_t SmallExplosion = 46;
inline constexpr int32_t Flash = 47;
inline constexpr int32_t FireSpray = 49;
inline constexpr int32_t DirectedSmoke = 51;
inline constexpr int32_t ShotImpact = 52;
inline constexpr int32_t GrenadeExplosion = 56;
inline constexpr int32_t Embers = 58;
inline constexpr int32_t Tracer = 60;
inline constexpr int32_t WeaponFlash = 61;    // magnitude: how far it lights
inline constexpr int32_t ShotFlash = 62;      // of a bullet weapon
inline constexpr int32_t MuzzleFire = 63;     // of a character
inline constexpr int32_t HeldWeaponFire = 64; // at the weapon in the player's hand; subKind and frame
inline constexpr int32_t LampGlow = 65;       // around a lamp of the map: entity, its size and sort
inline constexpr int32_t ViewCut = 66;        // the view jumps: nothing lingers from before
inline constexpr int32_t Zoom = 67;           // magnitude: the field of view
} // namespace EffectKind

// Their subkinds
namespace SprayOf {
enum : int32_t { Sparks = 1, Water = 2, SecondWater = 3, Slime = 4, Lava = 5, Blood = 6 };
} // namespace SprayOf
namespace MarkOf {
enum : int32_t { Blood, Bullet, Water, BloodPool = 5 };
} // namespace MarkOf

// What happened where. Each kind reads only what matters to it; others show nothing.
struct EffectEvent {
    int32_t kind = 0;
    Vector3 position = {};
    Vector3 endPosition = {};
    Vector3 direction = {};
    Vector3 normal = {}; // of a marked surface; of an impact the way of the shot
    Vector3 extent = {};
    Vector3 colour = {};
    float magnitude = 0;
    float count = 0;
    float intensity = 0;
    int32_t size = 0; // of smoke and flames
    int32_t subKind = 0;
    int32_t frame = 0; // of the weapon in hand
    Entity* entity = nullptr;
};
