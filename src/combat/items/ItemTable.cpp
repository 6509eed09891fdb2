/*
 * Holds the table of everything that can be carried and finds its rows by number, by name or by
 * kind of pickup. The rows are compile-time constants, and a row's number is its position plus
 * one, so a lookup by number is plain indexing. The assertions below the rows check how they refer
 * to each other and to the player's magazines, and a row that breaks one of these rules stops the
 * build. Lookups by name and by kind both go through the kind table and meet in ItemOf, which
 * compares names. Nothing here changes at run time, so a pointer to a row stays valid and can be
 * kept.
 */
#include "combat/items/ItemTable.h"

#include "assets/sounds/ItemSounds.h"
#include "assets/sounds/SoundEventCatalogue.h"
#include "combat/weapons/WeaponDef.h"
#include "entities/ItemIndex.h"
#include "entities/KindTable.h"
#include "entities/PlayerRecord.h"
#include "input/PlayerAction.h"

#include <algorithm>

// Each has a file in combat/arsenal.
extern const WeaponDef PipeInHand, KnifeInHand, PistolInHand, QuietPistolInHand, ShotgunInHand, MachinePistolInHand,
    RifleInHand, GrenadeLauncherInHand, RocketLauncherInHand, FlamethrowerInHand;

namespace {

using enum ItemBehaviour;
using namespace ItemIndex;

// A new item says its number itself: `.index = 55`. Those that other code asks for stand in ItemIndex.h.
constexpr ItemDef Rows[] = {
    {.index = Cartridges,
     .name = "cartridges",
     .behaviour = Ammunition,
     .sound = ItemSound::Weapon,
     .limit = 90,
     .roundsInPickup = 30,
     .hardestDivisor = 2,
     .limitWithBelt = 120},
    {.index = Bullets,
     .name = "bullets",
     .behaviour = Ammunition,
     .limit = 200,
     .roundsInPickup = 20,
     .hardestDivisor = 4,
     .limitWithBelt = 300},
    {.index = Magazines, .name = "magazines", .behaviour = Ammunition, .ammunition = Bullets},
    {.index = Fuel,
     .name = "fuel",
     .behaviour = Ammunition,
     .limit = 200,
     .roundsInPickup = 50,
     .hardestDivisor = 2,
     .limitWithBelt = 300},
    {.index = Grenades,
     .name = "grenades",
     .behaviour = Ammunition,
     .limit = 12,
     .roundsInPickup = 3,
     .hardestDivisor = 2,
     .limitWithBelt = 15},
    {.index = Rockets,
     .name = "rockets",
     .behaviour = Ammunition,
     .limit = 25,
     .roundsInPickup = 5,
     .hardestDivisor = 2,
     .limitWithBelt = 100},
    {.index = Shells,
     .name = "shells",
     .behaviour = Ammunition,
     .limit = 100,
     .roundsInPickup = 10,
     .hardestDivisor = 3,
     .limitWithBelt = 200},
    {.index = LeatherCap, .name = "leather_cap", .behaviour = LightArmour},
    {.index = SteelHelmet, .name = "steel_helmet", .behaviour = HeavyArmour},
    {.index = PaddedVest, .name = "padded_vest", .behaviour = LightArmour},
    {.index = SteelVest, .name = "steel_vest", .behaviour = HeavyArmour},
    {.index = PaddedGreaves, .name = "padded_greaves", .behaviour = LightArmour},
    {.index = SteelGreaves, .name = "steel_greaves", .behaviour = HeavyArmour},
    {.index = FieldSurgery, .name = "field_surgery", .behaviour = Health, .heals = ItemDef::Everything},
    {.index = Signet, .name = "signet", .isOnHud = true},
    {.index = GoldBar, .name = "gold_bar", .behaviour = Money, .worth = 100},
    {.index = CashRoll, .name = "cash_roll", .behaviour = Money, .worth = 50},
    {.index = LooseChange, .name = "loose_change", .behaviour = Money, .worth = 5},
    {.index = Ledger, .name = "ledger", .behaviour = StoryItem, .sound = ItemSound::Great, .isOnHud = true},
    {.index = Lamp, .name = "lamp", .isForGood = true},
    {.index = FirstAid, .name = "first_aid", .behaviour = Health, .heals = 25},
    {.index = Bandage, .name = "bandage", .behaviour = Health, .heals = 15},
    {.index = Telegram,
     .name = "telegram",
     .behaviour = StoryItem,
     .sound = SoundEventCatalogue::Silence,
     .isOnHud = true},
    {.index = Fuse, .name = "fuse", .isOnHud = true},
    {.index = AmmunitionBelt, .name = "ammunition_belt", .behaviour = AmmunitionPack},
    {.index = Passport, .name = "passport", .behaviour = StoryItem, .isOnHud = true},
    {.index = ValveHandle, .name = "valve_handle", .isOnHud = true},
    {.index = Crank, .name = "crank", .isOnHud = true},
    {.index = Blueprint, .name = "blueprint", .isOnHud = true},
    {.index = Coil, .name = "coil", .sound = ItemSound::Great, .limit = ItemDef::Everything, .isOnHud = true},
    {.index = RedKey, .name = "red_key", .sound = ItemSound::Key},
    {.index = BlueKey, .name = "blue_key", .sound = ItemSound::Key},
    {.index = CellarKey, .name = "cellar_key", .sound = ItemSound::Key},
    {.index = VaultKey, .name = "vault_key", .sound = ItemSound::Key},
    {.index = TowerKey, .name = "tower_key", .sound = ItemSound::Key},
    {.index = GateKey, .name = "gate_key", .sound = ItemSound::Key},
    {.index = ArchiveKey, .name = "archive_key", .sound = ItemSound::Key},
    {.index = BrassKey, .name = "brass_key", .sound = ItemSound::Key, .isOnHud = true},
    {.index = ChapelKey, .name = "chapel_key", .sound = ItemSound::Key},
    {.index = HarbourKey, .name = "harbour_key", .sound = ItemSound::Key},
    {.index = Pipe, .name = "pipe", .behaviour = Weapon, .inHand = &PipeInHand, .key = PlayerAction::Weapon1},
    {.index = Knife,
     .name = "knife",
     .behaviour = Weapon,
     .inHand = &KnifeInHand,
     .key = PlayerAction::Weapon1,
     .rank = 1},
    {.index = Pistol,
     .name = "pistol",
     .behaviour = Weapon,
     .inHand = &PistolInHand,
     .ammunition = Bullets,
     .magazineSize = 10,
     .magazineSlot = 1,
     .lowMagazine = 4,
     .lowReserve = 10,
     .key = PlayerAction::Weapon2,
     .rank = 2},
    {.index = QuietPistol,
     .name = "quiet_pistol",
     .behaviour = Weapon,
     .inHand = &QuietPistolInHand,
     .ammunition = Bullets,
     .magazineSize = 10,
     .magazineSlot = 1,
     .lowMagazine = 4,
     .lowReserve = 10,
     .key = PlayerAction::Weapon2,
     .uses = 20},
    {.index = Shotgun,
     .name = "shotgun",
     .behaviour = Weapon,
     .inHand = &ShotgunInHand,
     .ammunition = Shells,
     .magazineSize = 8,
     .magazineSlot = 2,
     .lowMagazine = 4,
     .lowReserve = 16,
     .key = PlayerAction::Weapon3,
     .rank = 3},
    {.index = MachinePistol,
     .name = "machine_pistol",
     .behaviour = Weapon,
     .inHand = &MachinePistolInHand,
     .ammunition = Bullets,
     .magazineSize = 50,
     .magazineSlot = 3,
     .lowMagazine = 10,
     .lowReserve = 50,
     .key = PlayerAction::Weapon4,
     .rank = 4},
    {.index = Rifle,
     .name = "rifle",
     .behaviour = Weapon,
     .inHand = &RifleInHand,
     .ammunition = Cartridges,
     .magazineSize = 30,
     .magazineSlot = 4,
     .lowMagazine = 10,
     .lowReserve = 30,
     .key = PlayerAction::Weapon5,
     .rank = 7},
    {.index = GrenadeLauncher,
     .name = "grenade_launcher",
     .behaviour = Weapon,
     .inHand = &GrenadeLauncherInHand,
     .ammunition = Grenades,
     .magazineSize = 3,
     .magazineSlot = 5,
     .lowMagazine = 2,
     .lowReserve = 6,
     .key = PlayerAction::Weapon6,
     .rank = 8},
    {.index = RocketLauncher,
     .name = "rocket_launcher",
     .behaviour = Weapon,
     .inHand = &RocketLauncherInHand,
     .ammunition = Rockets,
     .magazineSize = 5,
     .magazineSlot = 6,
     .lowMagazine = 2,
     .lowReserve = 10,
     .key = PlayerAction::Weapon7,
     .rank = 5},
    {.index = Flamethrower,
     .name = "flamethrower",
     .behaviour = Weapon,
     .inHand = &FlamethrowerInHand,
     .ammunition = Fuel,
     .roundsOfShot = 2,
     .magazineSlot = 7,
     .lowMagazine = 20,
     .lowReserve = 20,
     .key = PlayerAction::Weapon8,
     .rank = 6},
    {.index = RifleDrum, .name = "rifle_drum", .behaviour = Upgrade, .uses = 30, .weapon = Rifle},
    {.index = LongBarrel, .name = "long_barrel", .behaviour = Upgrade, .weapon = Pistol},
    {.index = QuickLoader, .name = "quick_loader", .behaviour = Upgrade, .weapon = Pistol},
    {.index = HairTrigger, .name = "hair_trigger", .behaviour = Upgrade, .weapon = Pistol},
};

// Find takes row n from Rows[n - 1], so the numbers have to start at 1, rise, and end at the count
// of rows. If a row is left out, as in 1, 2, 4, there are three rows but the last number is 4, and
// the build stops. A new row therefore belongs at the end, with the next number.
static_assert(std::ranges::is_sorted(Rows, {}, &ItemDef::index) && Rows[0].index == 1 &&
              std::size(Rows) == static_cast<size_t>(std::end(Rows)[-1].index));

// Under the sanitizers no comparison with nullptr is constant, but to follow it never compiles.
constexpr bool HasFrames(const ItemDef& item) {
    // Has to come first: items that aren't weapons leave inHand null, and the line below would
    // fail for them.
    if (!item.IsWeapon()) return true;
    // Binding the reference is the whole check. This function never returns false; for a weapon
    // without inHand the condition of the assertion stops being a constant, and that is the error
    // the compiler reports.
    [[maybe_unused]] const WeaponDef& frames = *item.inHand;
    return true;
}
static_assert(std::ranges::all_of(Rows, HasFrames), "a weapon needs its frames: inHand");

// Slot 0 means that the item has no place, so a magazine needs a slot from 1 up to the size of
// PlayerBelongings::magazine minus 1. The rocket launcher's slot 6, for example, needs an array of
// at least 7. An item with magazineSize 0 passes without a look at its slot. Whoever adds a weapon
// with a new slot may have to enlarge that array too.
constexpr bool HasMagazine(const ItemDef& item) {
    constexpr int32_t slots = std::tuple_size_v<decltype(PlayerBelongings::magazine)>;
    return item.magazineSize == 0 || (item.magazineSlot > 0 && item.magazineSlot < slots);
}
static_assert(std::ranges::all_of(Rows, HasMagazine), "a magazine needs its place: magazineSlot");

// Two forms of one weapon may share a magazine, if both take what is in it.
constexpr bool SharesOnlyItsOwnRounds(const ItemDef& item) {
    // Compares the item with every row, itself included, which does no harm because its ammunition
    // equals its own. The pistol and the quiet pistol share slot 1 and both fire bullets, so they
    // pass. A shotgun in slot 1 would fail, since shells and bullets would be counted in the same
    // place. Slot 0 is exempt, as many items without a magazine have it.
    return std::ranges::all_of(Rows, [&](const ItemDef& other) {
        return other.magazineSlot != item.magazineSlot || item.magazineSlot == 0 || other.ammunition == item.ammunition;
    });
}
static_assert(std::ranges::all_of(Rows, SharesOnlyItsOwnRounds),
              "weapons with different ammunition need a magazineSlot each");

// The test for weapon > 0 comes before the lookup, because an upgrade that leaves it at 0 would
// otherwise read Rows[-1]. With .weapon = Rifle the row at Rifle - 1 is looked up and has to be a
// weapon, so an upgrade that names a key or a kind of ammunition is refused as well. Using the
// number as a position relies on the order asserted above.
constexpr bool NamesItsWeapon(const ItemDef& item) {
    return item.behaviour != Upgrade || (item.weapon > 0 && Rows[item.weapon - 1].IsWeapon());
}
static_assert(std::ranges::all_of(Rows, NamesItsWeapon), "an upgrade needs the weapon that it belongs to: weapon");

} // namespace

// A view of Rows, not a copy. With constinit it is filled before any code runs, so initialisers of
// globals in other source files can already use it, in whatever order they run.
constinit const std::span<const ItemDef> ItemTable::items{Rows};

// Numbers outside the table give nullptr, and so does 0, which item fields use for none: Find(0)
// is nullptr and Find(1) is Rows[0]. Callers have to check the result unless they know that the
// number is valid.
const ItemDef* ItemTable::Find(int32_t index) {
    return index >= 1 && index <= std::ssize(Rows) ? &Rows[index - 1] : nullptr;
}

// A pickup's kind bears the item's name.
static const ItemDef* ItemOf(const KindRow* kind) {
    // Without a kind the search counts as having reached the end, so a missing kind and a kind
    // that is no item both give nullptr below. Otherwise the rows are searched from the start and
    // the first with the same name wins, so names have to be unique. The spelling has to match
    // exactly, capitals included.
    const ItemDef* found = kind ? std::ranges::find(Rows, kind->name, &ItemDef::name) : std::end(Rows);
    return found == std::end(Rows) ? nullptr : found;
}

// The name is looked up among the kinds first, not in Rows. A new row therefore stays out of reach
// here until a kind bears its name, even though Find by number already returns it.
const ItemDef* ItemTable::Find(std::string_view name) {
    return ItemOf(FindKindByName(name));
}

// Gives nullptr for a kind that bears no item's name. ItemPickup::Init uses the result at once, so
// a kind that is created as a pickup needs a row here.
const ItemDef* ItemTable::FindByKind(int32_t kind) {
    return ItemOf(FindKind(kind));
}

// Collects the keys that draw a weapon, each once, although weapons may share one: the pipe and
// the knife are both on Weapon1, the two pistols on Weapon2, so ten weapons give eight keys. Items
// without a key are skipped. The set is built anew at each call and runs in the order of the
// PlayerAction values, not of the table.
std::set<PlayerAction> ItemTable::WeaponKeys() {
    std::set<PlayerAction> keys;
    for (const ItemDef& item : items)
        if (item.key) keys.insert(*item.key);
    return keys;
}
