#include "objects/props/ExplosiveProps.h"

#include "audio/SoundEventCatalogue.h"
#include "audio/SoundSystem.h"
#include "combat/damage/DamageSystem.h"
#include "entities/EntityWorld.h"
#include "entities/GameState.h"
#include "entities/SavedFields.h"
#include "entities/SpawnKeys.h"
#include "foundation/GameMath.h"
#include "objects/attached/SoundMarkers.h"
#include "objects/props/Debris.h"
#include "objects/props/PropModels.h"
#include "render/effects/EffectEvent.h"
#include "world/collision/CollisionWorld.h"
#include "world/map/MapFormat.h"
#include "world/physics/EntityMovement.h"

namespace {

constexpr int32_t ActivePropRecord = 307;
constexpr int32_t FixedOption = 2;
constexpr int32_t ToppledFrame = 14;

} // namespace

ActivePropBase3::ActivePropBase3(int32_t kind, const PairListMap& keys, SpawnKeyScratch& scratch)
    : DraggableProp(keys, scratch) {
    PrecacheDebris();
    kindId = kind;
    collisionKind = CollisionKind::Box;
    worldFlags |= WorldFlag::OwnSurface;
}

void ActivePropBase3::SetBox(Vector3 mins, Vector3 maxs) {
    boundsMin = mins;
    boundsMax = maxs;
    Collision().LinkEntity(*this);
}

void ActivePropBase3::BeDestroyedBy(DeathId death) {
    deathHandler = death;
    damageMode = 1;
}

void ActivePropBase3::Die(Entity*, Entity* attacker) {
    damageMode = 0; // the blast comes back to it
    firedBy = attacker;
    ScheduleThink(ThinkId::ActivePropBase3Think3, StepSeconds);
    ShowExplosion(*this, EffectKind::BigExplosion, position);
    Damage().RadiusDamage(*this, attacker, static_cast<float>(damage), nullptr, static_cast<float>(damage + 40),
                          DamageCause::PropBlast);
}

void ActivePropBase3::Die2(Entity*, Entity* attacker) {
    damageMode = 0;
    firedBy = attacker;
    ScheduleThink(ThinkId::ActivePropBase3Think3, 2 * StepSeconds);
}

void ActivePropBase3::Think3() {
    DropHeldItem(*this);
    auto* sound = static_cast<RuntimeEntity278*>(World().CreateRuntimeEntity(278));
    if (sound) sound->Start(position);
    BreakIntoPieces(*this);
}

void ActivePropBase3::ListSaved(SavedFields& saved) {
    saved.Record(ActivePropRecord, damageMode, thinkHandler, firedBy, thinkDueTime, dropItemName);
}

// --- 80, 81

ExplosiveProp::ExplosiveProp(int32_t kind, const PairListMap& keys, SpawnKeyScratch& scratch)
    : ActivePropBase3(kind, keys, scratch) {
    SetMainModel(*this, "main");
    drawKind = DrawKind::Model;
    renderFlags |= RenderFlag::KeepLitToo;
    surfaceFlags = SurfaceFlag::Metal;
    if (damage == 0) damage = 25;
    BeDestroyedBy(DeathId::ActivePropBase3Die);
    SetBox({-16, -16, -16}, {16, 16, 16});
}

// --- 98, 133, 134

PushableProp::PushableProp(int32_t kind, const PairListMap& keys, SpawnKeyScratch& scratch)
    : ActivePropBase3(kind, keys, scratch) {
    ThinkId settle = ThinkId::PushableProp133Think;
    TouchId touch = TouchId::PushablePropBaseTouch;
    if (mass == 0) mass = 400;
    if (health < 1) health = kind == 98 ? 10 : 25;
    if (kind != 133) BeDestroyedBy(DeathId::ActivePropBase3Die2);

    if (kind == 134) {
        AddModelSlot(*this, "part0.tri");
        drawKind = DrawKind::Slots;
        renderFlags |= RenderFlag::KeepLit;
    } else {
        SetMainModel(*this, "main");
        drawKind = DrawKind::Model;
        renderFlags |= RenderFlag::KeepLitToo;
    }

    switch (kind) {
    case 98:
        eulerAngles = ZeroVector;
        surfaceFlags = SurfaceFlag::Grate;
        HoldItem(*this, scratch.itemClassName);
        settle = ThinkId::ActivePropBase3Think;
        alignsToGround = !(spawnOptions & FixedOption);
        touch = (spawnOptions & FixedOption) ? TouchId::None : TouchId::PushableProp98Touch;
        SetBox({-16, -16, -21}, {16, 16, 21});
        break;
    case 133:
        surfaceFlags = SurfaceFlag::Cloth;
        SetBox({-24, -24, -32}, {24, 24, 32});
        break;
    default:
        surfaceFlags = SurfaceFlag::Metal;
        settle = ThinkId::PushableProp134Think;
        SetBox({-16, -16, -26}, {16, 16, 0});
    }
    MakeDraggable(touch);
    ScheduleThink(settle, 2 * StepSeconds);
}

void PushableProp::Touch(Entity* other, const MapPlane* plane) {
    const bool isBreaking = thinkHandler == ThinkId::ActivePropBase3Think3 && thinkDueTime > 0;
    if (kindId == 98) {
        if (PushOrPull(*other, plane, {.sound = 1570}) && health < 1) Think3();
        return;
    }
    if (isBreaking) return; // or it would stand as long as somebody pushes
    const Scrape scrape{.pullDelay = 0.018333334f, .pushDelay = 0.018333334f};
    if (PushOrPull(*other, plane, scrape) && health < 1) Die2(nullptr, nullptr);
}

// --- 99

BreakableProp99::BreakableProp99(const PairListMap& keys, SpawnKeyScratch& scratch)
    : ActivePropBase3(99, keys, scratch) {
    eulerAngles = ZeroVector;
    SetMainModel(*this, "main");
    drawKind = DrawKind::AnimatedModel;
    renderFlags |= RenderFlag::KeepLitToo;
    surfaceFlags = SurfaceFlag::Grate;
    if (mass == 0) mass = 400;
    if (health < 1) health = 10;
    HoldItem(*this, scratch.itemClassName);
    BeDestroyedBy(DeathId::ActivePropBase3Die2);
    touchHandler = TouchId::BreakableProp99Touch;
    ScheduleThink(ThinkId::ActivePropBase3Think, 2 * StepSeconds);
    SetBox({-16, -16, -21}, {16, 16, 21});
}

void BreakableProp99::Touch(Entity* other) {
    eulerAngles.y = other->eulerAngles.y + Random().RandomScaled(180);
    touchHandler = TouchId::None;
    ScheduleThink(ThinkId::BreakableProp99Think, StepSeconds);
    Sound().StartSoundAtEntity(SoundEventCatalogue::Entry(1571), this, 0, 55);
}

void BreakableProp99::Think() {
    if (frame < ToppledFrame) {
        DropHeldItem(*this);
        ++frame;
        if (frame > 2 && frame < 12) {
            const float yaw = GameMath::VectorToYaw(GameMath::AnglesToAxes(eulerAngles).forward);
            Movement().WalkMove(*this, yaw, 20 * (500 / static_cast<float>(mass)) * StepSeconds);
        }
    }
    if (health < 1) return Think3();
    ScheduleThink(ThinkId::BreakableProp99Think, 0.1f);
}

void BreakableProp99::Load(const SaveRecordGroup& group) {
    ActivePropBase3::Load(group);
    if (thinkHandler != ThinkId::BreakableProp99Think) return;
    frame = ToppledFrame;
    touchHandler = TouchId::None;
}
