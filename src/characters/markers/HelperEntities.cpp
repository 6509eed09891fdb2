/*
 * Carries out work for characters after a delay, each piece in an entity of its own. Start stores
 * whom it concerns, and Think asks for the characters again when it is due, since they may be gone
 * by then. GoalSearch, QuarrelJoiner and Surprise put their work off as long as they have to wait;
 * PointErrand acts the first time. Having acted, or found nobody to act for, they free themselves,
 * while PlaceAside and Outlook simply run out after three and five seconds.
 */
#include "characters/markers/HelperEntities.h"

#include "characters/decisions/CharacterDecisions.h"
#include "characters/decisions/CharacterQuarrels.h"
#include "characters/decisions/CharacterReactions.h"
#include "entities/Character.h"
#include "entities/LevelRecord.h"
#include "entities/SavedFields.h"
#include "entities/Sides.h"
#include "world/CharacterRelations.h"
#include "world/EntitySearch.h"
#include "world/EntityWorld.h"
#include "world/Senses.h"

#include <algorithm>

void GoalSearch::Start(Character& character, float delay) {
    ownerEntity = &character;
    ScheduleThink<&GoalSearch::Think>(delay);
}

void GoalSearch::Think() {
    Character* character = ToCharacter(ownerEntity);
    // While the character lives and has a goal, it looks again every second; the search comes when
    // that goal is gone.
    if (character && character->navGoal && character->IsAlive()) return ScheduleThink<&GoalSearch::Think>(1);
    constexpr int32_t isOnRequest = ActorFlag::TakesCover | ActorFlag::StaysInCover;
    // Only both flags together hold the search back; a character with TakesCover alone is still
    // sent into hiding.
    if (character && !character->navGoal && (character->actorFlags & isOnRequest) != isOnRequest)
        Decisions().StayHiddenFrom(*character, character->enemy);
    World().Free(*this);
}

void PointErrand::Start(Character& character) {
    ownerEntity = &character;
    ScheduleThink<&PointErrand::Think>(character.delay);
}

void PointErrand::Think() {
    if (Character* character = ToCharacter(ownerEntity); character && character->IsAlive())
        Reactions().SendToCombatPoint(*character);
    World().Free(*this);
}

static constexpr float CountdownStep = 0.1f;

QuarrelJoiner::QuarrelJoiner() {
    kindId = Kind;
    ScheduleThink<&QuarrelJoiner::Think>(CountdownStep);
}

void QuarrelJoiner::Start(Entity& member, Entity& groupEnemy, float delay) {
    attachedEntity = &member;
    linkedEntity = &groupEnemy;
    interval = delay;
}

void QuarrelJoiner::Think() {
    // A delay of 0.25 goes to 0.15, 0.05 and -0.05, so the member joins on the third step, after
    // 0.3 seconds. Even a delay of 0 waits for one step.
    interval -= CountdownStep;
    if (interval > 0) return ScheduleThink<&QuarrelJoiner::Think>(CountdownStep);
    Character* member = ToCharacter(attachedEntity);
    Character* groupEnemy = ToCharacter(linkedEntity);
    if (member && groupEnemy && member->deathState == DeathState::Alive &&
        groupEnemy->deathState == DeathState::Alive) {
        const Relation* relation = Relations().FindRelation(*member, *groupEnemy);
        if (!relation || !(relation->flags & RelationFlag::MadeHostile)) Quarrels().JoinFight(*member, *groupEnemy);
    }
    World().Free(*this);
}

void QuarrelJoiner::ListSaved(SavedFields& saved) {
    saved.Record(Kind, attachedEntity, linkedEntity, interval);
}

static constexpr float LookAroundPause = 1;

Surprise::Surprise() {
    kindId = Kind;
    ScheduleThink<&Surprise::Think>(LookAroundPause);
}

void Surprise::Start(Character& character, Character& noticed) {
    ownerEntity = &character;
    attachedEntity = &noticed;
    timeStamp = Level().levelTime + character.reactionDelay;
    // With a delay of 2.5 from time 10 it looks at 11, 12 and 12.5, unless something shortens the
    // wait.
    ScheduleThink<&Surprise::Think>(std::min(character.reactionDelay, LookAroundPause));
}

// Who has come to fight doesn't go on waiting in the open, before his enemy's eyes.
void Surprise::Think() {
    Character* character = ToCharacter(ownerEntity);
    Character* noticed = ToCharacter(attachedEntity);
    const bool isSeen = character && noticed && CanSee(*noticed, *character);
    const bool isExposed = isSeen && character->side > Side::Player && !HasErrand(*character) &&
                           !(character->actorFlags & ActorFlag::TakesCover);
    // The earlier time wins, so looking again doesn't push the end back: exposed at 11, the
    // character acts at 12 instead of 12.5.
    if (isExposed) timeStamp = std::min(timeStamp, Level().levelTime + LookAroundPause);
    // A delay that is set to 0 during the wait ends it at the next look.
    const bool isRoused = character && character->reactionDelay == 0;
    const float timeLeft = isRoused ? 0 : timeStamp - Level().levelTime;
    if (character && noticed && timeLeft > 0.01f) {
        if (isSeen) Decisions().CrouchFor(*character, timeLeft);
        return ScheduleThink<&Surprise::Think>(std::min(timeLeft, LookAroundPause));
    }
    if (character && noticed) {
        // Asked before JoinFight, so that the answer doesn't depend on what joining does to the
        // relation.
        const Relation* opinion = Relations().FindRelation(*character, *noticed);
        const bool isOverWeapon = opinion && (opinion->flags & RelationFlag::OnlyForWeapon);
        character->reactionDelay = 0;
        Quarrels().JoinFight(*character, *noticed);
        if (isOverWeapon) Quarrels().FightWeapon(*character, *noticed);
        character->actorFlags &= ~ActorFlag::ReactionPending;
    }
    World().Free(*this);
}

void Surprise::ListSaved(SavedFields& saved) {
    saved.Record(Kind, ownerEntity, attachedEntity, timeStamp);
}

void Surprise::RestoreLinks(const SaveRecordGroup& group) {
    // The links come first: without them ownerEntity doesn't lead to the character whose flag is
    // set again.
    Entity::RestoreLinks(group);
    if (Character* character = ToCharacter(ownerEntity)) character->actorFlags |= ActorFlag::ReactionPending;
}

// Also of one that comes out of a save.
PlaceAside::PlaceAside() {
    constexpr float lifetime = 3;
    kindId = Kind;
    ScheduleThink<&PlaceAside::Think>(lifetime);
}

void PlaceAside::Start(Entity* owner, Vector3 point) {
    ownerEntity = owner;
    position = point;
    effectRadius = 0;
}

void PlaceAside::Release() {
    // Every active character is looked at, not only the owner, or a walker could keep a pointer to
    // the freed point.
    for (Entity* entity : ActiveEntities())
        if (Character* character = entity->AsCharacter(); character && character->walkTarget == this)
            character->walkTarget = nullptr;
    FreeSelf();
}

Outlook::Outlook() {
    constexpr float lifetime = 5;
    kindId = Kind;
    stateFlags = StateFlag::DrawsRunners;
    ScheduleThink<&Entity::FreeSelf>(lifetime);
}
