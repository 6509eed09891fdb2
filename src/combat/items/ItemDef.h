#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

enum class PlayerAction : int32_t;
struct PlayerBelongings;
class PlayerCharacter;
struct PlayerRecord;
struct WeaponDef;

// What happens when an item is taken.
enum class ItemBehaviour : uint8_t {
    Held,
    StoryItem, // held, and the story hears of it
    Ammunition,
    AmmunitionPack, // some of everything, and room for more
    LightArmour,
    HeavyArmour,
    Health,
    Money,
    Weapon,
    Upgrade, // of a weapon
};

// One of the things the player can carry: a row of the item table. What an item changes lives in whoever takes it.
struct ItemDef {
    static constexpr int32_t Everything = INT32_MAX;

    int32_t index = 0; // ItemIndex
    // In levels, command lines, and folders of models and pictures. Players read the text `ITEM_` and this in capitals.
    std::string_view name;
    ItemBehaviour behaviour = ItemBehaviour::Held;
    int32_t sound = 0; // ItemSound when it is taken; 0: as its behaviour has it

    // --- What is carried
    int32_t limit = 1;      // how many at most; of ammunition, without the belt
    bool isOnHud = false;   // as a picture, as long as he has it
    bool isForGood = false; // what else is only held stays behind in its chapter

    // --- What is used up at once
    int32_t heals = 0;
    int32_t worth = 0; // money

    // --- Ammunition
    int32_t roundsInPickup = 0;
    int32_t hardestDivisor = 1; // of the rounds on the hardest skill
    int32_t limitWithBelt = 0;  // 0: no more than without it

    // --- Weapons
    const WeaponDef* inHand = nullptr;
    int32_t ammunition = 0; // the item that it fires; of magazines, what is in them
    int32_t roundsOfShot = 1;
    int32_t magazineSize = 0; // 0: no magazine
    int32_t magazineSlot = 0; // its place in PlayerBelongings::magazine
    int32_t lowMagazine = 0;  // the HUD warns from here on, and urgently from half of it on
    int32_t lowReserve = 0;
    std::optional<PlayerAction> key = {}; // that draws it
    int32_t rank = 0;                     // of weapons with rounds, the highest comes up by itself

    // --- Weapons and upgrades
    int32_t uses = 1;   // above 1 it wears out: the inventory counts them
    int32_t weapon = 0; // that an upgrade belongs to

    constexpr bool IsWeapon() const { return behaviour == ItemBehaviour::Weapon; }
    bool IsAmmunition() const { return behaviour == ItemBehaviour::Ammunition; }
    bool IsArmour() const { return behaviour == ItemBehaviour::LightArmour || behaviour == ItemBehaviour::HeavyArmour; }
    bool IsHeld() const { return behaviour == ItemBehaviour::Held || behaviour == ItemBehaviour::StoryItem; }
    bool StaysInChapter() const { return IsHeld() && !isForGood; }
    bool WearsOut() const { return uses > 1; }
    // None: it needs none.
    const ItemDef* Ammunition() const;
    // Of ammunition: the most that he can carry.
    int32_t LimitFor(const PlayerBelongings& carried) const;
    // Of ammunition: how many of so many rounds he gets on this skill.
    int32_t RoundsGiven(int32_t count) const;

    int32_t TakenSound() const;
    std::string PickupModel() const;
    // Of a weapon: `view` is what the player holds, `part1` and so on move on it, `carried` is what others drop.
    std::string WeaponModel(std::string_view part) const;

    // False when the receiver has no use for it. A count below 1 asks for the item's own amount.
    bool GiveTo(PlayerCharacter& receiver, int32_t count = 0) const;
    // Only of weapons: without any ammunition.
    bool GiveUnloadedTo(PlayerCharacter& receiver) const;

    // Lets the player see that he has it now.
    void Announce(PlayerCharacter& player) const;

    // Only of weapons.
    void Drop(PlayerCharacter& player) const;

private:
    bool TakeAmmunition(PlayerRecord& record, int32_t count) const;
    bool TakeLightArmour(PlayerRecord& record) const;
    bool TakeHeavyArmour(PlayerRecord& record) const;
    bool TakeHealth(PlayerCharacter& receiver) const;
    bool TakeMoney(PlayerRecord& record, int32_t count) const;
    bool TakeUpgrade(PlayerCharacter& receiver) const;
    bool TakeWeapon(PlayerCharacter& receiver, int32_t count) const;
};
