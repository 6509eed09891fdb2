/*
 * Builds crates that can be pushed, hold an item and break. A table gives size, mobility and the
 * length of the breaking animation for each kind, and the spawn options change model, surface and
 * behaviour. Die either leaves a broken crate standing or starts BreakThink, which gives out the
 * item or throws pieces, plays its frames and then fades the crate away. Load works out from the
 * saved think and damage mode which of these states to show again.
 */
#include "objects/props/Crates.h"

#include "assets/map/MapFormat.h"
#include "assets/sounds/ThingSounds.h"
#include "combat/damage/DamageTypes.h"
#include "combat/damage/Debris.h"
#include "entities/GameState.h"
#include "entities/Kinds.h"
#include "entities/MapKeys.h"
#include "entities/SavedFields.h"
#include "entities/SaveRecords.h"
#include "objects/props/PropTable.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityModels.h"
#include "world/sound/LoopSound.h"
#include "world/sound/SoundSystem.h"

#include <algorithm>
#include <fmt/format.h>
#include <stdexcept>

namespace {

// halfSize goes in each direction from the origin, so 16 makes a crate 32 wide. lastFrame ends the
// breaking animation.
struct CrateRow {
    int32_t kind = 0;
    float halfSize = 0;
    bool isMovable = false;
    int32_t lastFrame = 0;
};

constexpr CrateRow Rows[] = {
    {Kinds::CrateSmall, 16, true, 19},
    {Kinds::Crate, 24.1f, true, 28},
    {Kinds::CrateLarge, 32, false, 39},
};

const CrateRow& RowOf(int32_t kind) {
    const auto* row = std::ranges::find(Rows, kind, &CrateRow::kind);
    if (row == std::end(Rows)) throw std::invalid_argument(fmt::format("kind {} has no row in Crates.cpp", kind));
    return *row;
}

} // namespace

Crate::Crate(int32_t kind, const MapKeys& keys) : DraggableProp(keys) {
    const CrateRow& row = RowOf(kind);
    PrecacheCrateDebris();
    kindId = kind;
    collisionKind = CollisionKind::Box;
    worldFlags |= WorldFlag::OwnSurface;
    boundsMax = {row.halfSize, row.halfSize, row.halfSize};
    boundsMin = -boundsMax;

    // Only the small crate has a sturdy look; a larger one with the same option looks like any
    // other.
    const bool isSturdy = kind == Kinds::CrateSmall && (spawnOptions & CrateOption::Unbreakable);
    surfaceFlags = (spawnOptions & CrateOption::StaysBroken) && !isSturdy ? SurfaceFlag::Cloth : SurfaceFlag::Wood;
    ShowModel(isSturdy ? "part0_16"
                       : VariantOf("part0", spawnOptions, {CrateOption::StaysBroken, CrateOption::OtherModel}, "_"));
    drawn.kind = DrawKind::Slots;
    drawn.flags |= DrawFlag::LitByLamps;

    if (mass == 0) mass = 400;
    if (health < 1) health = 10;
    HoldItem(*this, keys.Text("item"));
    if (!(spawnOptions & CrateOption::Unbreakable)) {
        damageMode = DamageMode::Takes;
    }
    // Two conditions must hold: a large crate can't be dragged whatever its options are.
    if (row.isMovable && !(spawnOptions & CrateOption::Fixed)) {
        MakeDraggable();
        pushing.fitsGround = true;
    }
    ScheduleThink<&DraggableProp::SettleThink>(2 * StepSeconds);
    Collision().LinkEntity(*this);
}

void Crate::ShowModel(std::string_view name) {
    // Slots that exist are made anew first, so the new model replaces the old one instead of
    // standing beside it.
    if (model.slots) model.MakeSlots();
    AddModelSlot(*this, std::string(name) + ".tri");
}

void Crate::Touch(Entity* other, const Contact& contact) {
    if (!PushOrPull(*other, contact.isPull, {})) return;
    // Die doesn't read its hit, so an empty one will do. Only a push that succeeded gets this far.
    if (health < 1 && !(spawnOptions & CrateOption::Unbreakable)) Die({});
}

void Crate::Die(const Hit&) {
    // A crate that stays broken has this mode from its first death on, so it can't crack twice.
    if (damageMode == DamageMode::None) return;
    SetLoopSound(*this, {});
    if (spawnOptions & CrateOption::StaysBroken) {
        damageMode = DamageMode::None;
        // It remains where it is, and no earlier think may run on it any more.
        think = nullptr;
        thinkDueTime = 0;
        StandBroken();
        Sound().Play(ThingSound::CrateCrack, this);
    } else {
        ScheduleThink<&Crate::BreakThink>(StepSeconds);
        BreakUp();
        Sound().Play(ThingSound::Break, this);
    }
}

void Crate::StandBroken() {
    ShowModel("broken");
    drawn.kind = DrawKind::Slots;
}

void Crate::BreakUp() {
    ShowModel(VariantOf("breaking", spawnOptions, {CrateOption::OtherModel}));
    drawn.kind = DrawKind::AnimatedSlots;
    drawn.flags |= DrawFlag::NoLightSampling;
    collisionKind = CollisionKind::None;
    answersTouch = false;
}

void Crate::BreakThink() {
    const CrateRow& row = RowOf(kindId);
    if (frame < row.lastFrame) {
        // Pieces fly once, on frame 0, and only if no item came out.
        if (!DropHeldItem(*this) && frame == 0) ThrowCratePieces(*this);
        ++frame;
    } else if (!FadeAway(*this, thinksLeft)) {
        return;
    }
    // A small crate takes 19 steps of 0.1 seconds, so it begins to fade after about 1.9 seconds.
    ScheduleThink<&Crate::BreakThink>(0.1f);
}

void Crate::ListSaved(SavedFields& saved) {
    saved.Record(SavedRecord::Crate, frame, thinksLeft, drawn.flags, drawn.faded, think, damageMode, answersTouch,
                 model.slotCount, thinkDueTime, health, dropItemName);
}

void Crate::Load(const SaveRecordGroup& group) {
    Entity::Load(group);
    const bool isBreakable = !(spawnOptions & CrateOption::Unbreakable);
    // BreakUp also takes away collision again, which is not among the saved fields.
    if (WillRun<&Crate::BreakThink>()) BreakUp();
    else if (damageMode == DamageMode::None && isBreakable && (spawnOptions & CrateOption::StaysBroken)) StandBroken();
}
