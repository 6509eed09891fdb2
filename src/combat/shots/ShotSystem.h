#pragma once

#include "combat/damage/DamageTypes.h"
#include "foundation/Service.h"
#include "foundation/Vector.h"

#include <cstdint>

class Entity;
struct Shot;
struct TraceResult;

enum class TracerLook;

// How a bullet shows its way, and where that begins beside the line of the shot.
struct ShotStyle {
    float ahead = 0, aside = 0, below = 0;
    Vector3 colour = {};
    float lifetime = 0; // 0: nothing is seen of it
    float width = 0;
    TracerLook look{};

    static const ShotStyle Pistol, QuietPistol, Shotgun, MachinePistol, Rifle, RifleWithDrum;
    static const ShotStyle CharacterLeft, CharacterRight, CharacterPellets, CharacterRapid, CharacterAimed;
};

// How far shots stray from the line at full range.
struct Spread {
    int32_t horizontal = 0, vertical = 0;
};

struct Bullet {
    int32_t damage = 0;
    int32_t knockback = 0;
    Spread spread = {};
    DamageCause cause = DamageCause::Generic;
    ShotStyle style = {};
    bool isQuiet = false; // nobody hears it, nor where it strikes
};

// What is thrown and bounces until its time is up.
struct Bomb {
    int32_t damage = 0, speed = 0;
    float fuse = 0;
    float radius = 0;
};

// What flies straight and bursts where it strikes; `damage` is for whom it strikes.
struct Rocket {
    int32_t damage = 0, speed = 0;
    float radius = 0;
    int32_t blastDamage = 0;
};

// What the player and characters shoot, throw and strike with.
class ShotSystem {
public:
    // The direction of all shots is a unit vector.
    void FireBullet(Entity& shooter, Vector3 start, Vector3 direction, const Bullet& bullet);
    void FirePellets(Entity& shooter, Vector3 start, Vector3 direction, const Bullet& pellet, int32_t count);
    // Strikes within arm's reach; true when a part of a character's body was struck.
    bool StrikeAhead(Entity& shooter, Vector3 start, Vector3 direction, int32_t damage, int32_t knockback,
                     DamageCause cause);
    bool Bite(Entity& shooter, Vector3 start, Vector3 direction, int32_t damage);
    // Fire that starts at the shooter's own muzzle.
    void SprayFire(Entity& shooter, Vector3 direction, int32_t damage);

    void LaunchGrenade(Entity& shooter, Vector3 start, Vector3 direction, const Bomb& bomb);
    void LaunchCharge(Entity& shooter, Vector3 start, Vector3 direction, const Bomb& bomb);
    void LaunchRocket(Entity& shooter, Vector3 start, Vector3 direction, const Rocket& rocket);
    // Others hear the shot, and a character that sees the player's missile coming may step aside.
    void AnnounceMissile(Entity& shooter, Vector3 start, Vector3 direction, int32_t speed);

private:
    void EnterLiquid(Shot& shot, Spread spread);
    void StrikeTarget(Shot& shot);

    float closeImpactUntil = 0; // until when impacts close to the shooter show no effect
    float splashMarkTime = 0;   // of the last marks on a liquid
};

// Whoever sees the player shoot, or a missile within its reach, may take cover.
void WarnOfShot(Entity& source, float reach = 0);

inline ShotSystem& Shots() {
    return The<ShotSystem>();
}
