#include "entities/KindTable.h"

#include "characters/gunners/VariantGunner.h"
#include "characters/lesser/Beast.h"
#include "characters/lesser/Bystander.h"
#include "characters/markers/AttachedParts.h"
#include "characters/markers/HelperEntities.h"
#include "characters/markers/HuntMarker.h"
#include "characters/markers/RoutePoint.h"
#include "characters/sidearm/Thug.h"
#include "combat/damage/BodyPieces.h"
#include "combat/damage/Debris.h"
#include "combat/damage/HitPartBox.h"
#include "combat/items/ItemPickup.h"
#include "combat/items/ItemTable.h"
#include "combat/weapons/EjectedCase.h"
#include "combat/weapons/Projectiles.h"
#include "entities/Entity.h"
#include "entities/Kinds.h"
#include "foundation/StringSwitchHash.h"
#include "objects/brushes/BreakableWall.h"
#include "objects/brushes/SmallBrushes.h"
#include "objects/creatures/SmallCreature.h"
#include "objects/movers/DoorKinds.h"
#include "objects/movers/DoorTriggerField.h"
#include "objects/movers/Lift.h"
#include "objects/movers/Trains.h"
#include "objects/movers/WallSwitch.h"
#include "objects/props/Breakables.h"
#include "objects/props/Crates.h"
#include "objects/props/ExplosiveProps.h"
#include "objects/props/LightObjects.h"
#include "objects/props/Prop.h"
#include "objects/triggers/Emitters.h"
#include "objects/triggers/FiringTriggers.h"
#include "objects/triggers/GroupVolumes.h"
#include "objects/triggers/HurtVolumes.h"
#include "objects/triggers/ItemTriggers.h"
#include "objects/triggers/MapMarkers.h"
#include "objects/triggers/MapProgress.h"
#include "objects/triggers/WorldEntity.h"
#include "objects/vendor/Vendor.h"
#include "story/ErrandSpots.h"
#include "story/MeetingPoint.h"
#include "story/sequences/CameraPoint.h"
#include "story/sequences/ScriptedSequence.h"
#include "story/StoryTimers.h"
#include "story/StoryVolumes.h"
#include "world/DelayedUse.h"
#include "world/sound/SoundMarkers.h"

#include <algorithm>
#include <type_traits>
#include <vector>

namespace {

// Classes that serve several kinds take the kind first.
template <class T, class... Args> std::unique_ptr<Entity> Make(int32_t kind, Args&&... args) {
    if constexpr (std::is_constructible_v<T, int32_t, Args...>) return std::make_unique<T>(kind, args...);
    else return std::make_unique<T>(args...);
}

template <class T> std::unique_ptr<Entity> FromBlock(int32_t kind, const MapKeys& keys) {
    return Make<T>(kind, keys);
}

template <class T> std::unique_ptr<Entity> Plain(int32_t kind) {
    return Make<T>(kind);
}

template <class T> std::unique_ptr<Entity> Dropped(int32_t kind, Entity& source, std::string_view className) {
    return Make<T>(kind, source, className);
}

template <class T> std::unique_ptr<Entity> Companion(int32_t kind, const CompanionRecord& record) {
    return Make<T>(kind, record);
}

template <class T> constexpr KindMakers Map{.isKept = true, .fromBlock = FromBlock<T>};
template <class T> constexpr KindMakers Character{.isKept = true, .fromBlock = FromBlock<T>, .companion = Companion<T>};
template <class T> constexpr KindMakers Item{.isKept = true, .fromBlock = FromBlock<T>, .dropped = Dropped<T>};
template <class T> constexpr KindMakers RunTime{.isKept = true, .plain = Plain<T>};
// What others make anew after a load, or what is over in a moment.
template <class T> constexpr KindMakers Passing{.plain = Plain<T>};

// Kinds without a class are never made: what they would do (keeping a sound in its place, greeting for the trader) the
// entities that they would belong to do themselves.
constexpr KindRow KindTable[] = {
    {Kinds::PursuitLimit, "pursuit_limit", Map<PursuitLimit>, 0xbcaf2d46},
    {Kinds::PlainPoint, "plain_point", Map<FloorPoint>, 0xebc21a25},
    {Kinds::AlarmVolume, "alarm_volume", Map<AlarmVolume>, 0x3a2d7f5d},
    {Kinds::GuardPost, "guard_post", Map<FloorPoint>, 0xc5856c05},
    {Kinds::LiftApproach, "lift_approach", Map<LiftApproach>, 0x9c47c41b},
    {Kinds::RaiderPlace, "raider_place", Map<StoryFlagVolume>, 0x84bfbffb},
    {Kinds::FirstMachine, "first_machine", Map<MissingItemVolume>, 0x0d17794f},
    {Kinds::SecondMachine, "second_machine", Map<MissingItemVolume>, 0x0e177ae2},
    {Kinds::StoryPlace, "story_place", Map<StoryFlagVolume>, 0x44c2cf9d},
    {Kinds::SecondPlainPoint, "second_plain_point", Map<FloorPoint>, 0x78fbfcb5},
    {Kinds::AmbushVolume, "ambush_volume", Map<AmbushVolume>, 0x068b4895},
    {Kinds::FusePlace, "fuse_place", Map<FusePlace>, 0xcbcc29d7},
    {Kinds::TerritoryBorder, "territory_border", Map<TerritoryBorder>, 0xf63d73c6},
    {Kinds::CoilPlace, "coil_place", Map<StoryFlagVolume>, 0x8065be3d},
    {Kinds::ValvePlace, "valve_place", Map<StoryFlagVolume>, 0xe102b504},
    {Kinds::Thug, "thug", Character<Thug>, 0x2bf311cd},
    {Kinds::Bystander, "bystander", Map<Bystander>, 0x98a71c22},
    {Kinds::Beast, "beast", Map<Beast>, 0x44fd8b1b},
    {Kinds::Guard, "guard", Character<VariantGunner>, 0xda5cf9df},
    {Kinds::Bruiser, "bruiser", Character<SidearmFighter>, 0xa0bb5930},
    {Kinds::Soldier, "soldier", Character<VariantGunner>, 0xbf0acbbe},
    {Kinds::Scout, "scout", Character<SidearmFighter>, 0x9d29b583},
    {Kinds::Trooper, "trooper", Character<VariantGunner>, 0xa1633d4c},
    {Kinds::RainVolume, "rain_volume", Map<RainVolume>, 0xc532303c},
    {Kinds::VisitVolume, "visit_volume", Map<VisitVolume>, 0x898ef5c9},
    {Kinds::PortalSwitch, "portal_switch", Map<PortalSwitch>, 0xa72258cf},
    {Kinds::BreakableWall, "breakable_wall", Map<BreakableWall>, 0x900327bf},
    {Kinds::RotatingBrush, "rotating_brush", Map<RotatingBrush>, 0xcc47ec00},
    {Kinds::RepeatingTimer, "repeating_timer", Map<RepeatingTimer>, 0xd7348949},
    {Kinds::SwitchableWall, "switchable_wall", Map<SwitchableWall>, 0x73ed779c},
    {Kinds::WallSwitch, "wall_switch", Map<WallSwitch>, 0xb9c2d03c},
    {Kinds::SlidingDoor, "sliding_door", Map<SlidingDoor>, 0xacf6aed8},
    {Kinds::TurningDoor, "turning_door", Map<TurningDoor>, 0x3e2c9fed},
    {Kinds::Lift, "lift", Map<Lift>, 0x425ffddd},
    {Kinds::Train, "train", Map<Train>, 0xb0b838ea},
    {Kinds::SlidingBridge, "sliding_bridge", Map<SlidingBridge>, 0xd5807c07},
    {Kinds::TurningTrain, "turning_train", Map<TurningTrain>, 0x4107718f},
    {Kinds::CompanionSpot, "companion_spot", Map<MapMarker>, 0x3f97853d},
    {Kinds::PlayerStart, "player_start", Map<PlayerStart>, 0x855b1f84},
    {Kinds::ThirdPlainPoint, "third_plain_point", Map<MapMarker>, 0x663003ae},
    {Kinds::Marker, "marker", Map<Marker>, 0x4e08d24f},
    {Kinds::RealLight, "real_light", Map<MapLight>, 0x8b944998},
    {Kinds::Light, "light", Map<MapLight>, 0xe29d1e2f},
    {Kinds::Fixture, "fixture", Map<MapLight>, 0xfdbfb917},
    {Kinds::Chandelier, "chandelier", Map<MapLight>, 0xb42ba2bb},
    {Kinds::Lantern, "lantern", Map<MapLight>, 0xf4d45585},
    {Kinds::LightPanel, "light_panel", Map<MapLight>, 0xa30ec556},
    {Kinds::Candle, "candle", Map<MapLight>, 0x66af010b},
    {Kinds::Glow, "glow", Map<MapLight>, 0x7f46250d},
    {Kinds::FlameSmall, "flame_small", Map<GlowPoint>, 0x10552530},
    {Kinds::FlameLarge, "flame_large", Map<GlowPoint>, 0xf6c56520},
    {Kinds::OpenFlame, "open_flame", Map<GlowPoint>, 0x54056ce5},
    {Kinds::ErrandSpot, "errand_spot", Map<ErrandSpot>, 0xafeb7d18},
    {Kinds::BellSpot, "bell_spot", Map<BellSpot>, 0x5105216a},
    {Kinds::ForemanSpot, "foreman_spot", Map<ForemanSpot>, 0x1572b2b0},
    {Kinds::MeetingHome, "meeting_home", Map<FloorPoint>, 0x53e9e288},
    {Kinds::FarewellVolume, "farewell_volume", Map<FarewellVolume>, 0x8794388e},
    {Kinds::Shelter, "shelter", Map<FloorPoint>, 0xb3775f9b},
    {Kinds::LoneShelter, "lone_shelter", Map<FloorPoint>, 0x0d5cf9f9},
    {Kinds::Film, "film", Map<ScriptedSequence>, 0x42001109},
    {Kinds::CameraPoint, "camera_point", Map<CameraPoint>, 0xdb389268},
    {Kinds::WaitingFilm, "waiting_film", Map<ScriptedSequence>, 0xab9f0ca6},
    {Kinds::MeetingPoint, "meeting_point", Map<MeetingPoint>, 0xe13b3297},
    {Kinds::PatrolPoint, "patrol_point", Map<RoutePoint>, 0xd7399c4a},
    {Kinds::WalkPoint, "walk_point", Map<RoutePoint>, 0x093e0e30},
    {Kinds::Vendor, "vendor", Map<Vendor>, 0x19dcda18},
    {Kinds::DisplayCase, "display_case", Map<DisplayCase>, 0xc4b3291e},
    {Kinds::Motor, "motor", Map<Prop>, 0xd2b5f2ca},
    {Kinds::MotorLarge, "motor_large", Map<Prop>, 0xd3b5f45d},
    {Kinds::MelonBox, "melon_box", Map<Prop>, 0xc1bc93cc},
    {Kinds::MelonBin, "melon_bin", Map<Prop>, 0xc3bc96f2},
    {Kinds::FloorLantern, "floor_lantern", Map<Prop>, 0x5e97cb33},
    {Kinds::Locker, "locker", Map<Prop>, 0xd5b036c9},
    {Kinds::FilingCabinet, "filing_cabinet", Map<Prop>, 0xf6c05d89},
    {Kinds::CrateSmall, "crate_small", Map<Crate>, 0xd5d6dfe0},
    {Kinds::Crate, "crate", Map<Crate>, 0xe1ca26d1},
    {Kinds::CrateLarge, "crate_large", Map<Crate>, 0x69cf7a17},
    {Kinds::Explosive, "explosive", Map<ExplosiveProp>, 0xbe987bd8},
    {Kinds::GasBottle, "gas_bottle", Map<ExplosiveProp>, 0xc1988091},
    {Kinds::SpinningVane, "spinning_vane", Map<BurstingProp>, 0x367dbfc3},
    {Kinds::Bin, "bin", Map<Prop>, 0x139d427c},
    {Kinds::Pallet, "pallet", Map<Prop>, 0xeeedd7b0},
    {Kinds::Bench, "bench", Map<Prop>, 0x80e70eeb},
    {Kinds::MusicBox, "music_box", Map<Prop>, 0x49ca0487},
    {Kinds::TrinketBox, "trinket_box", Map<BurstingProp>, 0x0458882a},
    {Kinds::Radio, "radio", Map<BurstingProp>, 0x87510ac9},
    {Kinds::Rat, "rat", Map<WalkingCreature>, 0x4973578d},
    {Kinds::RatHole, "rat_hole", Map<CreatureSpawner>, 0x015f6126},
    {Kinds::RatMarker, "rat_marker", Map<MapMarker>, 0xd656314b},
    {Kinds::Oven, "oven", Map<Oven>, 0xb5dc0cae},
    {Kinds::Clutter, "clutter", Map<Prop>, 0x46ac405a},
    {Kinds::PalletSmall, "pallet_small", Map<Prop>, 0x449b2845},
    {Kinds::Rug, "rug", Map<Prop>, 0x5bdce4b0},
    {Kinds::PipePiece, "pipe_piece", Map<Prop>, 0x9b84b800},
    {Kinds::Manhole, "manhole", Map<Prop>, 0x52dba36a},
    {Kinds::Barrel, "barrel", Map<PushableProp>, 0xacdb2bd9},
    {Kinds::OpenBarrel, "open_barrel", Map<TopplingProp>, 0x6ccf6226},
    {Kinds::Rubble, "rubble", Map<Prop>, 0xeef61cbd},
    {Kinds::Papers, "papers", Map<Prop>, 0xbfffde52},
    {Kinds::Planks, "planks", Map<Prop>, 0xc0a07e44},
    {Kinds::FuseBox, "fuse_box", Map<Prop>, 0xbc12a1c4},
    {Kinds::PlankWall, "plank_wall", Map<Prop>, 0x124b3ae6},
    {Kinds::Pillow, "pillow", Map<Prop>, 0x16752bfe},
    {Kinds::FallingStall, "falling_stall", Map<Prop>, 0x12db78a1},
    {Kinds::TumblingCrates, "tumbling_crates", Map<Prop>, 0x9ff07fb4},
    {Kinds::FallingBookcase, "falling_bookcase", Map<Prop>, 0xa2f0846d},
    {Kinds::GlassCaseLong, "glass_case_long", Map<Prop>, 0x28f6827e},
    {Kinds::ShopWindow, "shop_window", Map<Prop>, 0x27f680eb},
    {Kinds::GlassCaseWide, "glass_case_wide", Map<Prop>, 0x26f67f58},
    {Kinds::GlassCase, "glass_case", Map<Prop>, 0x2df68a5d},
    {Kinds::GlassCaseTall, "glass_case_tall", Map<Prop>, 0x2cf688ca},
    {Kinds::Press, "press", Map<Prop>, 0x84ca2dc8},
    {Kinds::Hydrant, "hydrant", Map<Prop>, 0x00c180cc},
    {Kinds::Boiler, "boiler", Map<Prop>, 0xf732202b},
    {Kinds::Generator, "generator", Map<Prop>, 0x45bd69b7},
    {Kinds::DishMast, "dish_mast", Map<Prop>, 0xebd0f5bc},
    {Kinds::Car, "car", Map<Prop>, 0xc2c2b635},
    {Kinds::HangingSign, "hanging_sign", Map<Prop>, 0xbfcba308},
    {Kinds::LowTable, "low_table", Map<CrumblingProp>, 0xd95c2196},
    {Kinds::Trunk, "trunk", Map<CrumblingProp>, 0x65ff0be3},
    {Kinds::MarketStall, "market_stall", Map<CrumblingProp>, 0x0f790b3d},
    {Kinds::SwayingBars, "swaying_bars", Map<Prop>, 0x80dee6ec},
    {Kinds::Workbench, "workbench", Map<Prop>, 0xfc947792},
    {Kinds::RisingStatue, "rising_statue", Map<Prop>, 0x1f00292f},
    {Kinds::LightBeam, "light_beam", Map<LightBeam>, 0x01adc184},
    {Kinds::Telephone, "telephone", Map<Prop>, 0xdce6e9c2},
    {Kinds::VendingMachine, "vending_machine", Map<Prop>, 0x9e5f97de},
    {Kinds::WallFan, "wall_fan", Map<Prop>, 0x7b4ae6bf},
    {Kinds::WallPiece, "wall_piece", Map<Prop>, 0xfa766a68},
    {Kinds::NeonSign, "neon_sign", Map<Prop>, 0xb21df225},
    {Kinds::Cupboard, "cupboard", Map<PushableProp>, 0xd7671a3a},
    {Kinds::Trolley, "trolley", Map<PushableProp>, 0xf56b4728},
    {Kinds::FishSchool, "fish_school", Map<CreatureSpawner>, 0x4a57c73b},
    {Kinds::FishMarker, "fish_marker", Map<MapMarker>, 0x7cba94e8},
    {Kinds::Fish, "fish", Map<SwimmingCreature>, 0xcb1c64d4},
    {Kinds::Table, "table", Map<ShatteringProp>, 0x0a4f4699},
    {Kinds::Wardrobe, "wardrobe", Map<ShatteringProp>, 0xe5aecae4},
    {Kinds::Chair, "chair", Map<ShatteringProp>, 0x6064103e},
    {Kinds::Sack, "sack", Map<ShatteringProp>, 0x5f640eab},
    {Kinds::FallingCage, "falling_cage", Map<Prop>, 0x13d84a8d},
    {Kinds::LogPile, "log_pile", Map<Prop>, 0x10d845d4},
    {Kinds::Typewriter, "typewriter", Map<Prop>, 0x5e808fe0},
    {Kinds::Lever, "lever", Map<Prop>, 0x3d27815b},
    {Kinds::Gulls, "gulls", Map<Prop>, 0x8f0186b0},
    {Kinds::Aeroplane, "aeroplane", Map<Prop>, 0xb7a40229},
    {Kinds::Balloon, "balloon", Map<Prop>, 0x98da8e5e},
    {Kinds::Airship, "airship", Map<Prop>, 0x26e2be28},
    {Kinds::SkyRocket, "sky_rocket", Map<Prop>, 0x8b4fbdba},
    {Kinds::WallBell, "wall_bell", Map<Prop>, 0xce034308},
    {Kinds::SkyLantern, "sky_lantern", Map<Prop>, 0xb38dce61},
    {Kinds::PassingTrain, "passing_train", Map<Prop>, 0x9b1d2d18},
    {Kinds::SailingBoat, "sailing_boat", Map<Prop>, 0xfaa1dfd3},
    {Kinds::BigBox, "big_box", Map<CrumblingProp>, 0x9fbebaac},
    {Kinds::WallTorch, "wall_torch", Map<Prop>, 0x1ffc592d},
    {Kinds::Curtain, "curtain", Map<Prop>, 0x3d2ba818},
    {Kinds::GasFlame, "gas_flame", Map<Prop>, 0x26965020},
    {Kinds::SilentSide, "silent_side", Map<SilentSide>, 0x3a09c27e},
    {Kinds::ShotWatcher, "shot_watcher", Map<ShotWatcher>, 0xad941250},
    {Kinds::SmokeSmall, "smoke_small", Map<SmokeEmitter>, 0x9998a512},
    {Kinds::SmokeThick, "smoke_thick", Map<SmokeEmitter>, 0xe02b76b6},
    {Kinds::SmokeLarge, "smoke_large", Map<SmokeEmitter>, 0x27986313},
    {Kinds::Smoke, "smoke", Map<SmokeEmitter>, 0xe606af4f},
    {Kinds::MapExit, "map_exit", Map<MapExit>, 0xed545e75},
    {Kinds::FlagSetter, "flag_setter", Map<FlagSetter>, 0x380798c0},
    {Kinds::FlagWatcher, "flag_watcher", Map<FlagWatcher>, 0xd3e68dc5},
    {Kinds::ExplosionPoint, "explosion_point", Map<ExplosionPoint>, 0xf3c16750},
    {Kinds::FirePoint, "fire_point", Map<FirePoint>, 0x4b0e0629},
    {Kinds::SoundEmitter, "sound_emitter", Map<SoundEmitter>, 0x7e17d372},
    {Kinds::EffectBurst, "effect_burst", Map<EffectBurst>, 0x0848e236},
    {Kinds::LevelStart, "level_start", Map<LevelStart>, 0xa38051b1},
    {Kinds::Counter, "counter", Map<Counter>, 0x07790588},
    {Kinds::DamageVolume, "damage_volume", Map<DamageVolume>, 0x4a9dd745},
    {Kinds::KnockbackVolume, "knockback_volume", Map<KnockbackVolume>, 0xa6b5e989},
    {Kinds::BurningVolume, "burning_volume", Map<BurningVolume>, 0xada0dfd2},
    {Kinds::ItemGate, "item_gate", Map<ItemGate>, 0xdeded973},
    {Kinds::HandInVolume, "hand_in_volume", Map<HandInVolume>, 0x127fa451},
    {Kinds::RepeatingVolume, "repeating_volume", Map<RepeatingVolume>, 0x677d95c8},
    {Kinds::OneShotVolume, "one_shot_volume", Map<OneShotVolume>, 0xb95d80ad},
    {Kinds::PushVolume, "push_volume", Map<PushVolume>, 0xf4a58870},
    {Kinds::Relay, "relay", Map<Relay>, 0xea005235},
    {Kinds::LockOpener, "lock_opener", Map<LockOpener>, 0x09607cf0},
    {Kinds::Secret, "secret", Map<Secret>},
    {Kinds::WorldEntity, "world_entity", Map<WorldEntity>, 0x4e1a5eb6},
    {186, "cartridges", Item<ItemPickup>, 0xd6413109},
    {187, "bullets", Item<ItemPickup>, 0x4e612589},
    {188, "magazines", Item<ItemPickup>, 0x4aaa26ae},
    {189, "fuel", Item<ItemPickup>, 0x525d8067},
    {190, "grenades", Item<ItemPickup>, 0xd2a49d37},
    {191, "rockets", Item<ItemPickup>, 0x750e2bf9},
    {192, "shells", Item<ItemPickup>, 0xec9c24c3},
    {193, "leather_cap", Item<ItemPickup>, 0xeefc5afa},
    {194, "steel_helmet", Item<ItemPickup>, 0xa1c412e2},
    {195, "padded_vest", Item<ItemPickup>, 0xfdcf9401},
    {196, "steel_vest", Item<ItemPickup>, 0xd87f1409},
    {197, "padded_greaves", Item<ItemPickup>, 0x94da97ee},
    {198, "steel_greaves", Item<ItemPickup>, 0x1e31ad2e},
    {199, "field_surgery", Item<ItemPickup>, 0x9d2282c0},
    {200, "signet", Item<ItemPickup>, 0x226cb240},
    {201, "gold_bar", Item<ItemPickup>, 0xc997f341},
    {202, "cash_roll", Item<ItemPickup>, 0xe3d223c5},
    {203, "loose_change", Item<ItemPickup>, 0xbfdc0f3b},
    {204, "ledger", Item<ItemPickup>, 0x8cd74158},
    {205, "lamp", Item<ItemPickup>, 0xaa122c8d},
    {206, "first_aid", Item<ItemPickup>, 0x0ffae43b},
    {207, "bandage", Item<ItemPickup>, 0xea167ee6},
    {208, "telegram", Item<ItemPickup>, 0x91dff911},
    {209, "fuse", Item<ItemPickup>, 0x249908a9},
    {210, "ammunition_belt", Item<ItemPickup>, 0x16ef1386},
    {211, "passport", Item<ItemPickup>, 0xc58264b1},
    {212, "valve_handle", Item<ItemPickup>, 0x73855883},
    {213, "crank", Item<ItemPickup>, 0xe0605a9a},
    {214, "blueprint", Item<ItemPickup>, 0xd0f1893b},
    {215, "coil", Item<CoilPickup>, 0xf041687c},
    {216, "red_key", Item<ItemPickup>, 0xfbe6d183},
    {217, "blue_key", Item<ItemPickup>, 0xfce6d316},
    {218, "cellar_key", Item<ItemPickup>, 0xfde6d4a9},
    {219, "vault_key", Item<ItemPickup>, 0xfee6d63c},
    {220, "tower_key", Item<ItemPickup>, 0xffe6d7cf},
    {221, "gate_key", Item<ItemPickup>, 0x00e6d962},
    {222, "archive_key", Item<ItemPickup>, 0x01e6daf5},
    {223, "brass_key", Item<ItemPickup>, 0x02e6dc88},
    {224, "chapel_key", Item<ItemPickup>, 0x03e6de1b},
    {225, "harbour_key", Item<ItemPickup>, 0x3f5c1cc9},
    {226, "rocket_launcher", Item<ItemPickup>, 0x55b70ebd},
    {227, "pipe", Item<ItemPickup>, 0xa37202ca},
    {228, "knife", Item<ItemPickup>, 0xfaedaaee},
    {229, "flamethrower", Item<ItemPickup>, 0x61c997f4},
    {230, "grenade_launcher", Item<ItemPickup>, 0x3d518830},
    {231, "rifle", Item<ItemPickup>, 0xb5bd4590},
    {232, "pistol", Item<ItemPickup>, 0xc4131651},
    {233, "shotgun", Item<ItemPickup>, 0xb0087b10},
    {234, "quiet_pistol", Item<ItemPickup>, 0x4b39ced4},
    {235, "machine_pistol", Item<ItemPickup>, 0x2a226f02},
    {236, "rifle_drum", Item<ItemPickup>, 0xcb3d83c4},
    {237, "long_barrel", Item<ItemPickup>, 0x22a30b5f},
    {238, "quick_loader", Item<ItemPickup>, 0xfb307997},
    {239, "hair_trigger", Item<ItemPickup>, 0x7ae31de1},
    {Kinds::GoalSearch, "goal_search", Passing<GoalSearch>},
    {Kinds::LastWords, "last_words", RunTime<LastWords>},
    {Kinds::PointErrand, "point_errand", Passing<PointErrand>},
    {Kinds::QuarrelJoiner, "quarrel_joiner", RunTime<QuarrelJoiner>},
    {Kinds::Surprise, "surprise", RunTime<Surprise>},
    {Kinds::PlaceAside, "place_aside", RunTime<PlaceAside>},
    {Kinds::CoverPoint, "cover_point", RunTime<HuntMarker>},
    {Kinds::SentPoint, "sent_point", RunTime<HuntMarker>},
    {Kinds::Outlook, "outlook", RunTime<Outlook>},
    {Kinds::WaitMarker, "wait_marker", RunTime<WaitMarker>},
    {Kinds::DelayedUse, "delayed_use", RunTime<DelayedUse>},
    {Kinds::JournalSign, "journal_sign", Passing<JournalSign>},
    {Kinds::HomeMarker, "home_marker", Passing<HomeMarker>},
    {Kinds::PressGlow, "press_glow", Passing<AttachedPart>},
    {Kinds::LightBeamPart, "light_beam_part", Passing<AttachedPart>},
    {Kinds::VendingMachineGlass, "vending_machine_glass", Passing<AttachedPart>},
    {Kinds::WallPieceFrame, "wall_piece_frame", Passing<AttachedPart>},
    {Kinds::TorchFlame, "torch_flame", Passing<AttachedPart>},
    {Kinds::GasFlameGlow, "gas_flame_glow", Passing<AttachedPart>},
    {Kinds::SpawnedFish, "spawned_fish", Passing<SwimmingCreature>},
    {Kinds::SpawnedRat, "spawned_rat", Passing<WalkingCreature>},
    {Kinds::DoorTriggerField, "door_trigger_field", Passing<DoorTriggerField>},
    {Kinds::TurningTrainSound, "turning_train_sound", Passing<MoverSoundEmitter>},
    {263, ""},
    {Kinds::TrainSound, "train_sound", Passing<MoverSoundEmitter>},
    {265, ""},
    {266, ""},
    {Kinds::CallSounds, "call_sounds", Passing<CallSounds>},
    {Kinds::HitPartBox, "hit_part_box", RunTime<HitPartBox>},
    {Kinds::OvenRemains, "oven_remains", RunTime<AttachedPart>},
    {Kinds::Grenade, "grenade", RunTime<Grenade>},
    {Kinds::Shell, "shell", RunTime<Shell>},
    {Kinds::Charge, "charge", RunTime<Grenade>},
    {Kinds::Flame, "flame", Passing<Flame>},
    {Kinds::PilotRise, "pilot_rise", Passing<PilotRise>},
    {Kinds::DelayedGoal, "delayed_goal", Passing<DelayedGoal>},
    {Kinds::LeavingSteamer, "leaving_steamer", Map<Prop>},
    {277, ""},
    {Kinds::BreakSound, "break_sound", Passing<BreakSound>},
    {Kinds::ExplosionSound, "explosion_sound", Passing<ExplosionSound>},
    {Kinds::PropDebris, "prop_debris", Passing<DebrisPiece>},
    {Kinds::CrateDebris, "crate_debris", Passing<DebrisPiece>},
    {Kinds::UnlockSound, "unlock_sound", Passing<UnlockSound>},
    {Kinds::BodyChunk, "body_chunk", Passing<BodyChunk>},
    {Kinds::BodyPiece, "body_piece", Passing<BodyPiece>},
    {Kinds::DetachedPart, "detached_part", Passing<DetachedPart>},
    {Kinds::BodyFallSound, "body_fall_sound", Passing<BodyFallSound>},
    {Kinds::CalmingTimer, "calming_timer", Passing<CalmingTimer>},
    {288, ""},
    {289, ""},
    {290, ""},
    {291, ""},
    {292, ""},
    {Kinds::ScreenPart, "screen_part", Passing<ScreenPart>},
    {Kinds::LastPiece, "last_piece", Passing<LastPiece>},
    {Kinds::PistolCase, "pistol_case", Passing<EjectedCase>},
    {Kinds::GrenadeCase, "grenade_case", Passing<EjectedCase>},
    {Kinds::RifleCase, "rifle_case", Passing<EjectedCase>},
    {Kinds::ShotgunCase, "shotgun_case", Passing<EjectedCase>},
};

// An item without a row above needs none.
const std::vector<KindRow>& NewPickups() {
    static const std::vector<KindRow> rows = [] {
        std::vector<KindRow> made;
        for (const ItemDef& item : ItemTable::items)
            if (std::ranges::find(KindTable, item.name, &KindRow::name) == std::end(KindTable))
                made.push_back({Kinds::NewPickups + item.index, item.name, Item<ItemPickup>});
        return made;
    }();
    return rows;
}

template <class Rows, class Value, class Field> const KindRow* Find(const Rows& rows, const Value& value, Field field) {
    const auto row = std::ranges::find(rows, value, field);
    return row == std::end(rows) ? nullptr : &*row;
}

} // namespace

const KindRow* FindKind(int32_t kind) {
    constexpr int32_t first = KindTable[0].kind;
    bool exists = kind >= first && kind < first + static_cast<int32_t>(std::size(KindTable));
    return exists ? &KindTable[kind - first] : Find(NewPickups(), kind, &KindRow::kind);
}

const KindRow* FindKindByName(std::string_view name) {
    if (const KindRow* row = Find(KindTable, name, &KindRow::name)) return row;
    if (const KindRow* row = Find(NewPickups(), name, &KindRow::name)) return row;
    return Find(KindTable, StringSwitchHash::Compute(name), &KindRow::oldHash);
}
