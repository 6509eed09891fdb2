#pragma once

#include <cstdint>
#include <string_view>

class Entity;
struct PlayerClient;

namespace ItemFlag {
inline constexpr int32_t Weapon = 0x1;
inline constexpr int32_t Ammunition = 0x2;
inline constexpr int32_t Armour = 0x4;
inline constexpr int32_t Key = 0x10;  // left behind when a new unit begins
inline constexpr int32_t Kept = 0x40; // not left behind
} // namespace ItemFlag

namespace ItemAction {
inline constexpr int32_t Use = 0x1;
inline constexpr int32_t WeaponThink = 0x2;
inline constexpr int32_t Drop = 0x4;
} // namespace ItemAction

// What happens when an item is taken, and what its amount means there.
enum class ItemBehaviour : uint8_t {
    Ammunition, // divisor of the rounds on the hardest skill
    LightArmour,
    HeavyArmour,
    Health, // 0: all of it
    Money,
    Held,      // how many the player can hold
    StoryItem, // the same, and the story hears of it
    AmmunitionPack,
    Upgrade, // its charge
    Weapon,  // its count, which for the quiet pistol runs down
};

// One of the 54 things the player can carry: a row of the item table. What an item changes lives in whoever takes it.
struct ItemDef {
    int32_t index = 0; // 1 to 54
    ItemBehaviour behaviour = ItemBehaviour::Held;
    int32_t amount = 0;
    int32_t itemFlags = 0;
    int32_t actionFlags = 0;
    int32_t ammoKind = 0; // 1 to 6: which of the player's limits caps it
    int32_t quantity = 0; // ammunition: rounds in a pickup; weapons: rounds a shot takes
    int32_t iconId = 0;
    int32_t ammoIconId = 0;
    int32_t weaponSlot = 0; // place of its rounds in PlayerPersistent::magazine
    int32_t magazineSize = 0;
    std::string_view displayNameKey;
    std::string_view className;  // of its pickup in map texts
    std::string_view pickupName; // in command lines
    std::string_view ammoName;   // pickup name of a weapon's ammunition
    std::string_view viewModel;  // of a weapon in the player's hand

    // In lists of what is carried. The pipe has no icon of its own, or a notice would tell that it was taken.
    int32_t ListIcon() const { return iconId != 0 ? iconId : 137; }
    bool IsUsable() const { return (actionFlags & ItemAction::Use) != 0; }
    bool HasFrames() const { return (actionFlags & ItemAction::WeaponThink) != 0; }
    bool IsDroppable() const { return (actionFlags & ItemAction::Drop) != 0; }

    // False when the receiver has no use for it; it stays where it is then. A count below 1 asks for the item's own
    // amount. A weapon that somebody dropped comes without ammunition.
    bool Pickup(Entity& receiver, bool dropped, int32_t count) const;

    // Lets the player see that he has it now.
    void Announce(Entity& player) const;

    // Only weapons can be used and dropped.
    void Use(Entity& player) const;
    void WeaponThink(Entity& player) const;
    void Drop(Entity& player) const;

private:
    bool TakeAmmunition(PlayerClient& client, int32_t count) const;
    bool TakeLightArmour(PlayerClient& client) const;
    bool TakeHeavyArmour(PlayerClient& client) const;
    bool TakeHealth(Entity& receiver) const;
    bool TakeMoney(PlayerClient& client, int32_t count) const;
    bool TakeUpgrade(Entity& receiver) const;
    bool TakeWeapon(Entity& receiver, bool dropped, int32_t count) const;
    const ItemDef* ChooseOfPair(const PlayerClient& client) const;
};
