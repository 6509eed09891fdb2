/*
 * Decisions that have to wait are kept here as entities that think for themselves. Start names the
 * character and sets the delay; Think then asks whether the characters are still there and the
 * reason still holds, acts or waits on, and frees its entity when done. Because anybody may die or
 * vanish during the wait, the references are turned into characters anew at each think and tested
 * before use.
 */
#include "characters/decisions/DelayedDecisions.h"

#include "characters/decisions/NavigationGoals.h"
#include "characters/quarrels/CharacterQuarrels.h"
#include "characters/quarrels/Fighting.h"
#include "entities/Character.h"
#include "entities/LevelRecord.h"
#include "entities/SavedFields.h"
#include "world/CharacterRelations.h"
#include "world/EntityWorld.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"

#include <algorithm>

void GoalSearch::Start(Character& character, float delay) {
    ownerEntity = &character;
    ScheduleThink<&GoalSearch::Think>(delay);
}

void GoalSearch::Think() {
    Character* character = ToCharacter(ownerEntity);
    // While the character still has a goal, the search asks again each second.
    if (character && character->hunt.place && character->IsAlive()) return ScheduleThink<&GoalSearch::Think>(1);
    // Somebody who already stays in cover needs no new hiding place; the search just ends.
    if (character && !character->hunt.place && !(character->hunt.takesCover && character->hunt.staysInCover))
        StayHiddenFrom(*character, character->enemy);
    World().Free(*this);
}

void PointErrand::Start(Character& character) {
    ownerEntity = &character;
    ScheduleThink<&PointErrand::Think>(character.delay);
}

void PointErrand::Think() {
    if (Character* character = ToCharacter(ownerEntity); character && character->IsAlive())
        SendToCombatPoint(*character);
    World().Free(*this);
}

static constexpr float CountdownStep = 0.1f;

QuarrelJoiner::QuarrelJoiner() {
    kindId = Kind;
    // Start sets no think of its own; the countdown begun here carries the joiner on.
    ScheduleThink<&QuarrelJoiner::Think>(CountdownStep);
}

void QuarrelJoiner::Start(Entity& newMember, Entity& enemy, float delay) {
    member = &newMember;
    groupEnemy = &enemy;
    secondsLeft = delay;
}

void QuarrelJoiner::Think() {
    // A delay of 0.25 leaves 0.15, then 0.05, then -0.05, so the member joins at the third think,
    // after about 0.3 seconds.
    secondsLeft -= CountdownStep;
    if (secondsLeft > 0) return ScheduleThink<&QuarrelJoiner::Think>(CountdownStep);
    Character* joining = ToCharacter(member);
    Character* enemy = ToCharacter(groupEnemy);
    // Both must still be alive, and a member who has been made hostile to this enemy already isn't
    // turned against him twice.
    if (joining && enemy && joining->deathState == DeathState::Alive && enemy->deathState == DeathState::Alive &&
        !Relations().HasFlag(*joining, *enemy, RelationFlag::MadeHostile))
        JoinFight(*joining, *enemy);
    World().Free(*this);
}

void QuarrelJoiner::ListSaved(SavedFields& saved) {
    saved.Record(Kind, member, groupEnemy, secondsLeft);
}

static constexpr float LookAroundPause = 1;

Surprise::Surprise() {
    kindId = Kind;
    ScheduleThink<&Surprise::Think>(LookAroundPause);
}

void Surprise::Start(Character& character, Character& other) {
    ownerEntity = &character;
    noticed = &other;
    endTime = Level().levelTime + character.reaction.delay;
    // This replaces the constructor's pause. A delay of 2.5 gives thinks after 1, 2 and 2.5
    // seconds, so a change of mind is noticed within a second.
    ScheduleThink<&Surprise::Think>(std::min(character.reaction.delay, LookAroundPause));
}

void Surprise::Think() {
    Character* character = ToCharacter(ownerEntity);
    Character* other = ToCharacter(noticed);
    // Whoever clears isPending calls the surprise off; it then frees itself without a fight.
    const bool isMeantStill = character && other && character->reaction.isPending;
    if (!isMeantStill) return World().Free(*this);
    // A delay set to 0 from outside ends the wait at the next think, whatever endTime says.
    const float timeLeft = character->reaction.delay == 0 ? 0 : endTime - Level().levelTime; // he may be roused
    if (timeLeft > 0.01f) {
        if (CanSee(*other, *character)) CrouchFor(*character, timeLeft);
        return ScheduleThink<&Surprise::Think>(std::min(timeLeft, LookAroundPause));
    }
    const bool isOverWeapon = Relations().HasFlag(*character, *other, RelationFlag::OnlyForWeapon);
    character->reaction.delay = 0;
    if (isOverWeapon) FightWeapon(*character, *other);
    else JoinFight(*character, *other);
    character->reaction.isPending = false;
    // He may still be crouching from the wait above.
    if (IsCrouched(*character)) RiseToFeet(*character);
    World().Free(*this);
}

void Surprise::ListSaved(SavedFields& saved) {
    saved.Record(Kind, ownerEntity, noticed, endTime);
}

void Surprise::RestoreLinks(const SaveRecordGroup& group) {
    Entity::RestoreLinks(group);
    // The mark isn't among the fields saved above, and without it the first think after loading
    // would drop the surprise. The base call comes first because ownerEntity is needed here.
    if (Character* character = ToCharacter(ownerEntity)) character->reaction.isPending = true;
}
