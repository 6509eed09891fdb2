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
// entities that they would belong to do themselves.
constexpr KindRow KindTable[] = {
    {3, "route_reset_volume_adpuxnh", Map<PursuitLimit>},
    {4, "plain_floor_point_cnysfj", Map<FloorPoint>},
    {5, "group_alarm_volume_ada9znf", Map<AlarmVolume>},
    {6, "guard_post_floor_b7vzcx", Map<FloorPoint>},
    {7, "lift_hand_over_c7t7id7", Map<LiftApproach>},
    {8, "story_flag_0x4000_bmx4k8t", Map<StoryFlagVolume>},
    {9, "story_volume_needs_aswgxwn", Map<MissingItemVolume>},
    {10, "story_volume_needs_aswgxwm", Map<MissingItemVolume>},
    {11, "story_flag_0x10000000_eizpbh9", Map<StoryFlagVolume>},
    {12, "plain_floor_point_rssjyv6", Map<FloorPoint>},
    {13, "ambush_volume_c9igpjt", Map<AmbushVolume>},
    {14, "story_volume_relaying_bkn426n", Map<TouchRelay>},
    {15, "group_boundary_volume_ift6ke", Map<TerritoryBorder>},
    {16, "story_flag_0x40_hv2sa3q", Map<StoryFlagVolume>},
    {17, "story_flag_0x80_d2wjthh", Map<StoryFlagVolume>},
    {18, "character_18_ef9cwks", Character<Thug>},
    {19, "character_19_a6p7knm", Map<Bystander>},
    {20, "character_20_eu423d", Map<Beast>},
    {21, "character_21_c3jcdej", Character<VariantGunner>},
    {22, "character_22_bkjrjw6", Character<SidearmFighter>},
    {23, "character_23_gnx9qsg", Character<VariantGunner>},
    {24, "character_24_dq6p9he", Character<SidearmFighter>},
    {25, "character_25_hpw5vy", Character<VariantGunner>},
    {26, "line_effect_brush_56f7tu", Map<RainVolume>},
    {27, "story_trigger_brush_j2artcf", Map<VisitVolume>},
    {28, "area_portal_switch_a7zuyfr", Map<PortalSwitch>},
    {29, "breakable_brush_x6n83d", Map<BreakableWall>},
    {30, "rotating_brush_fqyxc8", Map<RotatingBrush>},
    {31, "repeating_timer_bkjbb36", Map<RepeatingTimer>},
    {32, "switchable_wall_abmkiav", Map<SwitchableWall>},
    {33, "sliding_switch_ifdy6s", Map<WallSwitch>},
    {34, "sliding_door_a5rhdp7", Map<SlidingDoor>},
    {35, "rotating_door_tzrdjx", Map<TurningDoor>},
    {36, "path_mover_ciafbve", Map<Lift>},
    {37, "waypoint_brush_mover_ggaczxj", Map<Train>},
    {38, "sliding_brush_no_cxpe7bm", Map<SlidingBridge>},
    {39, "turning_waypoint_brush_mv8kcsy", Map<TurningTrain>},
    {40, "companion_arrival_marker_bwwdum6", Map<MapMarker>},
    {41, "player_start_point_cj8bjf4", Map<PlayerStart>},
    {42, "plain_point_marker_cgyp5q9", Map<MapMarker>},
    {43, "labelled_point_as3br5q", Map<LabelledPoint>},
    {44, "light_point_ek2mzak", Map<MapLight>},
    {45, "light", Map<MapLight>},
    {46, "light_fixture_with_fae35kw", Map<MapLight>},
    {47, "light_fixture_with_a6jvq8x", Map<MapLight>},
    {48, "light_fixture_with_5m9hn9", Map<MapLight>},
    {49, "light_fixture_with_gi92i2a", Map<MapLight>},
    {50, "light_fixture_with_hqa3en", Map<MapLight>},
    {51, "ambient_emitter_bmf2vqt", Map<MapLight>},
    {52, "glow_emitter_7cdsp3", Map<GlowPoint>},
    {53, "glow_emitter_jr3ftm", Map<GlowPoint>},
    {54, "glow_emitter_jpupdpf", Map<GlowPoint>},
    {55, "character_standing_spot_babuefd", Map<StandingFigure>},
    {56, "standing_spot_with_qhk7wf", Map<BellSpot>},
    {57, "standing_spot_with_bahbpza", Map<ForemanSpot>},
    {58, "character_standing_spot_d9gmwwr", Map<FloorPoint>},
    {59, "story_touch_volume_8kp25v", Map<StoryTouchVolume>},
    {60, "character_standing_spot_ivzwpx", Map<FloorPoint>},
    {61, "character_standing_spot_mdugwtf", Map<FloorPoint>},
    {62, "camera_sequence_controller_rfxzgd", Map<ScriptedSequence>},
    {63, "camera_point_cmb4car", Map<CameraPoint>},
    {64, "use_started_camera_i9vwg3", Map<ScriptedSequence>},
    {65, "timed_call_point_ks6zk5", Map<CallPoint>},
    {66, "own_route_route_a8fbdm4", Map<RoutePoint>},
    {67, "scripted_route_point_tcnfnj", Map<RoutePoint>},
    {68, "vendor_kmvjv3c", Map<Vendor>},
    {69, "breakable_prop_holding_cqp67v8", Map<Chest>},
    {70, "static_solid_model_cgym7t3", Map<Prop>},
    {71, "static_solid_model_cgym7t2", Map<Prop>},
    {72, "static_solid_model_hbrhvrb", Map<Prop>},
    {73, "static_solid_model_nvub25z", Map<Prop>},
    {74, "prop_dropping_to_dksyxy", Map<Prop>},
    {75, "static_solid_model_bmfu8uj", Map<Prop>},
    {76, "static_solid_model_e5cjj3u", Map<Prop>},
    {77, "breakable_crate_pushable_bxn3ack", Map<Crate>},
    {78, "breakable_crate_pushable_bxn3ang", Map<Crate>},
    {79, "breakable_crate_fixed_rmwdmn", Map<Crate>},
    {80, "fixed_explosive_object_nymf3v5", Map<ExplosiveProp>},
    {81, "fixed_explosive_object_hxvirn8", Map<ExplosiveProp>},
    {82, "animated_debris_burst_aew93nn", Map<BurstingProp>},
    {83, "static_solid_model_cxatw9t", Map<Prop>},
    {84, "static_solid_model_afd9v4t", Map<Prop>},
    {85, "static_non_solid_ei78dd4", Map<Prop>},
    {86, "looping_animated_prop_avu6st4", Map<Prop>},
    {87, "small_debris_burst_cvgb26z", Map<BurstingProp>},
    {88, "debris_burst_prop_b4h4psn", Map<BurstingProp>},
    {89, "small_walking_creature_e2qhuc4", Map<WalkingCreature>},
    {90, "walking_creature_spawner_n43gggh", Map<CreatureSpawner>},
    {91, "creature_spawn_marker_sarr3t", Map<MapMarker>},
    {92, "large_bursting_animated_v4erxs", Map<RunningMachine>},
    {93, "static_non_solid_beinsfq", Map<Prop>},
    {94, "static_non_solid_aiium9u", Map<Prop>},
    {95, "static_non_solid_efg6a5x", Map<Prop>},
    {96, "static_non_solid_gr2grb2", Map<Prop>},
    {97, "static_non_solid_axqjca", Map<Prop>},
    {98, "pushable_breakable_object_b4t8ipn", Map<PushableProp>},
    {99, "toppling_breakable_object_hzbgxnv", Map<TopplingProp>},
    {100, "static_non_solid_nqpjpf", Map<Prop>},
    {101, "static_non_solid_h9vptbe", Map<Prop>},
    {102, "static_non_solid_n6vk4m", Map<Prop>},
    {103, "static_solid_model_hh8fqyb", Map<Prop>},
    {104, "hidden_prop_appears_auhca4s", Map<Prop>},
    {105, "static_one_model_snejjs", Map<Prop>},
    {106, "use_started_animated_enid6d4", Map<Prop>},
    {107, "use_started_animated_xacfkb", Map<Prop>},
    {108, "use_started_animated_xacfka", Map<Prop>},
    {109, "use_started_animated_dqvmjsh", Map<Prop>},
    {110, "use_started_animated_dqvmjsk", Map<Prop>},
    {111, "use_started_animated_dqvmjsj", Map<Prop>},
    {112, "use_started_animated_dqvmjsm", Map<Prop>},
    {113, "use_started_animated_fmk7f4h", Map<Prop>},
    {114, "looping_animated_prop_fzkzcr2", Map<Prop>},
    {115, "static_solid_prop_rhxt7sn", Map<Prop>},
    {116, "looping_animated_prop_arzjqty", Map<Prop>},
    {117, "static_solid_prop_ecde4fv", Map<Prop>},
    {118, "use_started_animated_dhu5mp4", Map<Prop>},
    {119, "static_solid_prop_b2awtnc", Map<Prop>},
    {120, "looping_animated_prop_bu7c2tc", Map<Prop>},
    {121, "breakable_prop_may_ciipcmx", Map<CrumblingProp>},
    {122, "breakable_prop_may_xjue2z", Map<CrumblingProp>},
    {123, "breakable_prop_may_czhvp6y", Map<CrumblingProp>},
    {124, "looping_animated_prop_f333hdw", Map<Prop>},
    {125, "static_solid_prop_bjaq2ak", Map<Prop>},
    {126, "use_started_animated_g69vpu3", Map<Prop>},
    {127, "turning_translucent_prop_crxu58p", Map<LightBeam>},
    {128, "static_solid_prop_d44fahg", Map<Prop>},
    {129, "use_started_animated_fg2g5a7", Map<Prop>},
    {130, "animated_wall_panel_ax7z5pq", Map<Prop>},
    {131, "use_started_wall_aw48m9n", Map<Prop>},
    {132, "static_wall_plaque_bbxnyhv", Map<Prop>},
    {133, "pushable_object_undamageable_e26jkzy", Map<PushableProp>},
    {134, "pushable_breakable_object_bvunw5q", Map<PushableProp>},
    {135, "swimming_creature_spawner_dv3wzbm", Map<CreatureSpawner>},
    {136, "swimmer_spawn_point_izqyd4b", Map<MapMarker>},
    {137, "small_swimming_creature_y8gujr", Map<SwimmingCreature>},
    {138, "shattering_model_prop_ranjcwy", Map<ShatteringProp>},
    {139, "shattering_model_prop_aygdnh2", Map<ShatteringProp>},
    {140, "shattering_model_prop_cp7w5cn", Map<ShatteringProp>},
    {141, "shattering_model_prop_cp7w5cm", Map<ShatteringProp>},
    {142, "triggered_animation_holds_h2mntkd", Map<Prop>},
    {143, "triggered_animation_holds_h2mntkg", Map<Prop>},
    {144, "static_solid_model_cr58qkz", Map<Prop>},
    {145, "triggered_animation_replays_gq7yaq", Map<Prop>},
    {146, "triggered_animation_removes_gem854j", Map<Prop>},
    {147, "triggered_animation_removes_a2xif69", Map<Prop>},
    {148, "triggered_animation_removes_cg4jnf8", Map<Prop>},
    {149, "triggered_animation_removes_gqiyzbd", Map<Prop>},
    {150, "triggered_animation_removes_i392gzz", Map<Prop>},
    {151, "triggered_animation_loops_3s8gs4", Map<Prop>},
    {152, "triggered_animation_removes_rnk9m7i", Map<Prop>},
    {153, "triggered_animation_removes_dbzb7cn", Map<Prop>},
    {154, "triggered_animation_removes_d8vxzcn", Map<Prop>},
    {155, "breakable_prop_may_ejfbeyn", Map<CrumblingProp>},
    {156, "static_prop_with_c5shcxd", Map<Prop>},
    {157, "static_solid_model_bhdtvdr", Map<Prop>},
    {158, "static_prop_with_fhuj7w", Map<Prop>},
    {159, "story_side_trigger_2geht4", Map<SilentSide>},
    {160, "story_flag_watcher_ax2g2vu", Map<ShotWatcher>},
    {161, "repeating_effect_emitter_grduyd5", Map<SmokeEmitter>},
    {162, "repeating_effect_emitter_aws4dvw", Map<SmokeEmitter>},
    {163, "repeating_effect_emitter_nrv8sxh", Map<SmokeEmitter>},
    {164, "repeating_effect_emitter_bv4jk8x", Map<SmokeEmitter>},
    {165, "map_exit_bpkre8", Map<MapExit>},
    {166, "map_unit_flag_dedi6i9", Map<UnitFlagSetter>},
    {167, "map_unit_flag_advpw6m", Map<UnitFlagWatcher>},
    {168, "explosion_point_ef8h36", Map<ExplosionPoint>},
    {169, "glow_burst_emitter_byzzh58", Map<FirePoint>},
    {170, "sound_emitter_aer75hd", Map<SoundEmitter>},
    {171, "effect_burst_baranxf", Map<EffectBurst>},
    {172, "fires_targets_at_a9gmyxv", Map<LevelStartTrigger>},
    {173, "use_counter_b7ku638", Map<UseCounter>},
    {174, "hurt_volume_cihxcuc", Map<DamageVolume>},
    {175, "hurt_volume_with_edmfcbq", Map<KnockbackVolume>},
    {176, "hurt_volume_6bdi32", Map<BurningVolume>},
    {177, "item_key_gate_a4m4zu5", Map<ItemGate>},
    {178, "story_hand_in_apq3jar", Map<HandInVolume>},
    {179, "repeatable_trigger_volume_bvkcunx", Map<RepeatingVolume>},
    {180, "one_shot_trigger_gwqkx6k", Map<OneShotVolume>},
    {181, "push_volume_fd5846t", Map<PushVolume>},
    {182, "use_relay_axw7px7", Map<UseRelay>},
    {183, "lock_opener_artispj", Map<LockOpener>},
    {184, "", MappedRunTime<SecretVolume>},
    {185, "world_entity_dts7g2e", Map<WorldEntity>},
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
    {240, "", RunTime<GoalSearch>},
    {241, "", RunTime<LastWords>},
    {242, "", RunTime<PointErrand>},
    {243, "", RunTime<QuarrelJoiner>},
    {244, "", RunTime<Surprise>},
    {245, "", RunTime<PlaceAside>},
    {246, "", RunTime<HuntMarker>},
    {247, "", RunTime<HuntMarker>},
    {248, "", RunTime<Outlook>},
    {249, "", RunTime<WaitMarker>},
    {250, "", RunTime<DelayedUse>},
    {251, "", Passing<JournalSign>},
    {252, "", Passing<HomeMarker>},
    {253, "", Passing<AttachedPart>},
    {254, "", Passing<AttachedPart>},
    {255, "", Passing<AttachedPart>},
    {256, "", Passing<AttachedPart>},
    {257, "", Passing<AttachedPart>},
    {258, "", Passing<AttachedPart>},
    {259, "", Passing<SwimmingCreature>},
    {260, "", Passing<WalkingCreature>},
    {261, "", Passing<DoorTriggerField>},
    {262, "", Passing<MoverSoundEmitter>},
    {263, ""},
    {264, "", Passing<MoverSoundEmitter>},
    {265, ""},
    {266, ""},
    {267, "", Passing<CallSounds>},
    {268, "", RunTime<HitPartBox>},
    {269, "", RunTime<AttachedPart>},
    {270, "", RunTime<Grenade>},
    {271, "", RunTime<Shell>},
    {272, "", RunTime<Grenade>},
    {273, "", Passing<Flame>},
    {274, "", Passing<PilotRise>},
    {275, "", Passing<DelayedGoal>},
    {276, "", Passing<AmberScene>},
    {277, ""},
    {278, "", Passing<BreakSound>},
    {279, "", Passing<ExplosionSound>},
    {280, "", Passing<DebrisPiece>},
    {281, "", Passing<DebrisPiece>},
    {282, "", Passing<UnlockSound>},
    {283, "", Passing<BodyChunk>},
    {284, "", Passing<BodyPiece>},
    {285, "", Passing<DetachedPart>},
    {286, "", Passing<BodyFallSound>},
    {287, "", Passing<CalmingTimer>},
    {288, ""},
    {289, ""},
    {290, ""},
    {291, ""},
    {292, ""},
    {293, "", Passing<ScreenPart>},
    {294, "", Passing<LastPiece>},
    {295, "", Passing<EjectedCase>},
    {296, "", Passing<EjectedCase>},
    {297, "", Passing<EjectedCase>},
    {298, "", Passing<EjectedCase>},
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
