/*
 * Handles a character's arrival at its goal: the point fires its path targets, sound and combat
 * label, picks the next point, and sends the character on, makes it wait or leaves it standing.
 * The goal is either walk.target or hunt.place, and the next point goes into whichever of the two
 * matched. That has to happen before SendOn, which reads the goal back from the character, and the
 * story step plays last, after any new role has started.
 */
#include "characters/markers/RoutePoint.h"

#include "assets/sounds/SoundEventCatalogue.h"
#include "entities/Character.h"
#include "entities/LevelRecord.h"
#include "entities/MapKeys.h"
#include "entities/SavedFields.h"
#include "entities/SaveRecords.h"
#include "entities/Storyteller.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"
#include "world/physics/EntityMovement.h"
#include "world/physics/Pose.h"
#include "world/sound/SoundSystem.h"

#include <utility>

RoutePoint::RoutePoint(int32_t kind, const MapKeys& keys)
    : Entity(keys), combatLabel(keys.Text("combat_target")), storyStep(keys.Text("story_step")) {
    constexpr float aboveFloor = 4;
    const bool isOnFloor = kind == Kinds::WalkPoint;
    kindId = kind;
    if (label.empty()) {
        // Nothing can name a point without a label, so it goes before it is linked for collision.
        World().Free(*this);
        return;
    }
    collisionKind = CollisionKind::Trigger;
    worldFlags |= WorldFlag::Hidden;
    answersTouch = true;
    boundsMin = isOnFloor ? Vector3{-16, -16, -24} : Vector3{-8, -8, -8};
    boundsMax = isOnFloor ? Vector3{16, 16, 42} : Vector3{8, 8, 8};
    if (isOnFloor) {
        DropToFloor(*this);
        position.z += aboveFloor;
    }
    Collision().LinkEntity(*this);
}

void RoutePoint::Touch(Entity* other, const Contact&) {
    Character* walker = other->AsCharacter();
    if (!walker) return;
    // A reference, so the assignment below replaces the very goal that was reached. A passer-by
    // with another goal fails the next check.
    EntityRef& goal = walker->walk.target == this ? walker->walk.target : walker->hunt.place;
    if (goal != this || !walker->IsAlive()) return;
    if (!labels.path.empty()) UsePathTargets(*this, walker);
    if (!givenName.empty()) Sound().Play(SoundEventCatalogue::FindEvent(givenName), walker);
    if (!combatLabel.empty()) walker->plan.nextCombatLabel = combatLabel;
    goal = ChooseNext(*walker);
    SendOn(*walker);
    if (!storyStep.empty()) Story().Now().PlayStep(*walker, storyStep);
}

void UsePathTargets(Entity& point, Entity* user) {
    // UseTargets must find the path label in the place of the target, and ChooseNext needs the
    // real target afterwards. With target "b" and path "door" the point reads "door" during the
    // call and "b" again after it.
    std::string next = std::exchange(point.labels.target, point.labels.path);
    World().UseTargets(point, user);
    point.labels.target = std::move(next);
}

Entity* RoutePoint::ChooseNext(Character& character) const {
    Entity* next = World().PickRandomByLabel(labels.target);
    if (!next || !(next->spawnOptions & RoutePointOption::ReachedAtOnce)) return next;
    character.position = next->position;
    // Puts the bottom of the character's box level with that of the point: with a point that
    // begins at -8 and a character at -24 this adds 16.
    character.position.z += next->boundsMin.z - character.boundsMin.z;
    Collision().LinkEntity(character);
    return World().PickRandomByLabel(next->labels.target);
}

void RoutePoint::SendOn(Character& character) const {
    if (waitTime != 0) {
        character.travel.pathWaitUntil = Level().levelTime + waitTime;
        return StartRole(character, MoveRole::Stand);
    }
    if (character.hunt.place) {
        WantToFace(character, character.hunt.place->position);
        character.hunt.place->stateFlags |= StateFlag::DrawsRunners;
    } else if (character.walk.target) {
        character.labels.target = character.walk.target->labels.target;
        WantToFace(character, character.walk.target->position);
    } else {
        character.labels.target.clear();
        StartRole(character, MoveRole::Stand);
    }
}

void RoutePoint::ListSaved(SavedFields& saved) {
    saved.Record(SavedRecord::RoutePoint, labels.target);
}
