/*
 * Switches a brush between rest and a fixed turning speed, and keeps its loop sound in step. The
 * angular velocity is itself the switch: zero means off, and Use, Touch and the sound all read it.
 * Loading and the start of a level therefore only have to derive the sound from it again.
 */
#include "objects/brushes/RotatingBrush.h"

#include "assets/sounds/SoundEventCatalogue.h"
#include "assets/sounds/ThingSounds.h"
#include "entities/Character.h"
#include "entities/MapKeys.h"
#include "entities/SavedFields.h"
#include "world/EntityModels.h"
#include "world/sound/LoopSound.h"

// Does nothing to things that aren't characters, nor to characters without such a move.
static void StepBack(Entity& entity) {
    Character* actor = entity.AsActor();
    if (!actor) return;
    if (int32_t move = actor->roleMoves[MoveRole::GoalWalkBack]; move != 0) actor->SetMove(move);
}

RotatingBrush::RotatingBrush(const MapKeys& keys) : Entity(keys) {
    kindId = Kind;
    collisionKind = CollisionKind::Brush;
    const bool stops = (spawnOptions & RotatingBrushOption::Stops) != 0;
    moveKind = stops ? MoveKind::Stop : MoveKind::Push;
    if (stops && damage == 0) damage = 2; // what is harmless passes through people
    // Yaw unless an option says otherwise; roll wins if both others are set, as it is tested last.
    // Reversed yaw at speed 50 gives {0, -50, 0}.
    Vector3 axis{0, 1, 0};
    if (spawnOptions & RotatingBrushOption::PitchAxis) axis = {1, 0, 0};
    if (spawnOptions & RotatingBrushOption::RollAxis) axis = {0, 0, 1};
    if (spawnOptions & RotatingBrushOption::Reverse) axis = -axis;
    turn = axis * keys.Float("speed", 100);
    answersUse = true;
    // This goes through Use, so turn must have its value by now.
    if (spawnOptions & RotatingBrushOption::RunsAtOnce) Use(nullptr, nullptr);
    SetBrushModel(*this, model.name);
}

void RotatingBrush::Use(Entity*, Entity*) {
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
    if (!Identical(angularVelocity, ZeroVector)) StepBack(*other);
}

void RotatingBrush::Blocked(Entity* other) {
    StepBack(*other);
}

// The speed in turn isn't saved, because the constructor works it out from the map keys.
void RotatingBrush::ListSaved(SavedFields& saved) {
    saved.Record(Kinds::RotatingBrush, answersTouch, angularVelocity);
}

void RotatingBrush::Load(const SaveRecordGroup& group) {
    Entity::Load(group);
    SoundWhileItTurns();
}

// The journey has ended its sound.
void RotatingBrush::ResumeAtLevelStart() {
    SetLoopSound(*this, {});
    SoundWhileItTurns();
}
