/*
 * Runs scenery whose look and animation come from two tables. The row gives box, flags and models;
 * motion, null for what only stands there, tells how long the animation is and how it ends. Use or
 * a first scheduled think starts Think, which shows one frame after another until PassLastFrame
 * decides whether to go on. A second body, held in part, follows the frames and is freed with its
 * owner. LightBeam needs no table: each think turns it and places its part anew.
 */
#include "objects/props/Prop.h"

#include "assets/sounds/ThingSounds.h"
#include "combat/damage/Debris.h"
#include "entities/GameState.h"
#include "entities/Kinds.h"
#include "entities/MapKeys.h"
#include "entities/SavedFields.h"
#include "entities/SaveRecords.h"
#include "entities/Storyteller.h"
#include "objects/props/AttachedPart.h"
#include "objects/props/PropTable.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityModels.h"
#include "world/EntityWorld.h"
#include "world/physics/EntityMovement.h"
#include "world/sound/SoundSystem.h"

#include <fmt/format.h>

#include <stdexcept>

static constexpr float FrameSeconds = 0.1f;

// Unlike a missing motion, a missing row is an error, so a kind must be in the table before a Prop
// of it is made.
static const PropRow& RowOf(int32_t kind) {
    if (const PropRow* row = FindProp(kind)) return *row;
    throw std::invalid_argument(fmt::format("kind {} has no row in PropTable.cpp", kind));
}

Prop::Prop(int32_t kind, const MapKeys& keys) : Entity(keys), motion(FindPropMotion(kind)) {
    const PropRow& row = RowOf(kind);
    kindId = kind;
    collisionKind = row.isSolid ? CollisionKind::Box : CollisionKind::None;
    worldFlags |= WorldFlag::OwnSurface;
    surfaceFlags = row.surface;
    drawn.flags |= row.drawFlags;
    boundsMin = row.mins;
    boundsMax = row.maxs;
    // The box has to be final before LinkEntity below.
    if (row.turns) TurnBoxByYaw(*this);
    if (kind == Kinds::WallPiece) eulerAngles.y = 270;
    if (kind == Kinds::SkyLantern) drawn.isFullBright = true; // a flame burns in it

    SetUpModels(row.slotCount);
    if (motion) SetUpMotion();
    Collision().LinkEntity(*this);
    if (row.partKind) CreatePart(row.partKind);
}

void Prop::SetUpModels(int32_t slotCount) {
    // FloorLantern has a motion but a last frame of 0, so it is drawn as a still model.
    const bool isAnimated = motion && motion->lastFrame > 0;
    if (slotCount == 0) {
        SetMainModel(*this, kindId == Kinds::SwayingBars
                                ? VariantOf("main", spawnOptions, {PropOption::SecondLook, PropOption::ThirdLook})
                                : "main");
        drawn.kind = isAnimated ? DrawKind::AnimatedModel : DrawKind::Model;
        return;
    }
    // Two slots load part0.trx and part1.trx; a count of 0 never gets here and means a single main
    // model.
    for (int32_t slot = 0; slot < slotCount; ++slot) {
        std::string name = fmt::format("part{}", slot);
        if (kindId == Kinds::VendingMachine && slot == 0)
            name = VariantOf(name, spawnOptions, {PropOption::ThirdLook, PropOption::SecondLook}, "_");
        AddModelSlot(*this, name + ".trx");
    }
    drawn.kind = isAnimated ? DrawKind::AnimatedSlots : DrawKind::Slots;
}

void Prop::SetUpMotion() {
    // Props that return to a resting state are seen before use, such as a lever. Others that wait
    // for use stay hidden until ShowFrame reaches frame 1.
    const bool isShownAtOnce = motion->end == PropEnd::Freeze || motion->end == PropEnd::Rewind;
    if (motion->isUsed) answersUse = true;
    if (motion->isUsed && !isShownAtOnce) worldFlags |= WorldFlag::Hidden;
    // With firstSteps at 0 nothing is scheduled and the prop waits for Use.
    if (motion->firstSteps == 0 || (kindId == Kinds::HangingSign && (spawnOptions & PropOption::StandsStill))) return;
    ScheduleThink<&Prop::Think>(StepSeconds * static_cast<float>(motion->firstSteps));
}

void Prop::CreatePart(int32_t partKind) {
    auto* made = World().Create<AttachedPart>(partKind);
    if (!made) return;
    part = made;
    made->PlaceAt(*this);
}

// This relies on motion being set; SetUpMotion turns answersUse on only when there is one.
void Prop::Use(Entity*, Entity*) {
    if (motion->end == PropEnd::FadeOut) Sound().Play(ThingSound::Vanish, this);
    if (motion->end == PropEnd::Keepsake) answersUse = false;
    // A frozen prop rests on its last frame and has to go back before it can play again; Rewind
    // has done so already at its end.
    if (motion->end == PropEnd::Freeze) frame = 0;
    ScheduleThink<&Prop::Think>(motion->end == PropEnd::Loop ? FrameSeconds : StepSeconds);
}

void Prop::Think() {
    if (motion->end == PropEnd::DropOnce) return DropToFloor(*this);
    // With a last frame of 39, thinks 1 to 39 show the frames and the fortieth goes to
    // PassLastFrame.
    if (frame < motion->lastFrame) ShowFrame(frame + 1);
    else if (!PassLastFrame()) return;
    // FadeAway is called from the first think on, not just after the last frame, and its false
    // ends the thinking.
    if (motion->end == PropEnd::FadeOut && !FadeAway(*this, thinksLeft)) return;
    ScheduleThink<&Prop::Think>(FrameSeconds);
}

void Prop::ShowFrame(int32_t number) {
    frame = number;
    if (part) part->frame = number;
    // Frame 1 is the first one shown after use. A loop going back to 0 does not hide the prop
    // again.
    if (number == 1) {
        worldFlags &= ~WorldFlag::Hidden;
        if (part) part->worldFlags &= ~WorldFlag::Hidden;
    }
    if (number == motion->dropFrame) EmptyDroppedSlots();
}

void Prop::EmptyDroppedSlots() {
    // A dropFrame of 0 means that nothing drops. Without this test ShowFrame(0) and Load would
    // match it and empty slots that should stay.
    if (motion->dropFrame == 0) return;
    // These indexes need at least four slots, which each kind with a dropFrame has in the table.
    for (size_t slot : {1, 3})
        (*model.slots)[slot] = {};
}

bool Prop::PassLastFrame() {
    switch (motion->end) {
    case PropEnd::Loop: ShowFrame(0); return true;
    // The false keeps Think from touching or scheduling the freed prop.
    case PropEnd::Free: World().Free(*this); return false;
    case PropEnd::Rewind: ShowFrame(0); [[fallthrough]];
    case PropEnd::Freeze:
        // Drawing would blend from the frame before.
        for (Entity* body : {static_cast<Entity*>(this), part.Get()})
            if (body) body->renderSnapshot.frame = body->renderSnapshot.blendFromFrame = frame;
        return false;
    case PropEnd::Keepsake: Story().OnDeed(Deed::PropPlayed, *this, nullptr); return false;
    case PropEnd::FadeOut: return true;
    // Hold ends here: the prop stays on its last frame and thinks no more.
    default: return false;
    }
}

void Prop::OnFreed() {
    if (part) World().Free(*part);
}

void Prop::ListSaved(SavedFields& saved) {
    if (!motion) return;
    int32_t none = -1;
    // If the part could not be created, -1 is recorded for its fields.
    int32_t& partFrame = part ? part->frame : none;
    int32_t& partFlags = part ? part->worldFlags : none;
    switch (kindId) {
    // Its think only drops it to the floor, so its frame never leaves 0.
    case Kinds::FloorLantern: return;
    case Kinds::Boiler: return saved.Record(kindId, frame);
    case Kinds::SwayingBars:
    case Kinds::WallFan: return saved.Record(kindId, frame, thinkDueTime);
    case Kinds::MusicBox: return saved.Record(kindId, frame, thinkDueTime);
    case Kinds::Press: return saved.Record(kindId, frame, partFrame, thinkDueTime);
    case Kinds::VendingMachine: return saved.Record(kindId, frame, partFrame, think, thinkDueTime);
    case Kinds::Lever:
        return saved.Record(kindId, frame, renderSnapshot.frame, renderSnapshot.blendFromFrame, think, thinkDueTime);
    case Kinds::PlankWall:
        return saved.Record(kindId, frame, thinksLeft, think, worldFlags, drawn.flags, drawn.faded, thinkDueTime);
    case Kinds::WallPiece:
        return saved.Record(kindId, frame, answersUse, think, worldFlags, partFrame, partFlags, thinkDueTime);
    case Kinds::FallingCage: return saved.Record(kindId, frame, worldFlags, think, answersUse, thinkDueTime);
    case Kinds::FallingStall:
    case Kinds::TumblingCrates:
    case Kinds::FallingBookcase:
    case Kinds::GlassCaseLong:
    case Kinds::ShopWindow:
    case Kinds::GlassCaseWide:
    case Kinds::GlassCase:
    case Kinds::GlassCaseTall:
    case Kinds::DishMast:
    case Kinds::HangingSign:
    case Kinds::WallBell: return saved.Record(kindId, frame, think, worldFlags, thinkDueTime);
    default: return saved.Record(kindId, frame, worldFlags, think, thinkDueTime);
    }
}

void Prop::Load(const SaveRecordGroup& group) {
    Entity::Load(group);
    // The emptied slots are not recorded, so they are worked out from the frame. A shop window
    // saved at frame 20 is past its dropFrame of 13 and loses them again.
    if (motion && frame >= motion->dropFrame) EmptyDroppedSlots();
}

// --- LightBeam

LightBeam::LightBeam(const MapKeys& keys) : Entity(keys), partDistance(keys.Float("interval", 40)) {
    kindId = Kind;
    worldFlags |= WorldFlag::OwnSurface;
    boundsMin = {-188, -16, -188};
    boundsMax = {188, 16, 188};
    drawn.kind = DrawKind::Slots;
    AddModelSlot(*this, "part0.trx");
    drawn.flags |= DrawFlag::NoLightSampling | DrawFlag::Translucent;
    drawn.faded = 160;
    Collision().LinkEntity(*this);
    ScheduleThink<&LightBeam::Think>(2 * StepSeconds);
    part = World().Create<AttachedPart>(Kinds::LightBeamPart);
    if (part) static_cast<AttachedPart*>(part.Get())->PlaceAt(*this, partDistance);
}

void LightBeam::Think() {
    constexpr float degreesPerStep = 0.333f;
    ScheduleThink<&LightBeam::Think>(StepSeconds);
    // A full turn takes about 1081 steps. Linking and placing the part follow, so that both use
    // the new yaw.
    eulerAngles.y += degreesPerStep;
    Collision().LinkEntity(*this);
    if (part) static_cast<AttachedPart*>(part.Get())->PlaceAt(*this, partDistance);
}

void LightBeam::OnFreed() {
    if (part) World().Free(*part);
}

void LightBeam::ListSaved(SavedFields& saved) {
    saved.Record(Kinds::LightBeam, thinkDueTime);
}
