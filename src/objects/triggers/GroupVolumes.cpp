/*
 * Steers characters through volumes, some by touch and some by use. Touching ones hold back
 * pursuers, set a side on an intruder or send a character to a lift; the used ones go through the
 * active entities and pick out whoever stands in the right place. Quarrels are kept in the shared
 * relations, so ending or starting one means changing the record there as well as the character.
 */
#include "objects/triggers/GroupVolumes.h"

#include "assets/map/MapFormat.h"
#include "characters/decisions/DelayedDecisions.h"
#include "characters/decisions/NavigationGoals.h"
#include "characters/quarrels/CharacterQuarrels.h"
#include "entities/Character.h"
#include "entities/LevelRecord.h"
#include "entities/MapKeys.h"
#include "entities/SavedFields.h"
#include "foundation/RandomNumbers.h"
#include "objects/movers/Mover.h"
#include "world/CharacterRelations.h"
#include "world/collision/CollisionWorld.h"
#include "world/collision/MapVisibility.h"
#include "world/EntityModels.h"
#include "world/EntitySearch.h"
#include "world/EntityWorld.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"

GroupVolume::GroupVolume(int32_t kind, const MapKeys& keys) : Entity(keys) {
    kindId = kind;
}

// --- PursuitLimit

PursuitLimit::PursuitLimit(const MapKeys& keys) : GroupVolume(Kind, keys), temperament(keys.Int("temperament")) {
    BecomeVolume(*this);
}

static bool HasGoalSearch(const Character& character) {
    for (const Entity* search : EntitiesOfKind(GoalSearch::Kind))
        if (search->ownerEntity == &character) return true;
    return false;
}

void PursuitLimit::Touch(Entity* other, const Contact&) {
    constexpr float forgottenFor = 5;
    constexpr float letAloneFor = 2;
    Character* actor = other->AsActor();
    // Holds back those of its side up to its own temperament: a limit of 3 stops a 3 and lets a 4
    // pass.
    if (!actor || actor->side != side || temperament < actor->temperament) return;
    if (!actor->enemy && IsOnRound(*actor)) return; // he pursues nobody
    actor->hunt.GiveUpPlace();
    // Noted now because enemy is cleared below, while the search at the end still depends on it.
    bool isFighting = actor->enemy;
    if (isFighting) {
        if (StayHiddenFrom(*actor, actor->enemy)) return;
        Relation* quarrel = Relations().FindRelation(*actor, *actor->enemy);
        if (!quarrel) return;
        // Dates the quarrel back and grants a truce: at level time 100 the state counts from 95
        // and the enemy is ignored until 102.
        quarrel->stateTime = Level().levelTime - forgottenFor;
        quarrel->ignoredUntil = Level().levelTime + letAloneFor;
        quarrel->flags |= RelationFlag::GivenUp;
        actor->enemy = nullptr;
        actor->hunt.place = actor->home;
    }
    actor->walk.target = actor->home;
    if (actor->home) actor->home->stateFlags |= StateFlag::DrawsRunners;
    // Touches can repeat while he stands here, so a character who has a search already gets no
    // second one.
    if (HasGoalSearch(*actor)) return;
    if (auto* helper = World().Create<GoalSearch>()) helper->Start(*actor, isFighting ? 3 : 1);
}

// --- AlarmVolume

AlarmVolume::AlarmVolume(const MapKeys& keys) : GroupVolume(Kind, keys) {
    if (side >= 1) BecomeVolume(*this);
}

void AlarmVolume::Touch(Entity* other, const Contact&) {
    constexpr float pause = 0.5f;
    float now = Level().levelTime;
    // Spares a walk through all participants at each touch: after an alarm at 10, the next can
    // come at 10.5.
    if (lastAlarmTime > now - pause) return;
    lastAlarmTime = now;
    Character* intruder = other->AsCharacter();
    if (!intruder || intruder->side == side) return;
    Relations().ForEachParticipant([&](Character& member) {
        if (member.side == side && member.IsAlive() && member.isActive) Alarm(member, *intruder);
    });
}

// Whoever had met him before goes for him; the others only when they notice him.
void AlarmVolume::Alarm(Character& member, Character& intruder) {
    constexpr float longAgo = -999;
    const Relation* relation = Relations().FindRelation(member, intruder);
    if (relation && (relation->flags & RelationFlag::MadeHostile)) return;
    // Must be settled before MakeHostile, after which a relation can exist for a stranger too. For
    // the same reason the relation is looked up again below.
    const bool isStranger = !relation;
    MakeHostile(member, intruder);
    Relation* quarrel = Relations().FindRelation(member, intruder);
    if (!quarrel) return;
    if (isStranger) {
        quarrel->stateTime = longAgo;
        return;
    }
    const float sinceNoticed = Level().levelTime - quarrel->stateTime;
    // Noticed 2 seconds ago, the intruder is dealt with at once; after 5 seconds only if he is in
    // the visible set, after 7 not at all.
    const bool isNear =
        sinceNoticed < 3 ||
        (sinceNoticed <= 6 && Collision().Visibility().IsInVisibleSet(intruder.position, member.position));
    if (isNear) EvaluatePair(member, intruder, Distance(member.position, intruder.position));
}

// --- DangerVolume

DangerVolume::DangerVolume(const MapKeys& keys) : GroupVolume(Kind, keys) {
    BecomeVolume(*this);
    // Set after BecomeVolume, so that this volume works by use alone whatever the shared setup
    // chose.
    answersTouch = false;
    answersUse = true;
}

static bool IsInsideOrBelow(const Entity& volume, const Character& actor) {
    const Vector3 place = actor.position, low = volume.absBoundsMin, high = volume.absBoundsMax;
    // Has no lower limit in height: with a volume from 100 to 200, somebody at 40 counts.
    // CompanionVolume adds that limit itself.
    return place.x > low.x && place.x < high.x && place.y > low.y && place.y < high.y && place.z < high.z;
}

void DangerVolume::Use(Entity*, Entity*) {
    for (Entity* entity : ActiveEntities()) {
        Character* actor = entity->AsActor();
        if (actor && actor->IsAlive() && IsInsideOrBelow(*this, *actor) && Random().RandomInt(2) == 0)
            RunOutOf(*actor, *this);
    }
}

// --- CompanionVolume

CompanionVolume::CompanionVolume(const MapKeys& keys) : GroupVolume(Kind, keys) {
    BecomeVolume(*this);
    answersTouch = false;
    answersUse = true;
}

void CompanionVolume::Use(Entity*, Entity*) {
    for (Entity* entity : ActiveEntities()) {
        Character* actor = entity->AsActor();
        const bool follows = actor && actor->IsAlive() && actor->leader && actor->leader->isPlayer;
        if (!follows || !IsInsideOrBelow(*this, *actor) || actor->position.z < absBoundsMin.z) continue;
        for (Entity* place : EntitiesWithLabel(labels.target)) {
            // Takes the first target with room for his body; if none has any, he stays where he
            // is.
            if (!IsBoxFree(place->position, actor->boundsMin, actor->boundsMax, actor, ContentMask::AllClips)) continue;
            actor->position = actor->previousPosition = place->position;
            if (Entity* marker = actor->orders.waitMarker) marker->position = place->position; // or he would go back
            actor->standingOn = nullptr;
            LoseRoute(*actor);
            // Linked at once, within the loop, so that the check for the next companion finds this
            // place taken.
            Collision().LinkEntity(*actor);
            break;
        }
    }
}

// --- LiftApproach

LiftApproach::LiftApproach(const MapKeys& keys) : GroupVolume(Kind, keys) {
    BecomeVolume(*this);
    ScheduleThink<&LiftApproach::Think>(0.1f);
}

// The lift is known only as long as there is what it needs.
void LiftApproach::Think() {
    // Looked up in a think and not in the constructor, when the other entities may not exist yet.
    // Without the path entity lift stays empty and Touch does nothing.
    if (!World().FindByLabel(labels.path)) return;
    lift = World().FindByLabel(labels.target);
}

void LiftApproach::Touch(Entity* other, const Contact&) {
    Character* actor = other->AsActor();
    const auto* mover = dynamic_cast<const Mover*>(lift.Get());
    if (!mover || !actor || actor->walk.target == lift) return;
    const MoverState state = mover->movePlan.state;
    // In any other state the lift isn't here or on its way back, so nobody is sent to it.
    if (state != MoverState::AtRest && state != MoverState::ComingBack) return;
    actor->walk.target = lift;
    actor->walk.isErrand = true;
}

void LiftApproach::ListSaved(SavedFields& saved) {
    // Records the labels and not the lift, which Think finds from them.
    saved.Record(Kind, labels.path, labels.target);
}
