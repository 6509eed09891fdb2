#pragma once

#include "combat/damage/DamageTypes.h"
#include "foundation/Vector.h"

#include <cstdint>

class Entity;
struct ItemDef;
struct PlayerClient;

// What the weapon in the player's hand is doing; PlayerClient::weaponState.
enum class WeaponState : int32_t {
    None = 0,
    Ready = 1,
    Activating = 2,
    Deactivating = 3,
    Firing = 4,
    Reloading = 5,
    WeaponDriven = 6, // an animation that weapon 45 starts and ends by itself
    AlternateReload = 7,
};

// The player's weapons, and the shots and throws that characters share with them.
class WeaponSystem {
public:
    // Moves the weapon in hand on by one frame, ten times a second at most.
    void ThinkWeapon(Entity& player);
    // The requested weapon comes into the hand, or none.
    void ChangeWeapon(Entity& player);
    // Requests the best weapon that still has ammunition.
    void SwitchToBestWeapon(Entity& player);
    // Requests the weapon unless it is in hand or empty.
    void UseWeapon(Entity& player, const ItemDef& weapon);

    void WeaponFrames41(Entity& player);
    void WeaponFrames42(Entity& player);
    void WeaponFrames43(Entity& player);
    void WeaponFrames44(Entity& player);
    void WeaponFrames45(Entity& player);
    void WeaponFrames46(Entity& player);
    void WeaponFrames47(Entity& player);
    void WeaponFrames48(Entity& player);
    void WeaponFrames49(Entity& player);
    void WeaponFrames50(Entity& player);

    // The point at `offset` (forward, to the right, up) from `point`, on the side of the weapon hand.
    Vector3 ShotOrigin(const PlayerClient& client, Vector3 point, Vector3 offset, Vector3 forward, Vector3 right) const;
    // Lets characters hear the shooter for the next two seconds. Kind 0: movement, 1: a shot, 2: an impact.
    void RecordShotNoise(Entity& shooter, int32_t kind);

    // The direction of all shots is a unit vector.
    void FireBullet(Entity& shooter, Vector3 start, Vector3 direction, int32_t damage, int32_t knockback,
                    int32_t horizontalSpread, int32_t verticalSpread, DamageCause cause, int32_t style);
    void FirePellets(Entity& shooter, Vector3 start, Vector3 direction, int32_t damage, int32_t knockback,
                     int32_t horizontalSpread, int32_t verticalSpread, int32_t count, DamageCause cause, int32_t style);
    // Strikes within arm's reach; true when a part of a character's body was struck.
    bool FireTraceA(Entity& shooter, Vector3 start, Vector3 direction, int32_t damage, int32_t knockback,
                    DamageCause cause);
    bool FireTraceB(Entity& shooter, Vector3 start, Vector3 direction, int32_t damage, int32_t knockback,
                    DamageCause cause);
    bool FireTraceD(Entity& shooter, Vector3 start, Vector3 direction, int32_t damage);
    void FireAfflictionStream(Entity& shooter, Vector3 start, Vector3 direction, int32_t damage, int32_t knockback,
                              DamageCause cause);

    void LaunchBouncingProjectile270(Entity& shooter, Vector3 start, Vector3 direction, int32_t damage, int32_t speed,
                                     float fuse, float radius);
    void LaunchBouncingProjectile272(Entity& shooter, Vector3 start, Vector3 direction, int32_t damage, int32_t speed,
                                     float fuse, float radius);
    void LaunchShootableProjectile(Entity& shooter, Vector3 start, Vector3 direction, int32_t damage, int32_t speed,
                                   float radius, int32_t radiusDamage);
};
