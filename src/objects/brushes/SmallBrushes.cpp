/*
 * Holds three small brush entities that share no state: a volume that shows rain, a wall that a
 * use puts in or takes away, and a brush that a use sets turning or stops. Each constructor turns
 * map keys and options into a starting state. For the wall and the turning brush, Use then flips
 * that state, and the saved fields are the ones that change during play.
 */
#include "objects/brushes/SmallBrushes.h"

#include "assets/sounds/SoundEventCatalogue.h"
#include "assets/sounds/ThingSounds.h"
#include "combat/damage/DamageSystem.h"
#include "entities/Character.h"
#include "entities/EffectEvent.h"
#include "entities/GameState.h"
#include "entities/Kinds.h"
#include "entities/MapKeys.h"
#include "entities/SavedFields.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityModels.h"
#include "world/sound/LoopSound.h"

#include <algorithm>

// --- RainVolume

RainVolume::RainVolume(const MapKeys& keys) : Entity(keys), drops(keys.Int("size")) {
    kindId = Kind;
    collisionKind = CollisionKind::Brush;
    worldFlags |= WorldFlag::Hidden;
    // The rain is first shown a sixth of a second after the volume is made.
    ScheduleThink<&RainVolume::Think>(1.0f / 6);
    SetBrushModel(*this, modelName);
}

void RainVolume::Think() {
    // Zero or less stands for 400 drops, and more than 1000 are cut to 1000. The result is kept in
    // the field, so a later save holds the corrected number.
    drops = drops <= 0 ? 400 : std::min(drops, 1000);
    Vector3 extent, start;
    for (int axis = 0; axis < 3; ++axis) {
        // Whole units, two less than the box, so that the rain stays inside its sides. An axis
        // from 0 to 64 gives an extent of 62 and a start of 31; the shift rounds an odd length
        // down.
        const int32_t length = static_cast<int32_t>(boundsMax[axis] - boundsMin[axis]) - 2;
        extent[axis] = static_cast<float>(length);
        start[axis] = boundsMin[axis] + static_cast<float>(length >> 1);
    }
    ShowEffect({.kind = EffectKind::Rain, .position = start, .extent = extent, .count = static_cast<float>(drops)});
}

void RainVolume::ListSaved(SavedFields& saved) {
    saved.Record(Kinds::RainVolume, drops);
}

// --- SwitchableWall

SwitchableWall::SwitchableWall(const MapKeys& keys) : Entity(keys) {
    using namespace SwitchableWallOption;
    kindId = Kind;
    moveKind = MoveKind::Push;
    collisionKind = CollisionKind::Brush;
    if (spawnOptions & LetsShotsThrough) renderFlags |= RenderFlag::LetsShotsThrough;
    SetBrushModel(*this, modelName);
    // With none of these three options it is a plain solid wall that no use changes.
    if (spawnOptions & (Switchable | AgainAndAgain | StartsSolid)) {
        answersUse = true;
        if (spawnOptions & StartsSolid) {
            // A wall that starts solid can be switched without end, even if the map didn't ask for
            // it.
            spawnOptions |= AgainAndAgain;
        } else {
            collisionKind = CollisionKind::None;
            worldFlags |= WorldFlag::Hidden;
        }
    }
    Collision().LinkEntity(*this);
}

void SwitchableWall::Use(Entity*, Entity*) {
    // The flag is flipped but collisionKind is tested, so the two must agree beforehand: hidden
    // goes with None, visible with Brush. The constructor sets them up as such a pair.
    worldFlags ^= WorldFlag::Hidden;
    if (collisionKind == CollisionKind::None) {
        collisionKind = CollisionKind::Brush;
        Damage().KillBoxOccupants(*this);
    } else {
        collisionKind = CollisionKind::None;
    }
    // Linked again after either change, so that the collision world learns the new kind.
    Collision().LinkEntity(*this);
    // With Switchable alone the wall appears at the first use and then stays for good.
    if (!(spawnOptions & SwitchableWallOption::AgainAndAgain)) answersUse = false;
}

void SwitchableWall::ListSaved(SavedFields& saved) {
    // These are the three fields that Use changes. The option added for a solid start comes back
    // with the constructor.
    saved.Record(Kinds::SwitchableWall, collisionKind, worldFlags, answersUse);
}

// --- RotatingBrush

namespace {

void StepBack(Entity& entity) {
    Character* actor = entity.AsActor();
    if (!actor) return;
    if (int32_t move = actor->roleMoves[MoveRole::GoalWalkBack]; move != 0) actor->SetMove(move);
}

} // namespace

RotatingBrush::RotatingBrush(const MapKeys& keys) : Entity(keys) {
    kindId = Kind;
    collisionKind = CollisionKind::Brush;
    // Chooses how it treats what stands in its way: stop for it or push it.
    moveKind = (spawnOptions & RotatingBrushOption::Stops) ? MoveKind::Stop : MoveKind::Push;
    Vector3 axis{0, 1, 0};
    // The later test wins, so roll beats pitch. Roll with Reverse and no speed key gives {0, 0,
    // -100}.
    if (spawnOptions & RotatingBrushOption::PitchAxis) axis = {1, 0, 0};
    if (spawnOptions & RotatingBrushOption::RollAxis) axis = {0, 0, 1};
    if (spawnOptions & RotatingBrushOption::Reverse) axis = -axis;
    turn = axis * keys.Float("speed", 100);
    answersUse = true;
    if (spawnOptions & RotatingBrushOption::RunsAtOnce) Use(nullptr, nullptr);
    SetBrushModel(*this, modelName);
}

void RotatingBrush::Use(Entity*, Entity*) {
    // Any turning at all counts as on, so the next use stops it. Answering touch ends with the
    // turning.
    if (Identical(angularVelocity, ZeroVector)) {
        angularVelocity = turn;
        if (spawnOptions & RotatingBrushOption::ByTouchToo) answersTouch = true;
    } else {
        angularVelocity = ZeroVector;
        answersTouch = false;
    }
    SoundWhileItTurns();
}

// What turns from the beginning belongs to the noise of its place.
void RotatingBrush::SoundWhileItTurns() {
    const bool isHeard = !(spawnOptions & RotatingBrushOption::RunsAtOnce) && !Identical(angularVelocity, ZeroVector);
    SetLoopSound(*this, isHeard ? SoundEventCatalogue::Entry(ThingSound::Turning) : SoundEventId{});
}

void RotatingBrush::Touch(Entity* other, const Contact&) {
    // A touch can still arrive while it stands, and then moves nobody.
    if (!Identical(angularVelocity, ZeroVector)) StepBack(*other);
}

void RotatingBrush::Blocked(Entity* other) {
    StepBack(*other);
}

void RotatingBrush::ListSaved(SavedFields& saved) {
    saved.Record(Kinds::RotatingBrush, answersTouch, angularVelocity);
}

void RotatingBrush::Load(const SaveRecordGroup& group) {
    Entity::Load(group);
    // The loop sound isn't among the saved fields, so it is derived from the restored velocity.
    SoundWhileItTurns();
}

// The journey has ended its sound.
void RotatingBrush::ResumeAtLevelStart() {
    SetLoopSound(*this, {});
    SoundWhileItTurns();
}
