/*
 * Turns the option words of a level into the numbers that entity blocks hold. The groups of kinds
 * are collected from the kind table during static initialisation, and the rows of the option table
 * take copies of them. AddOption looks for the first row that fits both the word and the kind,
 * then merges its bits into the decimal text under that row's key. The meaning of a word therefore
 * depends on the kind it is used with, and one kind can have its numbers spread over several keys.
 */
#include "kinds/OptionWords.h"

#include "characters/base/Actor.h"
#include "characters/gunners/GunnerKind.h"
#include "characters/markers/RoutePoint.h"
#include "characters/sidearm/SidearmFighter.h"
#include "combat/items/ItemPickup.h"
#include "entities/Kinds.h"
#include "entities/KindTable.h"
#include "entities/MapFlags.h"
#include "objects/brushes/BreakableWall.h"
#include "objects/brushes/RotatingBrush.h"
#include "objects/brushes/SwitchableWall.h"
#include "objects/movers/DoorKinds.h"
#include "objects/movers/Lift.h"
#include "objects/movers/WallSwitch.h"
#include "objects/props/Crates.h"
#include "objects/props/ExplosiveProps.h"
#include "objects/props/LightObjects.h"
#include "objects/props/Prop.h"
#include "objects/triggers/EffectPlaces.h"
#include "objects/triggers/FiringTriggers.h"
#include "objects/triggers/HurtVolumes.h"
#include "objects/triggers/MapMarkers.h"
#include "objects/triggers/MapProgress.h"
#include "objects/triggers/RepeatingTimer.h"
#include "objects/triggers/SoundEmitter.h"
#include "story/films/CameraPoint.h"
#include "story/films/Film.h"
#include "world/Hint.h"
#include "world/lights/Lighting.h"

#include <algorithm>
#include <fmt/format.h>
#include <string>

namespace {

using Group = std::vector<int32_t>;

// One meaning of one word. A word may have several rows as long as their kinds differ: "silent" is
// 4 under "manner" for People, a value of "sound_set" for Leaves and wall switches, and a bit of
// "options" for HurtVolumes.
struct OptionWord {
    std::string_view word;
    int32_t option;
    Group kinds{}; // none: all
    // Numbers under different keys are never merged with each other, so a sound value may use the
    // same bits as an option without a clash.
    std::string_view key = "options";
};

// One shared bit is enough to belong, so a mask of several classes would collect the kinds of all
// of them. A group used in a row must not come out empty, because an empty list there means every
// kind.
Group KindsOf(uint32_t kindClass) {
    Group kinds;
    for (const KindRow& row : AllKinds())
        if (row.makers.classes & kindClass) kinds.push_back(row.kind);
    return kinds;
}

// These groups have to stay above OptionTable. Objects at namespace scope in one source file are
// initialised from top to bottom, and the rows copy the groups when the table is built, so a group
// further down would be copied before it exists.
const Group People = KindsOf(KindClass::Actor);
const Group Gunners = KindsOf(KindClass::Gunner);
const Group Fighters = KindsOf(KindClass::SidearmFighter);
const Group Doors = KindsOf(KindClass::Door);
const Group Leaves = [] { // of doors: bridges have sounds of their own
    // The bridge is removed from a copy, and Doors keeps it. So a bridge accepts "starts_open" and
    // "toggles" like other doors, but of the "sound_set" words it knows only "machine_sound".
    Group leaves = Doors;
    std::erase(leaves, Kinds::SlidingBridge);
    return leaves;
}();
const Group Lifts = KindsOf(KindClass::Lift);
const Group Lamps = KindsOf(KindClass::Light);
const Group Crates = KindsOf(KindClass::Crate);
const Group Trains = KindsOf(KindClass::Train);
const Group Volumes = KindsOf(KindClass::TriggerVolume);
const Group HurtVolumes = KindsOf(KindClass::HurtVolume);
// Named one by one instead of by class, so another kind that should know "second_look" and
// "third_look" has to be added here by hand.
const Group Looks = {Kinds::SwayingBars, Kinds::VendingMachine};
const Group ChapterFlags = {FlagSetter::Kind, FlagWatcher::Kind};

// The search takes the first row that fits, so two rows with the same word must not share a kind:
// the lower one would never be reached, even with another key. A row without kinds fits every
// kind, which is why the skill words work everywhere and why their words can't be given a second
// meaning further down. "none" fits everything too and adds 0, so it counts as known but sets no
// bit.
const OptionWord OptionTable[] = {
    {"none", 0}, // what a prefab says where others choose something
    {"not_on_peaceful", SkillOption::NotOnPeaceful},
    {"not_on_easy", SkillOption::NotOnEasy},
    {"not_from_normal", SkillOption::NotFromNormal},

    {"hidden", CharacterOption::WaitsForTrigger, People},
    {"hostile", CharacterOption::ComesForPlayer, People},
    {"touchy", CharacterOption::HostileWhenTriggered, People},
    {"silent", 4, People, "manner"},
    {"strolls", GunnerOption::Strolls, Gunners},
    {"machine_pistol", GunnerOption::MachinePistol, Gunners},
    {"shotgun", GunnerOption::Shotgun, Gunners},
    {"rifle", GunnerOption::Rifle, Gunners},
    {"rocket_launcher", GunnerOption::RocketLauncher, Gunners},
    {"flamethrower", GunnerOption::Flamethrower, Gunners},
    {"grenade_launcher", GunnerOption::GrenadeLauncher, Gunners},
    {"club", SidearmOption::CloseCombat, Fighters},
    {"evenly_lit", SidearmOption::NoLightSampling, Fighters},
    {"reached_at_once", RoutePointOption::ReachedAtOnce, {Kinds::PatrolPoint, Kinds::WalkPoint}},

    {"starts_open", DoorOption::StartsOpen, Doors},
    {"toggles", DoorOption::Toggle, Doors},
    {"friends_only", DoorOption::FriendsOnly, Doors},
    {"forceful", DoorOption::Forceful, Doors},
    {"crushes", DoorOption::Crusher, {Kinds::SlidingDoor}},
    {"by_touch", SlidingDoorOption::OpensByContact, {Kinds::SlidingDoor}},
    {"see_through", SlidingDoorOption::SeeThrough, {Kinds::SlidingDoor}},
    {"reverse", TurningDoorOption::Reverse, {Kinds::TurningDoor}},
    {"see_through", TurningDoorOption::SeeThrough, {Kinds::TurningDoor}},
    {"about_x", TurningDoorOption::RollAxis, {Kinds::TurningDoor}},
    {"about_y", TurningDoorOption::PitchAxis, {Kinds::TurningDoor}},
    {"by_touch", SwitchOption::AnyContact, {Kinds::WallSwitch}},

    {"silent", DoorSound::Silent, Leaves, "sound_set"},
    {"iron_sound", DoorSound::Iron, Leaves, "sound_set"},
    {"stone_sound", DoorSound::Stone, Leaves, "sound_set"},
    {"gate_sound", DoorSound::Gate, Leaves, "sound_set"},
    {"steam_sound", DoorSound::Steam, Leaves, "sound_set"},
    {"rail_sound", DoorSound::Rail, Leaves, "sound_set"},
    {"lift_sound", DoorSound::Lift, Leaves, "sound_set"},
    {"creaking_sound", DoorSound::Creaking, Leaves, "sound_set"},
    {"glass_sound", DoorSound::Glass, Leaves, "sound_set"},
    {"machine_sound", SlidingBridge::MachineSound, {Kinds::SlidingBridge}, "sound_set"},
    {"click_sound", SwitchSound::Click, {Kinds::WallSwitch}, "sound_set"},
    {"silent", SwitchSound::Silent, {Kinds::WallSwitch}, "sound_set"},
    {"lever_sound", SwitchSound::Lever, {Kinds::WallSwitch}, "sound_set"},
    {"heavy_sound", SwitchSound::Heavy, {Kinds::WallSwitch}, "sound_set"},
    {"electric_sound", SwitchSound::Electric, {Kinds::WallSwitch}, "sound_set"},
    {"wooden_sound", SwitchSound::Wooden, {Kinds::WallSwitch}, "sound_set"},
    {"soft_sound", SwitchSound::Soft, {Kinds::WallSwitch}, "sound_set"},
    {"valve_sound", SwitchSound::Valve, {Kinds::WallSwitch}, "sound_set"},

    {"runs_at_once", LiftOption::Running, Lifts},
    {"toggles", LiftOption::Toggle, Lifts},
    {"harmless", LiftOption::Harmless, Lifts},
    {"see_through", LiftOption::LetsShotsThrough, Trains},
    {"reached_at_once", MarkerOption::ReachedAtOnce, {Kinds::Marker}},

    {"runs_at_once", RotatingBrushOption::RunsAtOnce, {Kinds::RotatingBrush}},
    {"reverse", RotatingBrushOption::Reverse, {Kinds::RotatingBrush}},
    {"about_x", RotatingBrushOption::RollAxis, {Kinds::RotatingBrush}},
    {"about_y", RotatingBrushOption::PitchAxis, {Kinds::RotatingBrush}},
    {"hurts_by_touch", RotatingBrushOption::ByTouchToo, {Kinds::RotatingBrush}},
    {"stops_when_blocked", RotatingBrushOption::Stops, {Kinds::RotatingBrush}},

    {"appears", SwitchableWallOption::Switchable, {Kinds::SwitchableWall}},
    {"comes_and_goes", SwitchableWallOption::AgainAndAgain, {Kinds::SwitchableWall}},
    {"vanishes", SwitchableWallOption::StartsSolid, {Kinds::SwitchableWall}},
    {"see_through", SwitchableWallOption::LetsShotsThrough, {Kinds::SwitchableWall}},
    {"appears", BreakableWallOption::AppearsWhenUsed, {Kinds::BreakableWall}},
    {"see_through", BreakableWallOption::LetsShotsThrough, {Kinds::BreakableWall}},
    {"for_player", BreakableWallOption::WithstandsOthers, {Kinds::BreakableWall}},

    {"for_characters", VolumeOption::ByCharacters, {Kinds::RepeatingVolume}},
    {"not_for_player", VolumeOption::NotByPlayer, Volumes},
    {"waits", VolumeOption::WaitsForUse, Volumes},
    {"if_armed", VolumeOption::ArmedPlayerOnly, {Kinds::OneShotVolume}},
    {"metal_sound", VolumeSound::Metal, {Kinds::RepeatingVolume}, "sound_set"},
    {"secret_sound", VolumeSound::Secret, Volumes, "sound_set"},
    {"again", HintOption::Again, {Kinds::Hint, Kinds::News}},
    {"if_armed", HintOption::ArmedPlayerOnly, {Kinds::Hint, Kinds::News}},
    {"needs_weapon", HintOption::NeedsWeapon, {Kinds::Hint, Kinds::News}},
    {"save_first", HintOption::BeforeDanger, {Kinds::Hint, Kinds::News}},
    {"starts_off", HurtOption::StartsOff, HurtVolumes},
    {"starts_off", FireOption::StartsOff, {Kinds::FirePoint}},
    {"toggles", HurtOption::Switchable, HurtVolumes},
    {"silent", HurtOption::Silent, HurtVolumes},
    {"despite_armour", HurtOption::NoProtection, HurtVolumes},
    {"slow", HurtOption::Slow, {Kinds::DamageVolume}},
    {"once", PushOption::Once, {PushVolume::Kind}},
    {"runs_at_once", TimerOption::RunsAtOnce, {Kinds::RepeatingTimer}},
    {"loops", SoundOption::LoopsAtOnce, {Kinds::SoundEmitter}},
    {"loops_when_used", SoundOption::LoopsWhenUsed, {Kinds::SoundEmitter}},
    {"fire", BurstOption::Fire, {Kinds::EffectBurst}},
    {"smoke", BurstOption::Smoke, {Kinds::EffectBurst}},
    {"at_eyes", CameraOption::AtEyes, {Kinds::CameraPoint}},
    {"unskippable", FilmOption::Unskippable, {Kinds::Film, Kinds::WaitingFilm}},

    {"warden_caged", MapFlag::WardenCaged, ChapterFlags},
    {"refused_at_landing", MapFlag::RefusedAtLanding, ChapterFlags},
    {"signet_taken", MapFlag::SignetTaken, ChapterFlags},
    {"crypt_seen", MapFlag::CryptSeen, ChapterFlags},
    {"bell_fallen", MapFlag::BellFallen, ChapterFlags},
    {"riddle_read", MapFlag::RiddleRead, ChapterFlags},
    {"cistern_flooded", MapFlag::CisternFlooded, ChapterFlags},

    {"lights_people", LightOption::LightsPeople, Lamps},
    {"off", LightOption::Off, Lamps},
    {"shimmers", LightOption::Shimmer, Lamps},
    {"plain", CandleLook::Plain, {Kinds::Candle}},
    {"bulb", CandleLook::Bulb, {Kinds::Candle}},
    {"green_shade", CandleLook::GreenShade, {Kinds::Candle}},
    {"red_glass", CandleLook::RedGlass, {Kinds::Candle}},

    {"fixed", CrateOption::Fixed, Crates},
    {"other_look", CrateOption::OtherModel, Crates},
    {"unbreakable", CrateOption::Unbreakable, Crates},
    {"stays_broken", CrateOption::StaysBroken, Crates},
    {"fixed", BarrelOption::Fixed, {Kinds::Barrel}},
    {"hidden", PickupOption::HiddenUntilUsed, {CoilPickup::Kind}},
    {"solid", PickupOption::Solid, {CoilPickup::Kind}},
    {"still", PropOption::StandsStill, {Kinds::HangingSign}},
    {"second_look", PropOption::SecondLook, Looks},
    {"third_look", PropOption::ThirdLook, Looks},
};

} // namespace

// Call it once for each word; the results gather in keys. If the block has "options" "256" and the
// word is "not_on_easy", which is 512, the text becomes "768". An unknown word, or one that
// belongs to other kinds, leaves keys as they were.
bool AddOption(std::vector<MapKeys::Pair>& keys, int32_t kind, std::string_view word) {
    const OptionWord* option = std::ranges::find_if(OptionTable, [&](const OptionWord& row) {
        return row.word == word && (row.kinds.empty() || std::ranges::find(row.kinds, kind) != row.kinds.end());
    });
    // This has to come before any use of option, which points past the last row when nothing was
    // found.
    if (option == std::end(OptionTable)) return false;
    // Only the first pair with this key is looked at and changed, should the block hold the key
    // twice.
    auto sum = std::ranges::find(keys, option->key, &MapKeys::Pair::first);
    // Inserting may move the whole vector, so sum is taken anew from the returned iterator. The
    // "0" gives the line below a number to read, and the new pair goes to the end, which leaves
    // the order of the others alone.
    if (sum == keys.end()) sum = keys.insert(sum, {std::string(option->key), "0"});
    // Joining with OR, not adding, makes a repeated word harmless: 768 with 512 stays 768, where
    // adding would give 1280. The old text must be a decimal number within the range of int.
    // std::stoi throws when it finds no number or one too large, and it would read "0x100" as 0,
    // since it stops at the x.
    sum->second = fmt::format("{}", std::stoi(sum->second) | option->option);
    return true;
}
