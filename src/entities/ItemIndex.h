#pragma once

#include <cstdint>

// The items that the game's rules speak of: ItemDef::index.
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
    GoldBar = 16, // the first of three sorts of money
    CashRoll,
    LooseChange, // of any amount
    Lamp = 20,
    Pipe = 41, // the first weapon
    Knife,
    Pistol,
    SparePistol,
    Shotgun,
    MachinePistol,
    Rifle,
    GrenadeLauncher,
    RocketLauncher,
    Flamethrower,
    RifleDrum,   // the rifle fires one more shot at once
    Silencer,    // a pistol's shots hurt twice as much
    QuickLoader, // of pistols
    HairTrigger, // of pistols
};
} // namespace ItemIndex
