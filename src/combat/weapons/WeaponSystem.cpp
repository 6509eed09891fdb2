/*
 * Gives each method of WeaponSystem a body that does nothing but call Unbuilt with the method's
 * qualified name. No argument is read and no state of the player or the weapon is touched here.
 * Methods that return a value pass on the result of the typed form of Unbuilt. The linker accepts
 * only one definition of each method, so a body that is written in another source has to replace
 * the one here.
 */
#include "combat/weapons/WeaponSystem.h"

#include "foundation/Unbuilt.h"

// The parameters stay unnamed because the body doesn't use them, which also avoids warnings about
// unused ones.
void WeaponSystem::ThinkWeapon(Entity&) {
    Unbuilt("WeaponSystem::ThinkWeapon");
}

void WeaponSystem::ChangeWeapon(Entity&) {
    Unbuilt("WeaponSystem::ChangeWeapon");
}

void WeaponSystem::SwitchToBestWeapon(Entity&) {
    Unbuilt("WeaponSystem::SwitchToBestWeapon");
}

void WeaponSystem::UseWeapon(Entity&, const ItemDef&) {
    Unbuilt("WeaponSystem::UseWeapon");
}

// The name is a plain string that the compiler doesn't check, so renaming a method means changing
// the text too.
void WeaponSystem::WeaponFrames41(Entity&) {
    Unbuilt("WeaponSystem::WeaponFrames41");
}

void WeaponSystem::WeaponFrames42(Entity&) {
    Unbuilt("WeaponSystem::WeaponFrames42");
}

void WeaponSystem::WeaponFrames43(Entity&) {
    Unbuilt("WeaponSystem::WeaponFrames43");
}

void WeaponSystem::WeaponFrames44(Entity&) {
    Unbuilt("WeaponSystem::WeaponFrames44");
}

void WeaponSystem::WeaponFrames45(Entity&) {
    Unbuilt("WeaponSystem::WeaponFrames45");
}

void WeaponSystem::WeaponFrames46(Entity&) {
    Unbuilt("WeaponSystem::WeaponFrames46");
}

void WeaponSystem::WeaponFrames47(Entity&) {
    Unbuilt("WeaponSystem::WeaponFrames47");
}

void WeaponSystem::WeaponFrames48(Entity&) {
    Unbuilt("WeaponSystem::WeaponFrames48");
}

void WeaponSystem::WeaponFrames49(Entity&) {
    Unbuilt("WeaponSystem::WeaponFrames49");
}

void WeaponSystem::WeaponFrames50(Entity&) {
    Unbuilt("WeaponSystem::WeaponFrames50");
}

// The template argument has to fit the return type, here Vector3 and for the traces bool.
Vector3 WeaponSystem::ShotOrigin(const PlayerClient&, Vector3, Vector3, Vector3, Vector3) const {
    return Unbuilt<Vector3>("WeaponSystem::ShotOrigin");
}

void WeaponSystem::RecordShotNoise(Entity&, int32_t) {
    Unbuilt("WeaponSystem::RecordShotNoise");
}

// Types, their order and const must match the declaration in the class, or the definition doesn't
// compile.
void WeaponSystem::FireBullet(Entity&, Vector3, Vector3, int32_t, int32_t, int32_t, int32_t, DamageCause, int32_t) {
    Unbuilt("WeaponSystem::FireBullet");
}

void WeaponSystem::FirePellets(Entity&, Vector3, Vector3, int32_t, int32_t, int32_t, int32_t, int32_t, DamageCause,
                               int32_t) {
    Unbuilt("WeaponSystem::FirePellets");
}

bool WeaponSystem::FireTraceA(Entity&, Vector3, Vector3, int32_t, int32_t, DamageCause) {
    return Unbuilt<bool>("WeaponSystem::FireTraceA");
}

bool WeaponSystem::FireTraceB(Entity&, Vector3, Vector3, int32_t, int32_t, DamageCause) {
    return Unbuilt<bool>("WeaponSystem::FireTraceB");
}

bool WeaponSystem::FireTraceD(Entity&, Vector3, Vector3, int32_t) {
    return Unbuilt<bool>("WeaponSystem::FireTraceD");
}

void WeaponSystem::FireAfflictionStream(Entity&, Vector3, Vector3, int32_t, int32_t, DamageCause) {
    Unbuilt("WeaponSystem::FireAfflictionStream");
}

void WeaponSystem::LaunchBouncingProjectile270(Entity&, Vector3, Vector3, int32_t, int32_t, float, float) {
    Unbuilt("WeaponSystem::LaunchBouncingProjectile270");
}

void WeaponSystem::LaunchBouncingProjectile272(Entity&, Vector3, Vector3, int32_t, int32_t, float, float) {
    Unbuilt("WeaponSystem::LaunchBouncingProjectile272");
}

void WeaponSystem::LaunchShootableProjectile(Entity&, Vector3, Vector3, int32_t, int32_t, float, int32_t) {
    Unbuilt("WeaponSystem::LaunchShootableProjectile");
}
