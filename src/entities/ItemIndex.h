#pragma once

#include <cstdint>

// What the player can carry, for code that asks for it by name: ItemDef::index. ItemTable.cpp has all, and new items
// have their numbers there.
namespace ItemIndex {
enum : int32_t {
    Cartridges = 1,
    Bullets,
    Magazines, // of bullets
    Fuel,
    Grenades,
    Rockets,
    Shells,
    LeatherCap,
    SteelHelmet,
    PaddedVest,
    SteelVest,
    PaddedGreaves,
    SteelGreaves,
    FieldSurgery,
    Signet,
    GoldBar, // the first of three sorts of money
    CashRoll,
    LooseChange, // of any amount
    Ledger,
    Lamp,
    FirstAid,
    Bandage,
    Telegram,
    Fuse,
    AmmunitionBelt,
    Passport,
    ValveHandle,
    Crank,
    Blueprint,
    Coil,
    RedKey, // the first key
    BlueKey,
    CellarKey,
    VaultKey,
    TowerKey,
    GateKey,
    ArchiveKey,
    BrassKey,
    ChapelKey,
    HarbourKey,
    Pipe, // the first weapon
    Knife,
    Pistol,
    QuietPistol,
    Shotgun,
    MachinePistol,
    Rifle,
    GrenadeLauncher,
    RocketLauncher,
    Flamethrower,
    RifleDrum,   // the rifle fires one more shot at once
    LongBarrel,  // a pistol's shots hurt twice as much
    QuickLoader, // of pistols
    HairTrigger, // of pistols
};
} // namespace ItemIndex

// The key that opens a door with this Interaction::lockCode; 0: none does.
constexpr int32_t KeyOfLock(int32_t lockCode) {
    constexpr int32_t keys = ItemIndex::HarbourKey - ItemIndex::RedKey + 1;
    return lockCode >= 1 && lockCode <= keys ? ItemIndex::RedKey - 1 + lockCode : 0;
}
