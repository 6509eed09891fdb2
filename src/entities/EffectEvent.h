#pragma once

#include "foundation/Vector.h"

#include <cstdint>
#include <string_view>
#include <variant>

class Entity;

enum class HeldFire { Pistol, LongBarrel, Shotgun };
enum class TracerLook { Streak, ShortLine, FastStreak, Line };
enum class MarkOf { Blood, Bullet, Water, BloodPool };
enum class Blast { Big, Rocket, Small, Flash, Grenade };

// What the picture shows of what happens, a type for each: `ShowEffect(Effect::MuzzleFire{place})`.
namespace Effect {

// --- Shots. Directions are unit vectors.
struct MuzzleFire {
    Vector3 position; // of a character's weapon
    Vector3 velocity{};
};
struct HeldWeaponFire {
    HeldFire from;
    int32_t frame = 0; // of the weapon in the player's hand
};
struct WeaponFlash {
    Vector3 position;
    float reach = 0;
    float kick = 0; // in the player's hand
};
struct Tracer {
    Vector3 start, end;
    Vector3 colour;
    float lifetime = 0;
    float width = 0;
    TracerLook look = TracerLook::Streak;
};
// Along a shot under water.
struct Bubbles {
    Vector3 start, end;
};

// --- Where they strike
struct Impact {
    Vector3 position, normal;
    Vector3 way = {}; // of what struck there
    bool isBullet = false;
    std::string_view surface = {}; // the name of its picture
};
struct Ricochet {
    Vector3 position, direction;
};
// It whistles past whoever has shot.
struct RicochetBack {
    Vector3 shooter;
};
struct Sparks {
    Vector3 position, direction;
    bool isWood = false; // splinters
};
struct Blood {
    Vector3 position, direction;
    float drops = 0;
};
// Somebody gives way to a hit, also when he bears it.
struct Jolt {
    const Entity& who;
    Vector3 place, way;
    float damage = 0;
};
struct Mark {
    MarkOf kind;
    Vector3 position, normal;
    float width = 0;
    float grownWidth = 0; // of a pool
};

// --- Explosions, fire and smoke
struct Explosion {
    Blast kind;
    Vector3 position, direction;
    float strength = 0;
};
// Drops of blood all over the place, as nobody bleeds by himself.
struct BloodSpray {
    Vector3 position, direction = {};
    float drops = 0;
};
struct SparkSpray {
    Vector3 position, direction = {};
    int32_t count = 0;
};
struct FireSpray {
    Vector3 position;
};
// One flame of something that burns.
struct Flame {
    Vector3 position;
    float size = 0;
    float pageTime = 0; // seconds for each of its pictures
};
struct Wisp {
    Vector3 position;
    float size = 0;
    float strength = 0; // up to 10
    bool isEmber = false;
};
struct RisingSmoke {
    Vector3 position;
    float size = 0;
    float strength = 0; // up to 10; 0: as usual
};
struct DriftingSmoke {
    Vector3 position;
    Vector3 drift = {}; // none: it rises
    float rise = 0;
    float size = 0;
    float strength = 0; // as above
    float lifetime = 0;
};

// --- Places of the level
struct Rain {
    Vector3 position, extent; // it falls from there to the floor
    int32_t drops = 0;
};
struct LampGlow {
    const Entity& lamp;
    int32_t shape = 0;
    float size = 0; // 0: as usual
};

// --- The view
struct ViewCut {}; // it jumps: nothing lingers from before
struct Zoom {
    float fieldOfView = 0;
};

} // namespace Effect

struct EffectEvent
    : std::variant<Effect::MuzzleFire, Effect::HeldWeaponFire, Effect::WeaponFlash, Effect::Tracer, Effect::Bubbles,
                   Effect::Impact, Effect::Ricochet, Effect::RicochetBack, Effect::Sparks, Effect::Blood, Effect::Jolt,
                   Effect::Mark, Effect::Explosion, Effect::BloodSpray, Effect::SparkSpray, Effect::FireSpray,
                   Effect::Flame, Effect::Wisp, Effect::RisingSmoke, Effect::DriftingSmoke, Effect::Rain,
                   Effect::LampGlow, Effect::ViewCut, Effect::Zoom> {
    using variant::variant;
};
