/*
 * Builds the heavy things that break, explode or topple, and takes them apart. Die turns damage
 * off and leaves the end to FallApart, scheduled one or two steps later, which drops the held
 * item, starts the sound and bursts the thing. A push or a topple think that finds health below 1
 * can lead there too. Pushing comes from DraggableProp, while TopplingProp runs its own think
 * after a single touch.
 */
#include "objects/props/ExplosiveProps.h"

#include "assets/map/MapFormat.h"
#include "assets/sounds/ThingSounds.h"
#include "combat/damage/DamageSystem.h"
#include "combat/damage/Debris.h"
#include "entities/EffectEvent.h"
#include "entities/GameState.h"
#include "entities/Kinds.h"
#include "entities/MapKeys.h"
#include "entities/SavedFields.h"
#include "entities/SaveRecords.h"
#include "foundation/GameMath.h"
#include "foundation/RandomNumbers.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityModels.h"
#include "world/EntityWorld.h"
#include "world/physics/EntityMovement.h"
#include "world/sound/SoundMarkers.h"
#include "world/sound/SoundSystem.h"

namespace {

constexpr int32_t ToppledFrame = 14;

} // namespace

HeavyProp::HeavyProp(int32_t kind, const MapKeys& keys) : DraggableProp(keys) {
    PrecacheDebris(kind);
    kindId = kind;
    collisionKind = CollisionKind::Box;
    worldFlags |= WorldFlag::OwnSurface;
}

// The bounds are set before linking so that the collision world gets the new box.
void HeavyProp::SetBox(Vector3 mins, Vector3 maxs) {
    boundsMin = mins;
    boundsMax = maxs;
    Collision().LinkEntity(*this);
}

void HeavyProp::Die(const Hit&) {
    Break();
}

// FallApart is scheduled rather than called because the effect and the blast both still take this
// thing as their source.
void ExplosiveProp::Die(const Hit& hit) {
    damageMode = DamageMode::None; // the blast comes back to it
    ScheduleThink<&HeavyProp::FallApart>(StepSeconds);
    ShowExplosion(*this, Blast::Big, position);
    Damage().Burst(*this, hit.attacker);
}

void HeavyProp::Break() {
    damageMode = DamageMode::None;
    ScheduleThink<&HeavyProp::FallApart>(2 * StepSeconds);
}

// The sound gets an entity of its own at this place instead of playing on the thing. If none can
// be created, the thing breaks without it.
void HeavyProp::FallApart() {
    DropHeldItem(*this);
    auto* sound = World().Create<BreakSound>();
    if (sound) sound->Start(position);
    BreakIntoPieces(*this);
}

// One kind of record serves all the classes here, so a field added to it changes the saves of
// each.
void HeavyProp::ListSaved(SavedFields& saved) {
    saved.Record(SavedRecord::ExplosiveProp, damageMode, think, thinkDueTime, dropItemName);
}

// --- ExplosiveProp

ExplosiveProp::ExplosiveProp(int32_t kind, const MapKeys& keys) : HeavyProp(kind, keys) {
    SetMainModel(*this, "main");
    drawn.kind = DrawKind::Model;
    drawn.flags |= DrawFlag::OnlyLitByLamps;
    surfaceFlags = SurfaceFlag::Metal;
    if (damage == 0) damage = 25;
    damageMode = DamageMode::Takes;
    SetBox({-16, -16, -16}, {16, 16, 16});
}

// --- PushableProp

PushableProp::PushableProp(int32_t kind, const MapKeys& keys) : HeavyProp(kind, keys) {
    if (mass == 0) mass = 400;
    // Cupboards get health as well, but the next line leaves their damage mode as it was.
    if (health < 1) health = kind == Kinds::Barrel ? 10 : 25;
    if (kind != Kinds::Cupboard) damageMode = DamageMode::Takes;

    if (kind == Kinds::Trolley) {
        AddModelSlot(*this, "part0.tri");
        drawn.kind = DrawKind::Slots;
        drawn.flags |= DrawFlag::LitByLamps;
    } else {
        SetMainModel(*this, "main");
        drawn.kind = DrawKind::Model;
        drawn.flags |= DrawFlag::OnlyLitByLamps;
    }

    switch (kind) {
    case Kinds::Barrel:
        eulerAngles = ZeroVector;
        surfaceFlags = SurfaceFlag::Grate;
        HoldItem(*this, keys.Text("item"));
        pushing.fitsGround = !(spawnOptions & BarrelOption::Fixed);
        SetBox({-16, -16, -21}, {16, 16, 21});
        break;
    case Kinds::Cupboard:
        surfaceFlags = SurfaceFlag::Cloth;
        SetBox({-24, -24, -32}, {24, 24, 32});
        break;
    // This box lies wholly below the origin, unlike the centred ones above.
    default: surfaceFlags = SurfaceFlag::Metal; SetBox({-16, -16, -26}, {16, 16, 0});
    }
    MakeDraggable();
    // MakeDraggable has just turned answersTouch on, so a fixed barrel must turn it off
    // afterwards.
    if (kind == Kinds::Barrel && (spawnOptions & BarrelOption::Fixed)) answersTouch = false;
    ScheduleThink<&DraggableProp::SettleThink>(2 * StepSeconds);
}

void PushableProp::Touch(Entity* other, const Contact& contact) {
    const bool isBreaking = WillRun<&HeavyProp::FallApart>() && thinkDueTime > 0;
    // A push may put the scrape think in the place of a pending FallApart. A barrel out of health
    // therefore falls apart here at once and needs no look at isBreaking.
    if (kindId == Kinds::Barrel) {
        if (PushOrPull(*other, contact.isPull, {.sound = ThingSound::ScrapeOfBarrel}) && health < 1) FallApart();
        return;
    }
    if (isBreaking) return; // or it would stand as long as somebody pushes
    if (PushOrPull(*other, contact.isPull, {}) && health < 1) Break();
}

// --- TopplingProp

TopplingProp::TopplingProp(const MapKeys& keys) : HeavyProp(Kind, keys) {
    eulerAngles = ZeroVector;
    SetMainModel(*this, "main");
    drawn.kind = DrawKind::AnimatedModel;
    drawn.flags |= DrawFlag::OnlyLitByLamps;
    surfaceFlags = SurfaceFlag::Grate;
    if (mass == 0) mass = 400;
    if (health < 1) health = 10;
    HoldItem(*this, keys.Text("item"));
    damageMode = DamageMode::Takes;
    answersTouch = true;
    ScheduleThink<&DraggableProp::SettleThink>(2 * StepSeconds);
    SetBox({-16, -16, -21}, {16, 16, 21});
}

void TopplingProp::Touch(Entity* other, const Contact&) {
    // Think later walks the thing along this yaw, which starts from the toucher's own.
    eulerAngles.y = other->eulerAngles.y + Random().RandomScaled(180);
    answersTouch = false;
    ScheduleThink<&TopplingProp::Think>(StepSeconds);
    Sound().Play(ThingSound::Topple, this);
}

void TopplingProp::Think() {
    if (frame < ToppledFrame) {
        DropHeldItem(*this);
        ++frame;
        // Frames 3 to 11 carry it along, nine moves in all. With a mass of 400 each covers one
        // step at 20 * 1.25 = 25 units a second.
        if (frame > 2 && frame < 12) {
            const float yaw = GameMath::VectorToYaw(GameMath::AnglesToAxes(eulerAngles).forward);
            WalkMove(*this, yaw, 20 * (500 / static_cast<float>(mass)) * StepSeconds);
        }
    }
    // Once the last frame is reached the think goes on only to watch the health.
    if (health < 1) return FallApart();
    ScheduleThink<&TopplingProp::Think>(0.1f);
}

void TopplingProp::Load(const SaveRecordGroup& group) {
    HeavyProp::Load(group);
    // The record holds neither frame nor answersTouch. A pending Think shows that it had been
    // touched, so it comes back fully toppled and cannot be set off again.
    if (!WillRun<&TopplingProp::Think>()) return;
    frame = ToppledFrame;
    answersTouch = false;
}
