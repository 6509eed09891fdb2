/*
 * Sets up breakable scenery and takes it apart when its health is gone. Each constructor gives the
 * prop its box, model, default health and light, and links it at the end. Die either removes the
 * prop at once or schedules a think that breaks, opens or fades it. Animation and breaking share
 * the one think of an entity, so scheduling the second ends the first. What is saved is mostly the
 * pending think and the frame, from which a loaded prop goes on.
 */
#include "objects/props/Breakables.h"

#include "assets/map/MapFormat.h"
#include "assets/sounds/ThingSounds.h"
#include "combat/damage/BodyPieces.h"
#include "combat/damage/DamageTypes.h"
#include "combat/damage/Debris.h"
#include "combat/items/ItemDef.h"
#include "entities/Character.h"
#include "entities/EffectEvent.h"
#include "entities/GameState.h"
#include "entities/ItemIndex.h"
#include "entities/Kinds.h"
#include "entities/MapKeys.h"
#include "entities/PlayerRecord.h"
#include "entities/SavedFields.h"
#include "entities/SaveRecords.h"
#include "objects/props/AttachedPart.h"
#include "objects/props/PropTable.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityModels.h"
#include "world/EntityWorld.h"
#include "world/physics/EntityMovement.h"
#include "world/sound/SoundMarkers.h"
#include "world/sound/SoundSystem.h"

#include <fmt/format.h>

namespace {

constexpr float FrameSeconds = 0.1f;

// Sets the kind and the box, so it has to run before TurnBoxByYaw and LinkEntity. The debris is
// loaded here, long before the prop breaks.
void StandAs(Entity& prop, int32_t kind, Vector3 mins, Vector3 maxs) {
    PrecacheDebris(kind);
    prop.kindId = kind;
    prop.collisionKind = CollisionKind::Box;
    prop.worldFlags |= WorldFlag::OwnSurface;
    prop.boundsMin = mins;
    prop.boundsMax = maxs;
}

// Think must be the method that calls this, as it schedules itself again. Frames run from 0 to
// lastFrame inclusive: a last frame of 18 makes 19 frames, or 1.9 seconds a round.
template <auto Think> void LoopFrames(Entity& prop, int32_t lastFrame) {
    prop.frame = prop.frame < lastFrame ? prop.frame + 1 : 0;
    prop.ScheduleThink<Think>(FrameSeconds);
}

} // namespace

// --- ShatteringProp

ShatteringProp::ShatteringProp(int32_t kind, const MapKeys& keys) : Entity(keys) {
    const bool isLarge = kind == Kinds::Table || kind == Kinds::Wardrobe;
    // Half sizes around the origin: a table reaches from -40 to 40 in height and so is 80 high.
    // Kinds not named here get the small box.
    const Vector3 half = kind == Kinds::Table      ? Vector3{50, 46, 40}
                         : kind == Kinds::Wardrobe ? Vector3{50, 46, 53}
                                                   : Vector3{16, 16, 24};
    StandAs(*this, kind, -half, half);
    SetMainModel(*this, "main");
    drawn.kind = DrawKind::Model;
    if (health < 1) health = 25;
    damageMode = DamageMode::Takes;
    drawn.flags |= isLarge ? DrawFlag::OnlyLitByLamps : DrawFlag::LitByLamps;
    surfaceFlags = isLarge ? SurfaceFlag::Cloth : SurfaceFlag::Glass;
    Collision().LinkEntity(*this);
}

void ShatteringProp::Die(const Hit&) {
    // It stands for one more step, and further hits in that time must not kill it again.
    damageMode = DamageMode::None;
    ScheduleThink<&ShatteringProp::Think>(StepSeconds);
}

void ShatteringProp::Think() {
    // The sound is an entity of its own and so doesn't depend on the prop that is about to break.
    // There may be no room for it, and the prop breaks all the same.
    auto* sound = World().Create<BreakSound>();
    if (sound) sound->Start(position);
    BreakIntoPieces(*this);
}

// --- BurstingProp

BurstingProp::BurstingProp(int32_t kind, const MapKeys& keys) : Entity(keys) {
    constexpr float indestructible = 666; // health of a radio
    const Vector3 half = kind == Kinds::SpinningVane ? Vector3{8, 12, 16}
                         : kind == Kinds::TrinketBox ? Vector3{8, 8, 6}
                                                     : Vector3{8, 12, 8};
    StandAs(*this, kind, -half, half);
    SetMainModel(*this, "main");
    drawn.kind = kind == Kinds::SpinningVane ? DrawKind::AnimatedModel : DrawKind::Model;
    // A radio with a health of 666 never starts to take damage. One with 0 gets 25, one with 40
    // keeps it. The other kinds keep what the map says, even 0.
    if (kind != Kinds::Radio || health != indestructible) {
        damageMode = DamageMode::Takes;
        if (kind == Kinds::Radio && health < 1) health = 25;
    }
    drawn.flags |= DrawFlag::OnlyLitByLamps;
    surfaceFlags = SurfaceFlag::Grate;
    Collision().LinkEntity(*this);
    if (kind != Kinds::SpinningVane) return;
    ScheduleThink<&BurstingProp::AnimationThink>(2 * StepSeconds);
}

void BurstingProp::AnimationThink() {
    LoopFrames<&BurstingProp::AnimationThink>(*this, 18);
}

void BurstingProp::Die(const Hit& hit) {
    // Comes before the targets are fired, so that nothing they set off can kill it a second time.
    damageMode = DamageMode::None;
    // This takes the place of AnimationThink, so a vane stands still for its last step.
    ScheduleThink<&BurstingProp::Think>(StepSeconds);
    World().UseTargets(*this, hit.inflictor);
    ShowEffect(Effect::SparkSpray{.position = position + Vector3{0, 0, 8}, .count = 25});
}

void BurstingProp::Think() {
    const bool isVane = kindId == Kinds::SpinningVane;
    if (BreakIntoPieces(*this) && isVane) Sound().PlayAt(ThingSound::Burst, position);
}

void BurstingProp::ListSaved(SavedFields& saved) {
    // With the think and its time saved, a prop caught between Die and Think still breaks after
    // loading.
    saved.Record(SavedRecord::BurstingProp, damageMode, think, thinkDueTime);
    if (kindId == Kinds::SpinningVane) saved.Record(Kinds::SpinningVane, frame, thinkDueTime);
}

// --- CrumblingProp

CrumblingProp::CrumblingProp(int32_t kind, const MapKeys& keys) : Entity(keys) {
    switch (kind) {
    case Kinds::LowTable: StandAs(*this, kind, {-32, -26, -7}, {32, 26, 7}); break;
    case Kinds::Trunk: StandAs(*this, kind, {-40, -27, -9}, {40, 27, 9}); break;
    // The stall stands on its origin, while the other boxes have theirs in the middle.
    case Kinds::MarketStall: StandAs(*this, kind, {-32, -64, 0}, {32, 64, 88}); break;
    default: StandAs(*this, kind, {-40, -48, -14}, {40, 48, 14});
    }
    const bool isTall = kind == Kinds::MarketStall;
    // The big box alone keeps its bounds as given, whatever its yaw.
    if (kind != Kinds::BigBox) TurnBoxByYaw(*this);
    if (!isTall) worldFlags |= WorldFlag::Body; // walkers pass through
    // A low table gets part0.trx and part1.trx, the other kinds part2.trx as well.
    for (int slot = 0; slot < (kind == Kinds::LowTable ? 2 : 3); ++slot)
        AddModelSlot(*this, fmt::format("part{}.trx", slot));
    drawn.kind = isTall ? DrawKind::AnimatedSlots : DrawKind::Slots;
    damageMode = DamageMode::Takes;
    if (health < 1) health = 50;
    drawn.flags |= DrawFlag::LitByLamps;
    surfaceFlags = SurfaceFlag::Cloth;
    HoldItem(*this, keys.Text("item"));
    Collision().LinkEntity(*this);
    if (!isTall) return;
    drawn.flags |= DrawFlag::NoLightSampling;
    // The first frame comes after 0.05 seconds, the later ones every 0.1. The 40 frames take 4
    // seconds a round.
    ScheduleThink<&CrumblingProp::AnimationThink>(0.05f);
}

void CrumblingProp::AnimationThink() {
    LoopFrames<&CrumblingProp::AnimationThink>(*this, 39);
}

void CrumblingProp::Die(const Hit&) {
    DropHeldItem(*this); // before the pieces take the last slots
    Crumble(*this);
    World().Free(*this);
}

void CrumblingProp::ListSaved(SavedFields& saved) {
    // Death takes no time here, so there is no half-broken state to save, only the animation of
    // the stall.
    if (kindId == Kinds::MarketStall) saved.Record(Kinds::MarketStall, frame, thinkDueTime);
}

// --- DisplayCase

DisplayCase::DisplayCase(const MapKeys& keys) : Entity(keys) {
    StandAs(*this, DisplayCase::Kind, {-32, -16, -8}, {32, 16, 8});
    TurnBoxByYaw(*this);
    SetMainModel(*this, "main");
    drawn.kind = DrawKind::AnimatedModel;
    if (mass == 0) mass = 400;
    if (health < 1) health = 10;
    damageMode = DamageMode::Takes;
    HoldItem(*this, keys.Text("item"));
    surfaceFlags = SurfaceFlag::Wood;
    drawn.flags |= DrawFlag::OnlyLitByLamps;
    ScheduleThink<&DisplayCase::SettleThink>(2 * StepSeconds);
    Collision().LinkEntity(*this);
}

void DisplayCase::SettleThink() {
    DropToFloor(*this);
}

void DisplayCase::Die(const Hit& hit) {
    // What counts is the weapon in the player's hand at this moment. Without an attacker, or with
    // one who isn't the player, there is no tool and the case explodes.
    const ItemDef* tool = hit.attacker && hit.attacker->isPlayer ? Player()->Record().carried.weapon : nullptr;
    if (tool && tool->ammunition == 0) {
        ScheduleThink<&DisplayCase::OpenedThink>(StepSeconds);
    } else {
        ScheduleThink<&DisplayCase::ExplodedThink>(StepSeconds);
        ShowBroken();
        ShowExplosion(*this, Blast::Big, position + Vector3{-32, -48, 16});
    }
    // From here on it is only a picture: it plays its frames and fades while others walk through
    // it.
    LetGo();
    Sound().Play(ThingSound::Break, this);
}

void DisplayCase::ShowBroken() {
    SetMainModel(*this, "broken");
}

void DisplayCase::LetGo() {
    drawn.flags |= DrawFlag::NoLightSampling;
    collisionKind = CollisionKind::None;
    answersTouch = false;
}

void DisplayCase::OpenedThink() {
    constexpr int32_t lastFrame = 7;
    if (frame < lastFrame) {
        // Called on each of the first seven frames, so it must do nothing once the item is out.
        // The fading starts after that.
        DropHeldItem(*this);
        // When FadeAway returns false the chain ends, as nothing is scheduled any more.
        ++frame;
    } else if (!FadeAway(*this, thinksLeft)) {
        return;
    }
    ScheduleThink<&DisplayCase::OpenedThink>(FrameSeconds);
}

void DisplayCase::ExplodedThink() {
    constexpr int32_t lastFrame = 15;
    // Fifteen frames without a call to DropHeldItem, which is how the item gets lost.
    if (frame < lastFrame) ++frame;
    else if (!FadeAway(*this, thinksLeft)) return;
    ScheduleThink<&DisplayCase::ExplodedThink>(FrameSeconds);
}

void DisplayCase::ListSaved(SavedFields& saved) {
    saved.Record(Kind, frame, thinksLeft, think, drawn.flags, drawn.faded, thinkDueTime, dropItemName);
}

void DisplayCase::Load(const SaveRecordGroup& group) {
    // The pending think has to be restored first, since the checks below read it.
    Entity::Load(group);
    // The model isn't saved, but a pending ExplodedThink tells that it was the broken one.
    if (WillRun<&DisplayCase::ExplodedThink>()) ShowBroken();
    if (!WillRun<&DisplayCase::SettleThink>()) LetGo();
}

// --- Oven

Oven::Oven(const MapKeys& keys) : Entity(keys) {
    StandAs(*this, Kinds::Oven, {-32, -36, -48}, {32, 36, 48});
    SetMainModel(*this, "main");
    drawn.kind = DrawKind::AnimatedModel;
    surfaceFlags = SurfaceFlag::Grate;
    drawn.flags |= DrawFlag::NoLightSampling | DrawFlag::OnlyLitByLamps;
    damageMode = DamageMode::Takes;
    if (health < 1) health = 25;
    ScheduleThink<&Oven::Think>(2 * StepSeconds);
    Collision().LinkEntity(*this);
}

void Oven::Think() {
    LoopFrames<&Oven::Think>(*this, 11);
}

void Oven::Die(const Hit&) {
    // Played at a place rather than on the oven, which is freed a few lines below.
    if (ThrowPieces(*this)) Sound().PlayAt(ThingSound::Burst, position);
    auto* remains = World().Create<AttachedPart>(Kinds::OvenRemains);
    // Copies place and light from the oven, so it can't wait until after Free.
    if (remains) remains->PlaceAt(*this);
    World().Free(*this);
}

void Oven::ListSaved(SavedFields& saved) {
    saved.Record(Kinds::Oven, damage, frame, thinkDueTime);
}
