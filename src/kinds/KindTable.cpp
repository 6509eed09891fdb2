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
#include "story/CallPoint.h"
#include "story/sequences/CameraPoint.h"
#include "story/sequences/ScriptedSequence.h"
#include "story/StandingFigures.h"
#include "story/StoryTimers.h"
#include "story/StoryVolumes.h"
#include "world/DelayedUse.h"
#include "world/sound/SoundMarkers.h"

#include <algorithm>
#include <array>
#include <type_traits>

namespace {

// Classes that serve several kinds take the kind first.
template <class T, class... Args> std::unique_ptr<Entity> Make(int32_t kind, Args&&... args) {
    if constexpr (std::is_constructible_v<T, int32_t, Args...>) return std::make_unique<T>(kind, args...);
    else return std::make_unique<T>(args...);
}

template <class T> std::unique_ptr<Entity> FromBlock(int32_t kind, const PairListMap& keys, SpawnKeyScratch& scratch) {
    return Make<T>(kind, keys, scratch);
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
template <class T> constexpr KindMakers MappedRunTime{.isKept = true, .fromBlock = FromBlock<T>, .plain = Plain<T>};
// What others make anew after a load, or what is over in a moment.
template <class T> constexpr KindMakers Passing{.plain = Plain<T>};

// Kinds without a class are never made: what they would do (keeping a sound in its place, greeting for the trader) the
// entities that they would belong to do themselves. Map texts are searched for by the hash of a name. The endings give
// each name the hash that its kind has always had.
constexpr KindRow KindTable[] = {
    {Kinds::PursuitLimit, "route_reset_volume_adpuxnh", Map<PursuitLimit>},
    {Kinds::PlainPoint, "plain_floor_point_cnysfj", Map<FloorPoint>},
    {Kinds::AlarmVolume, "group_alarm_volume_ada9znf", Map<AlarmVolume>},
    {Kinds::GuardPost, "guard_post_floor_b7vzcx", Map<FloorPoint>},
    {Kinds::LiftApproach, "lift_hand_over_c7t7id7", Map<LiftApproach>},
    {Kinds::RaiderPlace, "story_flag_0x4000_bmx4k8t", Map<StoryFlagVolume>},
    {Kinds::FirstMachine, "story_volume_needs_aswgxwn", Map<MissingItemVolume>},
    {Kinds::SecondMachine, "story_volume_needs_aswgxwm", Map<MissingItemVolume>},
    {Kinds::StoryPlace, "story_flag_0x10000000_eizpbh9", Map<StoryFlagVolume>},
    {Kinds::SecondPlainPoint, "plain_floor_point_rssjyv6", Map<FloorPoint>},
    {Kinds::AmbushVolume, "ambush_volume_c9igpjt", Map<AmbushVolume>},
    {Kinds::TouchRelay, "story_volume_relaying_bkn426n", Map<TouchRelay>},
    {Kinds::TerritoryBorder, "group_boundary_volume_ift6ke", Map<TerritoryBorder>},
    {Kinds::CoilPlace, "story_flag_0x40_hv2sa3q", Map<StoryFlagVolume>},
    {Kinds::ValvePlace, "story_flag_0x80_d2wjthh", Map<StoryFlagVolume>},
    {Kinds::Thug, "character_18_ef9cwks", Character<Thug>},
    {Kinds::Bystander, "character_19_a6p7knm", Map<Bystander>},
    {Kinds::Beast, "character_20_eu423d", Map<Beast>},
    {Kinds::Guard, "character_21_c3jcdej", Character<VariantGunner>},
    {Kinds::Bruiser, "character_22_bkjrjw6", Character<SidearmFighter>},
    {Kinds::Soldier, "character_23_gnx9qsg", Character<VariantGunner>},
    {Kinds::Scout, "character_24_dq6p9he", Character<SidearmFighter>},
    {Kinds::Trooper, "character_25_hpw5vy", Character<VariantGunner>},
    {Kinds::RainVolume, "line_effect_brush_56f7tu", Map<RainVolume>},
    {Kinds::VisitVolume, "story_trigger_brush_j2artcf", Map<VisitVolume>},
    {Kinds::PortalSwitch, "area_portal_switch_a7zuyfr", Map<PortalSwitch>},
    {Kinds::BreakableWall, "breakable_brush_x6n83d", Map<BreakableWall>},
    {Kinds::RotatingBrush, "rotating_brush_fqyxc8", Map<RotatingBrush>},
    {Kinds::RepeatingTimer, "repeating_timer_bkjbb36", Map<RepeatingTimer>},
    {Kinds::SwitchableWall, "switchable_wall_abmkiav", Map<SwitchableWall>},
    {Kinds::WallSwitch, "sliding_switch_ifdy6s", Map<WallSwitch>},
    {Kinds::SlidingDoor, "sliding_door_a5rhdp7", Map<SlidingDoor>},
    {Kinds::TurningDoor, "rotating_door_tzrdjx", Map<TurningDoor>},
    {Kinds::Lift, "path_mover_ciafbve", Map<Lift>},
    {Kinds::Train, "waypoint_brush_mover_ggaczxj", Map<Train>},
    {Kinds::SlidingBridge, "sliding_brush_no_cxpe7bm", Map<SlidingBridge>},
    {Kinds::TurningTrain, "turning_waypoint_brush_mv8kcsy", Map<TurningTrain>},
    {Kinds::CompanionSpot, "companion_arrival_marker_bwwdum6", Map<MapMarker>},
    {Kinds::PlayerStart, "player_start_point_cj8bjf4", Map<PlayerStart>},
    {Kinds::ThirdPlainPoint, "plain_point_marker_cgyp5q9", Map<MapMarker>},
    {Kinds::LabelledPoint, "labelled_point_as3br5q", Map<LabelledPoint>},
    {Kinds::RealLight, "light_point_ek2mzak", Map<MapLight>},
    {Kinds::Light, "light", Map<MapLight>},
    {Kinds::Fixture, "light_fixture_with_fae35kw", Map<MapLight>},
    {Kinds::Chandelier, "light_fixture_with_a6jvq8x", Map<MapLight>},
    {Kinds::Lantern, "light_fixture_with_5m9hn9", Map<MapLight>},
    {Kinds::LightPanel, "light_fixture_with_gi92i2a", Map<MapLight>},
    {Kinds::Candle, "light_fixture_with_hqa3en", Map<MapLight>},
    {Kinds::Glow, "ambient_emitter_bmf2vqt", Map<MapLight>},
    {Kinds::FlameSmall, "glow_emitter_7cdsp3", Map<GlowPoint>},
    {Kinds::FlameLarge, "glow_emitter_jr3ftm", Map<GlowPoint>},
    {Kinds::OpenFlame, "glow_emitter_jpupdpf", Map<GlowPoint>},
    {Kinds::StandingFigure, "character_standing_spot_babuefd", Map<StandingFigure>},
    {Kinds::BellSpot, "standing_spot_with_qhk7wf", Map<BellSpot>},
    {Kinds::ForemanSpot, "standing_spot_with_bahbpza", Map<ForemanSpot>},
    {Kinds::MeetingHome, "character_standing_spot_d9gmwwr", Map<FloorPoint>},
    {Kinds::StoryTouchVolume, "story_touch_volume_8kp25v", Map<StoryTouchVolume>},
    {Kinds::Shelter, "character_standing_spot_ivzwpx", Map<FloorPoint>},
    {Kinds::LoneShelter, "character_standing_spot_mdugwtf", Map<FloorPoint>},
    {Kinds::Film, "camera_sequence_controller_rfxzgd", Map<ScriptedSequence>},
    {Kinds::CameraPoint, "camera_point_cmb4car", Map<CameraPoint>},
    {Kinds::WaitingFilm, "use_started_camera_i9vwg3", Map<ScriptedSequence>},
    {Kinds::CallPoint, "timed_call_point_ks6zk5", Map<CallPoint>},
    {Kinds::PatrolPoint, "own_route_route_a8fbdm4", Map<RoutePoint>},
    {Kinds::WalkPoint, "scripted_route_point_tcnfnj", Map<RoutePoint>},
    {Kinds::Vendor, "vendor_kmvjv3c", Map<Vendor>},
    {Kinds::Chest, "breakable_prop_holding_cqp67v8", Map<Chest>},
    {Kinds::Motor, "static_solid_model_cgym7t3", Map<Prop>},
    {Kinds::MotorLarge, "static_solid_model_cgym7t2", Map<Prop>},
    {Kinds::MelonBox, "static_solid_model_hbrhvrb", Map<Prop>},
    {Kinds::MelonBin, "static_solid_model_nvub25z", Map<Prop>},
    {Kinds::FloorLantern, "prop_dropping_to_dksyxy", Map<Prop>},
    {Kinds::Locker, "static_solid_model_bmfu8uj", Map<Prop>},
    {Kinds::FilingCabinet, "static_solid_model_e5cjj3u", Map<Prop>},
    {Kinds::CrateSmall, "breakable_crate_pushable_bxn3ack", Map<Crate>},
    {Kinds::Crate, "breakable_crate_pushable_bxn3ang", Map<Crate>},
    {Kinds::CrateLarge, "breakable_crate_fixed_rmwdmn", Map<Crate>},
    {Kinds::Explosive, "fixed_explosive_object_nymf3v5", Map<ExplosiveProp>},
    {Kinds::GasBottle, "fixed_explosive_object_hxvirn8", Map<ExplosiveProp>},
    {Kinds::SpinningVane, "animated_debris_burst_aew93nn", Map<BurstingProp>},
    {Kinds::Bin, "static_solid_model_cxatw9t", Map<Prop>},
    {Kinds::Pallet, "static_solid_model_afd9v4t", Map<Prop>},
    {Kinds::Bench, "static_non_solid_ei78dd4", Map<Prop>},
    {Kinds::MusicBox, "looping_animated_prop_avu6st4", Map<Prop>},
    {Kinds::TrinketBox, "small_debris_burst_cvgb26z", Map<BurstingProp>},
    {Kinds::Radio, "debris_burst_prop_b4h4psn", Map<BurstingProp>},
    {Kinds::WalkingCreature, "small_walking_creature_e2qhuc4", Map<WalkingCreature>},
    {Kinds::RatHole, "walking_creature_spawner_n43gggh", Map<CreatureSpawner>},
    {Kinds::RatMarker, "creature_spawn_marker_sarr3t", Map<MapMarker>},
    {Kinds::RunningMachine, "large_bursting_animated_v4erxs", Map<RunningMachine>},
    {Kinds::Clutter, "static_non_solid_beinsfq", Map<Prop>},
    {Kinds::PalletSmall, "static_non_solid_aiium9u", Map<Prop>},
    {Kinds::Rug, "static_non_solid_efg6a5x", Map<Prop>},
    {Kinds::PipePiece, "static_non_solid_gr2grb2", Map<Prop>},
    {Kinds::Manhole, "static_non_solid_axqjca", Map<Prop>},
    {Kinds::Barrel, "pushable_breakable_object_b4t8ipn", Map<PushableProp>},
    {Kinds::TopplingProp, "toppling_breakable_object_hzbgxnv", Map<TopplingProp>},
    {Kinds::Rubble, "static_non_solid_nqpjpf", Map<Prop>},
    {Kinds::Papers, "static_non_solid_h9vptbe", Map<Prop>},
    {Kinds::Planks, "static_non_solid_n6vk4m", Map<Prop>},
    {Kinds::FuseBox, "static_solid_model_hh8fqyb", Map<Prop>},
    {Kinds::PlankWall, "hidden_prop_appears_auhca4s", Map<Prop>},
    {Kinds::Pillow, "static_one_model_snejjs", Map<Prop>},
    {Kinds::FallingStall, "use_started_animated_enid6d4", Map<Prop>},
    {Kinds::TumblingCrates, "use_started_animated_xacfkb", Map<Prop>},
    {Kinds::FallingBookcase, "use_started_animated_xacfka", Map<Prop>},
    {Kinds::GlassCaseLong, "use_started_animated_dqvmjsh", Map<Prop>},
    {Kinds::ShopWindow, "use_started_animated_dqvmjsk", Map<Prop>},
    {Kinds::GlassCaseWide, "use_started_animated_dqvmjsj", Map<Prop>},
    {Kinds::GlassCase, "use_started_animated_dqvmjsm", Map<Prop>},
    {Kinds::GlassCaseTall, "use_started_animated_fmk7f4h", Map<Prop>},
    {Kinds::Press, "looping_animated_prop_fzkzcr2", Map<Prop>},
    {Kinds::Hydrant, "static_solid_prop_rhxt7sn", Map<Prop>},
    {Kinds::Boiler, "looping_animated_prop_arzjqty", Map<Prop>},
    {Kinds::Generator, "static_solid_prop_ecde4fv", Map<Prop>},
    {Kinds::DishMast, "use_started_animated_dhu5mp4", Map<Prop>},
    {Kinds::Car, "static_solid_prop_b2awtnc", Map<Prop>},
    {Kinds::HangingSign, "looping_animated_prop_bu7c2tc", Map<Prop>},
    {Kinds::LowTable, "breakable_prop_may_ciipcmx", Map<CrumblingProp>},
    {Kinds::Trunk, "breakable_prop_may_xjue2z", Map<CrumblingProp>},
    {Kinds::MarketStall, "breakable_prop_may_czhvp6y", Map<CrumblingProp>},
    {Kinds::SwayingBars, "looping_animated_prop_f333hdw", Map<Prop>},
    {Kinds::Workbench, "static_solid_prop_bjaq2ak", Map<Prop>},
    {Kinds::RisingStatue, "use_started_animated_g69vpu3", Map<Prop>},
    {Kinds::LightBeam, "turning_translucent_prop_crxu58p", Map<LightBeam>},
    {Kinds::Telephone, "static_solid_prop_d44fahg", Map<Prop>},
    {Kinds::VendingMachine, "use_started_animated_fg2g5a7", Map<Prop>},
    {Kinds::WallFan, "animated_wall_panel_ax7z5pq", Map<Prop>},
    {Kinds::WallPiece, "use_started_wall_aw48m9n", Map<Prop>},
    {Kinds::NeonSign, "static_wall_plaque_bbxnyhv", Map<Prop>},
    {Kinds::Cupboard, "pushable_object_undamageable_e26jkzy", Map<PushableProp>},
    {Kinds::Trolley, "pushable_breakable_object_bvunw5q", Map<PushableProp>},
    {Kinds::FishSchool, "swimming_creature_spawner_dv3wzbm", Map<CreatureSpawner>},
    {Kinds::FishMarker, "swimmer_spawn_point_izqyd4b", Map<MapMarker>},
    {Kinds::SwimmingCreature, "small_swimming_creature_y8gujr", Map<SwimmingCreature>},
    {Kinds::Table, "shattering_model_prop_ranjcwy", Map<ShatteringProp>},
    {Kinds::Wardrobe, "shattering_model_prop_aygdnh2", Map<ShatteringProp>},
    {Kinds::Chair, "shattering_model_prop_cp7w5cn", Map<ShatteringProp>},
    {Kinds::Sack, "shattering_model_prop_cp7w5cm", Map<ShatteringProp>},
    {Kinds::FallingCage, "triggered_animation_holds_h2mntkd", Map<Prop>},
    {Kinds::LogPile, "triggered_animation_holds_h2mntkg", Map<Prop>},
    {Kinds::Typewriter, "static_solid_model_cr58qkz", Map<Prop>},
    {Kinds::Lever, "triggered_animation_replays_gq7yaq", Map<Prop>},
    {Kinds::Gulls, "triggered_animation_removes_gem854j", Map<Prop>},
    {Kinds::Aeroplane, "triggered_animation_removes_a2xif69", Map<Prop>},
    {Kinds::Balloon, "triggered_animation_removes_cg4jnf8", Map<Prop>},
    {Kinds::Airship, "triggered_animation_removes_gqiyzbd", Map<Prop>},
    {Kinds::SkyRocket, "triggered_animation_removes_i392gzz", Map<Prop>},
    {Kinds::WallBell, "triggered_animation_loops_3s8gs4", Map<Prop>},
    {Kinds::SkyLantern, "triggered_animation_removes_rnk9m7i", Map<Prop>},
    {Kinds::PassingTrain, "triggered_animation_removes_dbzb7cn", Map<Prop>},
    {Kinds::SailingBoat, "triggered_animation_removes_d8vxzcn", Map<Prop>},
    {Kinds::BigBox, "breakable_prop_may_ejfbeyn", Map<CrumblingProp>},
    {Kinds::WallTorch, "static_prop_with_c5shcxd", Map<Prop>},
    {Kinds::Curtain, "static_solid_model_bhdtvdr", Map<Prop>},
    {Kinds::GasFlame, "static_prop_with_fhuj7w", Map<Prop>},
    {Kinds::SilentSide, "story_side_trigger_2geht4", Map<SilentSide>},
    {Kinds::ShotWatcher, "story_flag_watcher_ax2g2vu", Map<ShotWatcher>},
    {Kinds::SmokeSmall, "repeating_effect_emitter_grduyd5", Map<SmokeEmitter>},
    {Kinds::SmokeThick, "repeating_effect_emitter_aws4dvw", Map<SmokeEmitter>},
    {Kinds::SmokeLarge, "repeating_effect_emitter_nrv8sxh", Map<SmokeEmitter>},
    {Kinds::Smoke, "repeating_effect_emitter_bv4jk8x", Map<SmokeEmitter>},
    {Kinds::MapExit, "map_exit_bpkre8", Map<MapExit>},
    {Kinds::UnitFlagSetter, "map_unit_flag_dedi6i9", Map<UnitFlagSetter>},
    {Kinds::UnitFlagWatcher, "map_unit_flag_advpw6m", Map<UnitFlagWatcher>},
    {Kinds::ExplosionPoint, "explosion_point_ef8h36", Map<ExplosionPoint>},
    {Kinds::FirePoint, "glow_burst_emitter_byzzh58", Map<FirePoint>},
    {Kinds::SoundEmitter, "sound_emitter_aer75hd", Map<SoundEmitter>},
    {Kinds::EffectBurst, "effect_burst_baranxf", Map<EffectBurst>},
    {Kinds::LevelStartTrigger, "fires_targets_at_a9gmyxv", Map<LevelStartTrigger>},
    {Kinds::UseCounter, "use_counter_b7ku638", Map<UseCounter>},
    {Kinds::DamageVolume, "hurt_volume_cihxcuc", Map<DamageVolume>},
    {Kinds::KnockbackVolume, "hurt_volume_with_edmfcbq", Map<KnockbackVolume>},
    {Kinds::BurningVolume, "hurt_volume_6bdi32", Map<BurningVolume>},
    {Kinds::ItemGate, "item_key_gate_a4m4zu5", Map<ItemGate>},
    {Kinds::HandInVolume, "story_hand_in_apq3jar", Map<HandInVolume>},
    {Kinds::RepeatingVolume, "repeatable_trigger_volume_bvkcunx", Map<RepeatingVolume>},
    {Kinds::OneShotVolume, "one_shot_trigger_gwqkx6k", Map<OneShotVolume>},
    {Kinds::PushVolume, "push_volume_fd5846t", Map<PushVolume>},
    {Kinds::UseRelay, "use_relay_axw7px7", Map<UseRelay>},
    {Kinds::LockOpener, "lock_opener_artispj", Map<LockOpener>},
    {Kinds::SecretVolume, "secret", Map<SecretVolume>},
    {Kinds::WorldEntity, "world_entity_dts7g2e", Map<WorldEntity>},
    {186, "ammo_1_ic2zc2r", Item<ItemPickup>},
    {187, "ammo_2_gkhc65", Item<ItemPickup>},
    {188, "ammo_3_e9y83ca", Item<ItemPickup>},
    {189, "ammo_4_nfrr8n", Item<ItemPickup>},
    {190, "ammo_5_b5ufab8", Item<ItemPickup>},
    {191, "ammo_6_m6mi23", Item<ItemPickup>},
    {192, "ammo_7_ddqjcrq", Item<ItemPickup>},
    {193, "armour_8_cimvqsb", Item<ItemPickup>},
    {194, "armour_9_a4v77r7", Item<ItemPickup>},
    {195, "armour_10_qfimek6", Item<ItemPickup>},
    {196, "armour_11_pfq33qt", Item<ItemPickup>},
    {197, "armour_12_cmcfcq5", Item<ItemPickup>},
    {198, "armour_13_ciuvpc7", Item<ItemPickup>},
    {199, "item_14_fq4nzcs", Item<ItemPickup>},
    {200, "key_item_15_ndfzd8p", Item<ItemPickup>},
    {201, "item_16_me5rji", Item<ItemPickup>},
    {202, "item_17_bujpc6a", Item<ItemPickup>},
    {203, "key_item_18_efumjar", Item<ItemPickup>},
    {204, "key_item_19_bdt5udf", Item<ItemPickup>},
    {205, "key_item_20_x9s2je", Item<ItemPickup>},
    {206, "item_21_f7kujs2", Item<ItemPickup>},
    {207, "item_22_cq6n6xd", Item<ItemPickup>},
    {208, "key_item_23_agp3gff", Item<ItemPickup>},
    {209, "key_item_24_desjstd", Item<ItemPickup>},
    {210, "key_item_25_a9dsgsh", Item<ItemPickup>},
    {211, "key_item_26_cw5365t", Item<ItemPickup>},
    {212, "key_item_27_cjf3pxj", Item<ItemPickup>},
    {213, "key_item_28_csrj5xk", Item<ItemPickup>},
    {214, "key_item_29_f3a62bv", Item<ItemPickup>},
    {215, "key_item_30_w4qsxv", Item<CoilPickup>},
    {216, "key_item_31_awdiusz", Item<ItemPickup>},
    {217, "key_item_32_c9e8gud", Item<ItemPickup>},
    {218, "key_item_33_cmjndvk", Item<ItemPickup>},
    {219, "key_item_34_2sx338", Item<ItemPickup>},
    {220, "key_item_35_b4dx27t", Item<ItemPickup>},
    {221, "key_item_36_wcfihf", Item<ItemPickup>},
    {222, "key_item_37_f3iw8xf", Item<ItemPickup>},
    {223, "key_item_38_fgjnskt", Item<ItemPickup>},
    {224, "key_item_39_bdwqjn7", Item<ItemPickup>},
    {225, "key_item_40_y32qtd", Item<ItemPickup>},
    {226, "weapon_49_ajcm4bp", Item<ItemPickup>},
    {227, "weapon_41_aurvxgw", Item<ItemPickup>},
    {228, "weapon_42_gen32pz", Item<ItemPickup>},
    {229, "weapon_50_gbfnci5", Item<ItemPickup>},
    {230, "weapon_48_dhacatn", Item<ItemPickup>},
    {231, "weapon_47_aw5fi5u", Item<ItemPickup>},
    {232, "weapon_43_cvh4haa", Item<ItemPickup>},
    {233, "weapon_45_4nm2hm", Item<ItemPickup>},
    {234, "weapon_44_c488t93", Item<ItemPickup>},
    {235, "weapon_46_x8sxb6", Item<ItemPickup>},
    {236, "item_51_hqiq2hq", Item<ItemPickup>},
    {237, "item_52_era7gyk", Item<ItemPickup>},
    {238, "item_53_cgruxie", Item<ItemPickup>},
    {239, "item_54_udrihf", Item<ItemPickup>},
    {Kinds::GoalSearch, "", Passing<GoalSearch>},
    {Kinds::LastWords, "", RunTime<LastWords>},
    {Kinds::PointErrand, "", Passing<PointErrand>},
    {Kinds::QuarrelJoiner, "", RunTime<QuarrelJoiner>},
    {Kinds::Surprise, "", RunTime<Surprise>},
    {Kinds::PlaceAside, "", RunTime<PlaceAside>},
    {Kinds::CoverPoint, "", RunTime<HuntMarker>},
    {Kinds::SentPoint, "", RunTime<HuntMarker>},
    {Kinds::Outlook, "", RunTime<Outlook>},
    {Kinds::WaitMarker, "", RunTime<WaitMarker>},
    {Kinds::DelayedUse, "", RunTime<DelayedUse>},
    {Kinds::JournalSign, "", Passing<JournalSign>},
    {Kinds::HomeMarker, "", Passing<HomeMarker>},
    {Kinds::PressGlow, "", Passing<AttachedPart>},
    {Kinds::LightBeamPart, "", Passing<AttachedPart>},
    {Kinds::VendingMachineGlass, "", Passing<AttachedPart>},
    {Kinds::WallPieceFrame, "", Passing<AttachedPart>},
    {Kinds::TorchFlame, "", Passing<AttachedPart>},
    {Kinds::GasFlameGlow, "", Passing<AttachedPart>},
    {Kinds::SpawnedFish, "", Passing<SwimmingCreature>},
    {Kinds::SpawnedRat, "", Passing<WalkingCreature>},
    {Kinds::DoorTriggerField, "", Passing<DoorTriggerField>},
    {Kinds::TurningTrainSound, "", Passing<MoverSoundEmitter>},
    {263, ""},
    {Kinds::TrainSound, "", Passing<MoverSoundEmitter>},
    {265, ""},
    {266, ""},
    {Kinds::CallSounds, "", Passing<CallSounds>},
    {Kinds::HitPartBox, "", RunTime<HitPartBox>},
    {Kinds::MachineRemains, "", RunTime<AttachedPart>},
    {Kinds::Grenade, "", RunTime<Grenade>},
    {Kinds::Shell, "", RunTime<Shell>},
    {Kinds::Charge, "", RunTime<Grenade>},
    {Kinds::Flame, "", Passing<Flame>},
    {Kinds::PilotRise, "", Passing<PilotRise>},
    {Kinds::DelayedGoal, "", Passing<DelayedGoal>},
    {Kinds::AmberScene, "", Passing<AmberScene>},
    {277, ""},
    {Kinds::BreakSound, "", Passing<BreakSound>},
    {Kinds::ExplosionSound, "", Passing<ExplosionSound>},
    {Kinds::PropDebris, "", Passing<DebrisPiece>},
    {Kinds::CrateDebris, "", Passing<DebrisPiece>},
    {Kinds::UnlockSound, "", Passing<UnlockSound>},
    {Kinds::BodyChunk, "", Passing<BodyChunk>},
    {Kinds::BodyPiece, "", Passing<BodyPiece>},
    {Kinds::DetachedPart, "", Passing<DetachedPart>},
    {Kinds::BodyFallSound, "", Passing<BodyFallSound>},
    {Kinds::CalmingTimer, "", Passing<CalmingTimer>},
    {288, ""},
    {289, ""},
    {290, ""},
    {291, ""},
    {292, ""},
    {Kinds::ScreenPart, "", Passing<ScreenPart>},
    {Kinds::LastPiece, "", Passing<LastPiece>},
    {Kinds::PistolCase, "", Passing<EjectedCase>},
    {Kinds::GrenadeCase, "", Passing<EjectedCase>},
    {Kinds::RifleCase, "", Passing<EjectedCase>},
    {Kinds::ShotgunCase, "", Passing<EjectedCase>},
};

constexpr auto ClassNameHashes = [] {
    std::array<uint32_t, std::size(KindTable)> hashes{};
    for (size_t i = 0; i < hashes.size(); ++i)
        hashes[i] = KindTable[i].className.empty() ? 0 : StringSwitchHash::Compute(KindTable[i].className);
    return hashes;
}();

} // namespace

const KindRow* FindKind(int32_t kind) {
    constexpr int32_t first = KindTable[0].kind;
    bool exists = kind >= first && kind < first + static_cast<int32_t>(std::size(KindTable));
    return exists ? &KindTable[kind - first] : nullptr;
}

const KindRow* FindKindByClassName(std::string_view className) {
    auto found = std::find(ClassNameHashes.begin(), ClassNameHashes.end(), StringSwitchHash::Compute(className));
    return found == ClassNameHashes.end() ? nullptr : &KindTable[found - ClassNameHashes.begin()];
}
