#pragma once

#include "characters/armed/CharacterKind.h"

#include <array>
#include <cstddef>

namespace GunnerOption {
inline constexpr int32_t Strolls = 0x1;
inline constexpr int32_t Flamethrower = 0x4;
inline constexpr int32_t RocketLauncher = 0x8;
inline constexpr int32_t Rifle = 0x10;
inline constexpr int32_t MachinePistol = 0x40;
inline constexpr int32_t GrenadeLauncher = 0x80;
inline constexpr int32_t Shotgun = 0x2000;
} // namespace GunnerOption

// The weapon of a gunner is the first of these among its spawn options.
struct GunnerWeapon {
    int32_t spawnOption;
    int32_t item;
    int32_t magazine; // 0: never has to load
    int32_t reloadSound;
};

namespace GunnerArm {
enum Index : size_t { RapidGun, Shotgun, HeavyGun, RocketLauncher, Flamethrower, GrenadeLauncher, Count };
} // namespace GunnerArm

// How a gunner fires one of them.
struct GunnerMoves {
    int32_t standing;
    int32_t stepRight, stepLeft; // stepping aside
    int32_t walking;
    int32_t advancing;
};

// In the order of GunnerArm. The heavy gun isn't fired stepping aside.
template <class Move>
inline constexpr std::array<GunnerMoves, GunnerArm::Count> AttacksOfGunner{{
    {Move::FireRapidGun, Move::RightRapidGun, Move::LeftRapidGun, Move::WalkRapidGun, Move::RunRapidGun},
    {Move::FireShotgun, Move::RightShotgun, Move::LeftShotgun, Move::WalkShotgun, Move::RunShotgun},
    {Move::FireHeavyGun, Move::WalkHeavyGun, Move::WalkHeavyGun, Move::WalkHeavyGun, Move::RunHeavyGun},
    {Move::FireRocket, Move::RightRocket, Move::LeftRocket, Move::WalkRocket, Move::RunRocket},
    {Move::FireFlame, Move::RightFlame, Move::LeftFlame, Move::WalkFlame, Move::RunFlame},
    {Move::FireGrenade, Move::RightGrenade, Move::LeftGrenade, Move::WalkGrenade, Move::RunGrenade},
}};

struct GunnerKind {
    CharacterKind character;
    std::array<GunnerMoves, GunnerArm::Count> attacks;
    int32_t reload;
    int32_t crouchedAttack;
    int32_t backingAttack; // with the rapid gun
    int32_t leaving;       // the first of three moves after a volley: standing, walking and running
    int32_t resting;       // the same three when it stays
    int32_t stretching;    // now and then instead of standing, with one of the weapons
    GunnerArm::Index stretchesWith;
    bool firesInFours;     // crouched with the heavy gun, and pauses after them
    int32_t strollingWalk; // instead of its usual walk, for one that strolls
    int32_t shotgunStand;  // 0: as with all other weapons
    std::span<const int32_t> shotgunGestures;
};

extern const GunnerKind GuardKind, SoldierKind, TrooperKind;
