/*
 * Builds the table that leads from an entity's kind, by number or by name, to the functions that
 * make it. Small templates wrap the constructors, and Map, Item, RunTime, Passing and Armed bundle
 * them into KindMakers, so that a row needs little more than a number, a name and a bundle. On
 * first use AllKinds copies the fixed rows, adds the items that have none and sorts the whole;
 * FindKind and FindKindByName search the result. Two static_asserts stop the build when a number
 * in the fixed table is out of place or reserved.
 */
#include "entities/KindTable.h"

#include "characters/decisions/DelayedDecisions.h"
#include "characters/gunners/VariantGunner.h"
#include "characters/lesser/Beast.h"
#include "characters/lesser/Bystander.h"
#include "characters/markers/HuntMarker.h"
#include "characters/markers/PlacesToGo.h"
#include "characters/markers/RoutePoint.h"
#include "characters/markers/TerritoryBorder.h"
#include "characters/sidearm/Thug.h"
#include "combat/damage/BodyPieces.h"
#include "combat/damage/Debris.h"
#include "combat/items/ItemPickup.h"
#include "combat/items/ItemTable.h"
#include "combat/shots/Projectiles.h"
#include "combat/weapons/EjectedCase.h"
#include "entities/Character.h"
#include "entities/Kinds.h"
#include "entities/SaveRecords.h"
#include "objects/brushes/BreakableWall.h"
#include "objects/brushes/RotatingBrush.h"
#include "objects/brushes/SwitchableWall.h"
#include "objects/creatures/SmallCreature.h"
#include "objects/movers/DoorKinds.h"
#include "objects/movers/DoorTriggerField.h"
#include "objects/movers/Lift.h"
#include "objects/movers/Trains.h"
#include "objects/movers/WallSwitch.h"
#include "objects/props/AttachedPart.h"
#include "objects/props/Breakables.h"
#include "objects/props/Crates.h"
#include "objects/props/ExplosiveProps.h"
#include "objects/props/LightObjects.h"
#include "objects/props/Prop.h"
#include "objects/props/PropTable.h"
#include "objects/trader/Trader.h"
#include "objects/triggers/EffectPlaces.h"
#include "objects/triggers/FiringTriggers.h"
#include "objects/triggers/GroupVolumes.h"
#include "objects/triggers/HurtVolumes.h"
#include "objects/triggers/ItemTriggers.h"
#include "objects/triggers/MapMarkers.h"
#include "objects/triggers/MapProgress.h"
#include "objects/triggers/PortalSwitch.h"
#include "objects/triggers/RepeatingTimer.h"
#include "objects/triggers/SoundEmitter.h"
#include "objects/triggers/WorldEntity.h"
#include "story/ErrandSpots.h"
#include "story/films/CameraPoint.h"
#include "story/films/Film.h"
#include "story/MeetingPoint.h"
#include "story/StoryTimers.h"
#include "story/StoryVolumes.h"
#include "world/DelayedUse.h"
#include "world/Hint.h"
#include "world/sound/SoundMarkers.h"

#include <algorithm>
#include <functional>
#include <type_traits>
#include <vector>

namespace {

// Classes that serve several kinds take the kind first.
template <class T, class... Args> std::unique_ptr<Entity> Make(int32_t kind, Args&&... args) {
    // Chosen at compile time: a class that can be built from the number followed by the arguments
    // gets the number, another gets the arguments alone. A class with both constructors gets the
    // number. Conversions count too, so a constructor whose first parameter is a bool or a float
    // would also be handed the kind if the rest fits. The arguments are passed on as lvalues, so a
    // constructor can't take them for temporaries and move out of them.
    if constexpr (std::is_constructible_v<T, int32_t, Args...>) return std::make_unique<T>(kind, args...);
    else return std::make_unique<T>(args...);
}

// Makes an entity from the keys of a map block. The kind is written after the constructor has run,
// so code in the constructor that needs it must use the parameter which Make offers and not rely
// on kindId.
template <class T> std::unique_ptr<Entity> FromBlock(int32_t kind, const MapKeys& keys) {
    auto made = Make<T>(kind, keys);
    made->kindId = kind; // or a kind that derives from another would be taken for that one
    return made;
}

// Unlike FromBlock, this leaves kindId as the constructor set it. For a class that stands in
// several rows, such as AttachedPart, the number given to Make is the one thing here that tells
// the kinds apart, so such a class needs the constructor that takes it.
template <class T> std::unique_ptr<Entity> Plain(int32_t kind) {
    return Make<T>(kind);
}

// Makes an item that comes from another entity instead of a map block. The constructor gets the
// source itself, not a copy, and as with Plain it has to see to kindId on its own.
template <class T> std::unique_ptr<Entity> Dropped(int32_t kind, Entity& source, std::string_view name) {
    return Make<T>(kind, source, name);
}

// clang-format off
template <class T> constexpr uint32_t ClassesOf =
    std::is_base_of_v<Actor, T> * KindClass::Actor |
    std::is_base_of_v<VariantGunner, T> * KindClass::Gunner |
    std::is_base_of_v<SidearmFighter, T> * KindClass::SidearmFighter |
    std::is_base_of_v<ItemPickup, T> * KindClass::Pickup |
    std::is_base_of_v<DoorMover, T> * KindClass::Door |
    std::is_base_of_v<Lift, T> * KindClass::Lift |
    std::is_base_of_v<Film, T> * KindClass::Film |
    std::is_base_of_v<MapLight, T> * KindClass::Light |
    std::is_base_of_v<Crate, T> * KindClass::Crate |
    (std::is_base_of_v<Train, T> || std::is_base_of_v<TurningTrain, T>) * KindClass::Train |
    std::is_base_of_v<TriggerVolume, T> * KindClass::TriggerVolume |
    std::is_base_of_v<HurtVolume, T> * KindClass::HurtVolume;
// clang-format on

template <class T> constexpr KindMakers Map{.classes = ClassesOf<T>, .isKept = true, .fromBlock = FromBlock<T>};
// An item can lie in the map or be dropped, hence two makers. ClassesOf above gives the class
// bits: a bool times a bit is the bit or 0, and the results are joined with `|`. As is_base_of
// also holds for derived classes and for the class itself, a class that derives from two of those
// listed carries both bits. A new class that others look for by its bit needs a line there.
template <class T>
constexpr KindMakers Item{.classes = ClassesOf<T>, .isKept = true, .fromBlock = FromBlock<T>, .dropped = Dropped<T>};
// For entities that are made during play and still belong in a save. There is no fromBlock, so a
// map block can't make them, and the plain maker hands over at most the number: whatever else such
// an entity needs must be set after it is made.
template <class T> constexpr KindMakers RunTime{.classes = ClassesOf<T>, .isKept = true, .plain = Plain<T>};
// What others make anew after a load, or what is over in a moment.
template <class T> constexpr KindMakers Passing{.plain = Plain<T>};

// The number goes unused because Kind already stands for it; as kindId isn't set here either, the
// class must take it from Kind. Kind is a reference as a template argument, so it has to be an
// object with static storage, not a local one. From is MapKeys for a map block or CompanionRecord
// for a companion, and a class used with Armed needs a constructor for both. The lambda in Armed
// can name Kind without capturing it, which lets it serve as a plain function, and Moves() runs
// when somebody asks, not when the table is built.
template <class T, const auto& Kind, class From> std::unique_ptr<Entity> MakeArmed(int32_t, const From& from) {
    return std::make_unique<T>(Kind, from);
}
// People with weapons, by what makes their kind.
template <class T, const auto& Kind>
constexpr KindMakers Armed{.classes = ClassesOf<T>,
                           .isKept = true,
                           .fromBlock = MakeArmed<T, Kind, MapKeys>,
                           .companion = MakeArmed<T, Kind, CompanionRecord>,
                           .moves = [] { return Kind.character.moves.Moves(); }};

// Rows stand in rising order of their numbers, whether these are written out or come from a
// constant. Several rows may share a class: MapLight serves every lamp from real_light to glow,
// and the number tells them apart. Names should differ, since the search by name stops at the
// first match. A kind that changes between Map, RunTime and Passing also changes whether it is
// marked as kept and which makers it has. Row 268 has no makers but still holds its place, so a
// search for that number finds a row that can make nothing.
constexpr KindRow KindTable[] = {
    {PursuitLimit::Kind, "pursuit_limit", Map<PursuitLimit>},
    {Kinds::PlainPoint, "plain_point", Map<FloorPoint>},
    {AlarmVolume::Kind, "alarm_volume", Map<AlarmVolume>},
    {Kinds::GuardPost, "guard_post", Map<FloorPoint>},
    {LiftApproach::Kind, "lift_approach", Map<LiftApproach>},
    {StoryFlagVolume::RaiderPlace, "raider_place", Map<StoryFlagVolume>},
    {MissingItemVolume::First, "first_machine", Map<MissingItemVolume>},
    {MissingItemVolume::Second, "second_machine", Map<MissingItemVolume>},
    {StoryFlagVolume::StoryPlace, "story_place", Map<StoryFlagVolume>},
    {12, "second_plain_point", Map<FloorPoint>},
    {AmbushVolume::Kind, "ambush_volume", Map<AmbushVolume>},
    {FusePlace::Kind, "fuse_place", Map<FusePlace>},
    {Kinds::TerritoryBorder, "territory_border", Map<TerritoryBorder>},
    {StoryFlagVolume::CoilPlace, "coil_place", Map<StoryFlagVolume>},
    {StoryFlagVolume::ValvePlace, "valve_place", Map<StoryFlagVolume>},
    {Kinds::Thug, "thug", Armed<Thug, ThugKind>},
    {Kinds::Bystander, "bystander", Map<Bystander>},
    {Kinds::Beast, "beast", Map<Beast>},
    {Kinds::Guard, "guard", Armed<VariantGunner, GuardKind>},
    {Kinds::Bruiser, "bruiser", Armed<SidearmFighter, BruiserKind>},
    {Kinds::Soldier, "soldier", Armed<VariantGunner, SoldierKind>},
    {Kinds::Scout, "scout", Armed<SidearmFighter, ScoutKind>},
    {Kinds::Trooper, "trooper", Armed<VariantGunner, TrooperKind>},
    {Kinds::RainVolume, "rain_volume", Map<RainVolume>},
    {StoryFlagVolume::VisitVolume, "visit_volume", Map<StoryFlagVolume>},
    {Kinds::PortalSwitch, "portal_switch", Map<PortalSwitch>},
    {Kinds::BreakableWall, "breakable_wall", Map<BreakableWall>},
    {Kinds::RotatingBrush, "rotating_brush", Map<RotatingBrush>},
    {Kinds::RepeatingTimer, "repeating_timer", Map<RepeatingTimer>},
    {Kinds::SwitchableWall, "switchable_wall", Map<SwitchableWall>},
    {Kinds::WallSwitch, "wall_switch", Map<WallSwitch>},
    {Kinds::SlidingDoor, "sliding_door", Map<SlidingDoor>},
    {Kinds::TurningDoor, "turning_door", Map<TurningDoor>},
    {Kinds::Lift, "lift", Map<Lift>},
    {Kinds::Train, "train", Map<Train>},
    {Kinds::SlidingBridge, "sliding_bridge", Map<SlidingBridge>},
    {Kinds::TurningTrain, "turning_train", Map<TurningTrain>},
    {Kinds::CompanionSpot, "companion_spot", Map<MapMarker>},
    {Kinds::PlayerStart, "player_start", Map<PlayerStart>},
    {42, "third_plain_point", Map<MapMarker>},
    {Kinds::Marker, "marker", Map<Marker>},
    {Kinds::RealLight, "real_light", Map<MapLight>},
    {Kinds::Light, "light", Map<MapLight>},
    {Kinds::Fixture, "fixture", Map<MapLight>},
    {Kinds::Chandelier, "chandelier", Map<MapLight>},
    {Kinds::Lantern, "lantern", Map<MapLight>},
    {Kinds::LightPanel, "light_panel", Map<MapLight>},
    {Kinds::Candle, "candle", Map<MapLight>},
    {Kinds::Glow, "glow", Map<MapLight>},
    {Kinds::FlameSmall, "flame_small", Map<StandingFlame>},
    {Kinds::FlameLarge, "flame_large", Map<StandingFlame>},
    {Kinds::OpenFlame, "open_flame", Map<StandingFlame>},
    {Kinds::ErrandSpot, "errand_spot", Map<ErrandSpot>},
    {BellSpot::Kind, "bell_spot", Map<BellSpot>},
    {ForemanSpot::Kind, "foreman_spot", Map<ForemanSpot>},
    {Kinds::MeetingHome, "meeting_home", Map<FloorPoint>},
    {FarewellVolume::Kind, "farewell_volume", Map<FarewellVolume>},
    {Kinds::Shelter, "shelter", Map<FloorPoint>},
    {Kinds::LoneShelter, "lone_shelter", Map<FloorPoint>},
    {Kinds::Film, "film", Map<Film>},
    {Kinds::CameraPoint, "camera_point", Map<CameraPoint>},
    {Kinds::WaitingFilm, "waiting_film", Map<Film>},
    {Kinds::MeetingPoint, "meeting_point", Map<MeetingPoint>},
    {Kinds::PatrolPoint, "patrol_point", Map<RoutePoint>},
    {Kinds::WalkPoint, "walk_point", Map<RoutePoint>},
    {Trader::Kind, "trader", Map<Trader>},
    {DisplayCase::Kind, "display_case", Map<DisplayCase>},
    {Kinds::Motor, "motor", Map<Prop>},
    {Kinds::MotorLarge, "motor_large", Map<Prop>},
    {Kinds::MelonBox, "melon_box", Map<Prop>},
    {Kinds::MelonBin, "melon_bin", Map<Prop>},
    {Kinds::FloorLantern, "floor_lantern", Map<Prop>},
    {Kinds::Locker, "locker", Map<Prop>},
    {Kinds::FilingCabinet, "filing_cabinet", Map<Prop>},
    {Kinds::CrateSmall, "crate_small", Map<Crate>},
    {Kinds::Crate, "crate", Map<Crate>},
    {Kinds::CrateLarge, "crate_large", Map<Crate>},
    {Kinds::Explosive, "explosive", Map<ExplosiveProp>},
    {Kinds::GasBottle, "gas_bottle", Map<ExplosiveProp>},
    {Kinds::SpinningVane, "spinning_vane", Map<BurstingProp>},
    {Kinds::Bin, "bin", Map<Prop>},
    {Kinds::Pallet, "pallet", Map<Prop>},
    {Kinds::Bench, "bench", Map<Prop>},
    {Kinds::MusicBox, "music_box", Map<Prop>},
    {Kinds::TrinketBox, "trinket_box", Map<BurstingProp>},
    {Kinds::Radio, "radio", Map<BurstingProp>},
    {Kinds::Rat, "rat", Map<Rat>},
    {Kinds::RatHole, "rat_hole", Map<CreatureSpawner>},
    {Kinds::RatMarker, "rat_marker", Map<MapMarker>},
    {Kinds::Oven, "oven", Map<Oven>},
    {Kinds::Clutter, "clutter", Map<Prop>},
    {Kinds::PalletSmall, "pallet_small", Map<Prop>},
    {Kinds::Rug, "rug", Map<Prop>},
    {Kinds::PipePiece, "pipe_piece", Map<Prop>},
    {Kinds::Manhole, "manhole", Map<Prop>},
    {Kinds::Barrel, "barrel", Map<PushableProp>},
    {TopplingProp::Kind, "open_barrel", Map<TopplingProp>},
    {Kinds::Rubble, "rubble", Map<Prop>},
    {Kinds::Papers, "papers", Map<Prop>},
    {Kinds::Planks, "planks", Map<Prop>},
    {Kinds::FuseBox, "fuse_box", Map<Prop>},
    {Kinds::PlankWall, "plank_wall", Map<Prop>},
    {Kinds::Pillow, "pillow", Map<Prop>},
    {Kinds::FallingStall, "falling_stall", Map<Prop>},
    {Kinds::TumblingCrates, "tumbling_crates", Map<Prop>},
    {Kinds::FallingBookcase, "falling_bookcase", Map<Prop>},
    {Kinds::GlassCaseLong, "glass_case_long", Map<Prop>},
    {Kinds::ShopWindow, "shop_window", Map<Prop>},
    {Kinds::GlassCaseWide, "glass_case_wide", Map<Prop>},
    {Kinds::GlassCase, "glass_case", Map<Prop>},
    {Kinds::GlassCaseTall, "glass_case_tall", Map<Prop>},
    {Kinds::Press, "press", Map<Prop>},
    {Kinds::Hydrant, "hydrant", Map<Prop>},
    {Kinds::Boiler, "boiler", Map<Prop>},
    {Kinds::Generator, "generator", Map<Prop>},
    {Kinds::DishMast, "dish_mast", Map<Prop>},
    {Kinds::Car, "car", Map<Prop>},
    {Kinds::HangingSign, "hanging_sign", Map<Prop>},
    {Kinds::LowTable, "low_table", Map<CrumblingProp>},
    {Kinds::Trunk, "trunk", Map<CrumblingProp>},
    {Kinds::MarketStall, "market_stall", Map<CrumblingProp>},
    {Kinds::SwayingBars, "swaying_bars", Map<Prop>},
    {Kinds::Workbench, "workbench", Map<Prop>},
    {Kinds::RisingStatue, "rising_statue", Map<Prop>},
    {Kinds::LightBeam, "light_beam", Map<LightBeam>},
    {Kinds::Telephone, "telephone", Map<Prop>},
    {Kinds::VendingMachine, "vending_machine", Map<Prop>},
    {Kinds::WallFan, "wall_fan", Map<Prop>},
    {Kinds::WallPiece, "wall_piece", Map<Prop>},
    {Kinds::NeonSign, "neon_sign", Map<Prop>},
    {Kinds::Cupboard, "cupboard", Map<PushableProp>},
    {Kinds::Trolley, "trolley", Map<PushableProp>},
    {Kinds::FishSchool, "fish_school", Map<CreatureSpawner>},
    {Kinds::FishMarker, "fish_marker", Map<MapMarker>},
    {Kinds::Fish, "fish", Map<Fish>},
    {Kinds::Table, "table", Map<ShatteringProp>},
    {Kinds::Wardrobe, "wardrobe", Map<ShatteringProp>},
    {Kinds::Chair, "chair", Map<ShatteringProp>},
    {Kinds::Sack, "sack", Map<ShatteringProp>},
    {Kinds::FallingCage, "falling_cage", Map<Prop>},
    {Kinds::LogPile, "log_pile", Map<Prop>},
    {Kinds::Typewriter, "typewriter", Map<Prop>},
    {Kinds::Lever, "lever", Map<Prop>},
    {Kinds::Gulls, "gulls", Map<Prop>},
    {Kinds::Aeroplane, "aeroplane", Map<Prop>},
    {Kinds::Balloon, "balloon", Map<Prop>},
    {Kinds::Airship, "airship", Map<Prop>},
    {Kinds::SkyRocket, "sky_rocket", Map<Prop>},
    {Kinds::WallBell, "wall_bell", Map<Prop>},
    {Kinds::SkyLantern, "sky_lantern", Map<Prop>},
    {Kinds::PassingTrain, "passing_train", Map<Prop>},
    {Kinds::SailingBoat, "sailing_boat", Map<Prop>},
    {Kinds::BigBox, "big_box", Map<CrumblingProp>},
    {Kinds::WallTorch, "wall_torch", Map<Prop>},
    {Kinds::Curtain, "curtain", Map<Prop>},
    {Kinds::GasFlame, "gas_flame", Map<Prop>},
    {SilentSide::Kind, "silent_side", Map<SilentSide>},
    {Kinds::ShotWatcher, "shot_watcher", Map<ShotWatcher>},
    {SmokeEmitter::Small, "smoke_small", Map<SmokeEmitter>},
    {SmokeEmitter::Thick, "smoke_thick", Map<SmokeEmitter>},
    {SmokeEmitter::Large, "smoke_large", Map<SmokeEmitter>},
    {SmokeEmitter::Medium, "smoke", Map<SmokeEmitter>},
    {Kinds::MapExit, "map_exit", Map<MapExit>},
    {FlagSetter::Kind, "flag_setter", Map<FlagSetter>},
    {FlagWatcher::Kind, "flag_watcher", Map<FlagWatcher>},
    {Kinds::ExplosionPoint, "explosion_point", Map<ExplosionPoint>},
    {Kinds::FirePoint, "fire_point", Map<FirePoint>},
    {Kinds::SoundEmitter, "sound_emitter", Map<SoundEmitter>},
    {Kinds::EffectBurst, "effect_burst", Map<EffectBurst>},
    {LevelStart::Kind, "level_start", Map<LevelStart>},
    {Counter::Kind, "counter", Map<Counter>},
    {Kinds::DamageVolume, "damage_volume", Map<DamageVolume>},
    {Kinds::KnockbackVolume, "knockback_volume", Map<KnockbackVolume>},
    {Kinds::BurningVolume, "burning_volume", Map<BurningVolume>},
    {Kinds::ItemGate, "item_gate", Map<ItemGate>},
    {HandInVolume::Kind, "hand_in_volume", Map<HandInVolume>},
    {Kinds::RepeatingVolume, "repeating_volume", Map<RepeatingVolume>},
    {Kinds::OneShotVolume, "one_shot_volume", Map<OneShotVolume>},
    {PushVolume::Kind, "push_volume", Map<PushVolume>},
    {Kinds::Relay, "relay", Map<Relay>},
    {LockOpener::Kind, "lock_opener", Map<LockOpener>},
    {Secret::Kind, "secret", Map<Secret>},
    {Kinds::WorldEntity, "world_entity", Map<WorldEntity>},
    {186, "cartridges", Item<ItemPickup>},
    {187, "bullets", Item<ItemPickup>},
    {188, "magazines", Item<ItemPickup>},
    {189, "fuel", Item<ItemPickup>},
    {190, "grenades", Item<ItemPickup>},
    {191, "rockets", Item<ItemPickup>},
    {192, "shells", Item<ItemPickup>},
    {193, "leather_cap", Item<ItemPickup>},
    {194, "steel_helmet", Item<ItemPickup>},
    {195, "padded_vest", Item<ItemPickup>},
    {196, "steel_vest", Item<ItemPickup>},
    {197, "padded_greaves", Item<ItemPickup>},
    {198, "steel_greaves", Item<ItemPickup>},
    {199, "field_surgery", Item<ItemPickup>},
    {200, "signet", Item<ItemPickup>},
    {201, "gold_bar", Item<ItemPickup>},
    {202, "cash_roll", Item<ItemPickup>},
    {203, "loose_change", Item<ItemPickup>},
    {204, "ledger", Item<ItemPickup>},
    {205, "lamp", Item<ItemPickup>},
    {206, "first_aid", Item<ItemPickup>},
    {207, "bandage", Item<ItemPickup>},
    {208, "telegram", Item<ItemPickup>},
    {209, "fuse", Item<ItemPickup>},
    {210, "ammunition_belt", Item<ItemPickup>},
    {211, "passport", Item<ItemPickup>},
    {212, "valve_handle", Item<ItemPickup>},
    {213, "crank", Item<ItemPickup>},
    {214, "blueprint", Item<ItemPickup>},
    {215, "coil", Item<CoilPickup>},
    {216, "red_key", Item<ItemPickup>},
    {217, "blue_key", Item<ItemPickup>},
    {218, "cellar_key", Item<ItemPickup>},
    {219, "vault_key", Item<ItemPickup>},
    {220, "tower_key", Item<ItemPickup>},
    {221, "gate_key", Item<ItemPickup>},
    {222, "archive_key", Item<ItemPickup>},
    {223, "brass_key", Item<ItemPickup>},
    {224, "chapel_key", Item<ItemPickup>},
    {225, "harbour_key", Item<ItemPickup>},
    {226, "rocket_launcher", Item<ItemPickup>},
    {227, "pipe", Item<ItemPickup>},
    {228, "knife", Item<ItemPickup>},
    {229, "flamethrower", Item<ItemPickup>},
    {230, "grenade_launcher", Item<ItemPickup>},
    {231, "rifle", Item<ItemPickup>},
    {232, "pistol", Item<ItemPickup>},
    {233, "shotgun", Item<ItemPickup>},
    {234, "quiet_pistol", Item<ItemPickup>},
    {235, "machine_pistol", Item<ItemPickup>},
    {236, "rifle_drum", Item<ItemPickup>},
    {237, "long_barrel", Item<ItemPickup>},
    {238, "quick_loader", Item<ItemPickup>},
    {239, "hair_trigger", Item<ItemPickup>},
    {GoalSearch::Kind, "goal_search", Passing<GoalSearch>},
    {LastWords::Kind, "last_words", RunTime<LastWords>},
    {PointErrand::Kind, "point_errand", Passing<PointErrand>},
    {QuarrelJoiner::Kind, "quarrel_joiner", RunTime<QuarrelJoiner>},
    {Surprise::Kind, "surprise", RunTime<Surprise>},
    {Kinds::PlaceAside, "place_aside", RunTime<PlaceAside>},
    {Kinds::CoverPoint, "cover_point", RunTime<HuntMarker>},
    {Kinds::SentPoint, "sent_point", RunTime<HuntMarker>},
    {Outlook::Kind, "outlook", RunTime<Outlook>},
    {WaitMarker::Kind, "wait_marker", RunTime<WaitMarker>},
    {Kinds::DelayedUse, "delayed_use", RunTime<DelayedUse>},
    {JournalSign::Kind, "journal_sign", Passing<JournalSign>},
    {HomeMarker::Kind, "home_marker", Passing<HomeMarker>},
    {Kinds::PressGlow, "press_glow", Passing<AttachedPart>},
    {Kinds::LightBeamPart, "light_beam_part", Passing<AttachedPart>},
    {Kinds::VendingMachineGlass, "vending_machine_glass", Passing<AttachedPart>},
    {Kinds::WallPieceFrame, "wall_piece_frame", Passing<AttachedPart>},
    {Kinds::TorchFlame, "torch_flame", Passing<AttachedPart>},
    {Kinds::GasFlameGlow, "gas_flame_glow", Passing<AttachedPart>},
    {Fish::Spawned, "spawned_fish", Passing<Fish>},
    {Rat::Spawned, "spawned_rat", Passing<Rat>},
    {Kinds::DoorTriggerField, "door_trigger_field", Passing<DoorTriggerField>},
    {MoverSoundEmitter::OfTurningTrain, "turning_train_sound", Passing<MoverSoundEmitter>},
    {Kinds::Supper, "supper", Map<Prop>},
    {MoverSoundEmitter::OfTrain, "train_sound", Passing<MoverSoundEmitter>},
    {CallSounds::Kind, "call_sounds", Passing<CallSounds>},
    {268, ""}, // only in earlier saves
    {Kinds::OvenRemains, "oven_remains", RunTime<AttachedPart>},
    {Kinds::Grenade, "grenade", RunTime<Grenade>},
    {Kinds::RocketInFlight, "rocket_in_flight", RunTime<RocketInFlight>},
    {Grenade::Charge, "charge", RunTime<Grenade>},
    {Kinds::Flame, "flame", Passing<Flame>},
    {PilotRise::Kind, "pilot_rise", Passing<PilotRise>},
    {DelayedGoal::Kind, "delayed_goal", Passing<DelayedGoal>},
    {Kinds::LeavingSteamer, "leaving_steamer", Map<Prop>},
    {BreakSound::Kind, "break_sound", Passing<BreakSound>},
    {ExplosionSound::Kind, "explosion_sound", Passing<ExplosionSound>},
    {DebrisPiece::OfProp, "prop_debris", Passing<DebrisPiece>},
    {DebrisPiece::OfCrate, "crate_debris", Passing<DebrisPiece>},
    {UnlockSound::Kind, "unlock_sound", Passing<UnlockSound>},
    {Kinds::BodyChunk, "body_chunk", Passing<BodyChunk>},
    {BodySplinter::Kind, "body_splinter", Passing<BodySplinter>},
    {WornThing::Kind, "worn_thing", Passing<WornThing>},
    {BodyFallSound::Kind, "body_fall_sound", Passing<BodyFallSound>},
    {Kinds::CalmingTimer, "calming_timer", Passing<CalmingTimer>},
    {ScreenPart::Kind, "screen_part", Passing<ScreenPart>},
    {LastPiece::Kind, "last_piece", Passing<LastPiece>},
    {Kinds::PistolCase, "pistol_case", Passing<EjectedCase>},
    {Kinds::GrenadeCase, "grenade_case", Passing<EjectedCase>},
    {Kinds::RifleCase, "rifle_case", Passing<EjectedCase>},
    {Kinds::ShotgunCase, "shotgun_case", Passing<EjectedCase>},
    {Kinds::Hint, "hint", Map<Hint>},
    {Kinds::News, "news", Map<Hint>},
    {DangerVolume::Kind, "danger_volume", Map<DangerVolume>},
    {Kinds::CardPlayers, "card_players", Map<Prop>},
    {Kinds::ReadingMonk, "reading_monk", Map<Prop>},
    {CompanionVolume::Kind, "companion_volume", Map<CompanionVolume>},
};
// Looks for two neighbours of which the first is greater than or equal to the second. Finding none
// proves that the numbers rise strictly, so this catches doubles as well as disorder: 186, 187
// passes, while 187, 187 and 188, 187 both stop the build.
static_assert(std::ranges::adjacent_find(KindTable, std::greater_equal(), &KindRow::kind) == std::end(KindTable),
              "this number is taken, or its row doesn't stand behind those of lower ones");
// Checks the fixed rows alone. The items that AllKinds adds get their numbers at run time, counted
// from Kinds::NewPickups, and don't pass through here.
static_assert(std::ranges::none_of(KindTable,
                                   [](const KindRow& row) {
                                       // Both ends belong to the reserved range, so the lowest
                                       // number free behind it is Kinds::NewKinds + 1.
                                       return row.kind >= SavedRecord::Actor && row.kind <= Kinds::NewKinds;
                                   }),
              "saves use this number for something else: a new kind stands behind Kinds::NewKinds");

} // namespace

std::span<const KindRow> AllKinds() {
    // Built by the first call and kept until the program ends, so later calls cost nothing and the
    // spans and row pointers handed out stay valid. The vector is const because a row added later
    // could move the others and leave those pointers dangling.
    static const std::vector<KindRow> all = [] {
        // The loop below compares names with the fixed table, where any row counts, not just those
        // of items. `pistol` is found there and keeps 232; an item with index 60 and no row gets
        // Kinds::NewPickups + 60. The name in a row must therefore be exactly that of the item, or
        // the item gets a second row under another number. The added number hangs on the item's
        // index, so changing that index changes the kind.
        std::vector<KindRow> rows(std::begin(KindTable), std::end(KindTable));
        // An item without a row above needs none.
        for (const ItemDef& item : ItemTable::items)
            if (std::ranges::find(KindTable, item.name, &KindRow::name) == std::end(KindTable))
                rows.push_back({Kinds::NewPickups + item.index, item.name, Item<ItemPickup>});
        // The added rows were put at the end in the order of the items, whatever their numbers.
        // FindKind's binary search needs the whole list in rising order, which the static_assert
        // has proved for the fixed part alone.
        std::ranges::sort(rows, {}, &KindRow::kind);
        return rows;
    }();
    return all;
}

// Gives nullptr for a number without a row. A row that is found needn't have the maker the caller
// wants: kinds made with Passing have just the plain one, and those made with Map have no plain
// one.
const KindRow* FindKind(int32_t kind) {
    // AllKinds returns a temporary span, but a span's iterators outlive it, so `row` stays usable.
    // Comparing it with the end of a second span below is sound too, since both look at the same
    // static vector.
    const auto row = std::ranges::lower_bound(AllKinds(), kind, {}, &KindRow::kind);
    // lower_bound stops at the first number that isn't lower, which may be a different one. With
    // neighbours 7 and 10, a search for 8 stops at 10, and the comparison turns that into nullptr.
    // The test for the end must come first, because there is no row to read there.
    return row != AllKinds().end() && row->kind == kind ? &*row : nullptr;
}

// Goes through the rows one by one, as they are sorted by number and not by name. The name must
// match exactly, capitals included. If two rows had the same name, the one with the lower number
// would be found; an unknown name gives nullptr, which the caller has to expect.
const KindRow* FindKindByName(std::string_view name) {
    const auto row = std::ranges::find(AllKinds(), name, &KindRow::name);
    return row == AllKinds().end() ? nullptr : &*row;
}
