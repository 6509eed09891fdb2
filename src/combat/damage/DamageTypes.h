#pragma once

#include "foundation/Vector.h"

#include <cstdint>

class Entity;

// How a hit is dealt.
namespace DamageFlag {
inline constexpr int32_t NoArmour = 0x2;
inline constexpr int32_t NoKnockback = 0x8;
inline constexpr int32_t Bullet = 0x10;
inline constexpr int32_t NoProtection = 0x20; // neither armour nor invulnerability helps
inline constexpr int32_t OnLegs = 0x40;       // as a fall does
} // namespace DamageFlag

// What dealt a hit. A body keeps the cause of its death, and saves store it.
enum class DamageCause : int32_t {
    Generic = 0,
    ShotgunShot = 2,
    MachinePistolShot = 4,
    GrenadeBlast = 7,
    RocketHit = 8,
    RocketBlast = 9,
    Drowning = 17,
    Slime = 18,
    Lava = 19,
    Crush = 20,
    KillBox = 21, // something was placed where it stood
    Falling = 22,
    PropBlast = 25,
    RelayBlast = 29,
    Hazard = 31,
    Fire = 40,
    MeleeStrike = 41,
    QuietPistolShot = 42,
    KnifeStrike = 43,
    Bite = 44,
    PistolShot = 46,
    RifleShot = 47,
    Scalding = 48,
    HotMetal = 49,
    Lightning = 50,
};

// One hit: `Damage().ApplyDamage(target, {.inflictor = shot, .attacker = shooter, .damage = 20})`.
struct Hit {
    Entity* inflictor = nullptr; // what did it: a shot, an exploding thing, a mover, the shooter himself
    Entity* attacker = nullptr;  // who is blamed; none: the world
    Vector3 direction{};         // of the push; a zero vector doesn't push
    Vector3 point{};             // where the effect shows
    Vector3 normal{};
    float damage = 0;
    int32_t knockback = 0;
    int32_t flags = 0; // DamageFlag
    DamageCause cause = DamageCause::Generic;
    int32_t part = 0; // BodySlot and mesh, for hits on a part of a character's body
    int32_t mesh = 0;
};
