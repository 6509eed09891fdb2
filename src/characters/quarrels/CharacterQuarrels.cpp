/*
 * Starts, spreads and ends quarrels, which live as a state and flags in the relation from one
 * character to another. MakeHostile is the way in for the others: it takes the group along,
 * creates a missing record, and may put the quarrel off through NeedsAMoment. MadeHostile marks a
 * quarrel as really begun, OnlyForWeapon as one over the weapon alone. Calls nest, since a group
 * member comes back through JoinFight to MakeHostile, so names are cleared before anybody else is
 * called.
 */
#include "characters/quarrels/CharacterQuarrels.h"

#include "characters/base/Actor.h"
#include "characters/decisions/DelayedDecisions.h"
#include "characters/decisions/NavigationGoals.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "entities/Sides.h"
#include "world/CharacterRelations.h"
#include "world/EntitySearch.h"
#include "world/EntityWorld.h"
#include "world/Senses.h"

#include <utility>

bool WatchesFilm(const Entity& entity) {
    return IsFilmRunning() && (entity.isPlayer || entity.side == Side::Player);
}

// A group acts once: its name is used up. Those who still hide keep it.
static void TakeGroupAlong(Character& entity, Character& enemy) {
    // With the name emptied first, a nested MakeHostile for the same character finds no group and
    // can't start this again. It is used up even when the quarrel had begun before and nobody is
    // called.
    const std::string group = std::exchange(entity.groupName, {});
    if (Relations().HasFlag(entity, enemy, RelationFlag::MadeHostile)) return;
    for (Entity* other : ActiveEntities()) {
        Character* member = other->AsCharacter();
        if (!member || member->deathState != DeathState::Alive || member->groupName != group) continue;
        // Whoever has no place in the relations is passed over with his name intact, and can still
        // act on it later.
        if (!Relations().HasPlaces(*member, enemy)) continue;
        member->groupName.clear();
        if (member->reaction.joinDelay == 0) JoinFight(*member, enemy);
        else if (auto* helper = World().Create<QuarrelJoiner>())
            helper->Start(*member, enemy, member->reaction.joinDelay);
    }
}

// Some join a fight later than their comrades, and look for cover until then, unless they have come for it. Not when
// he is close by already.
static bool NeedsAMoment(Character& entity, Character& enemy, const Relation& relation) {
    if (entity.reaction.delay == 0 || !enemy.isPlayer || (relation.flags & RelationFlag::MadeHostile)) return false;
    // While a film runs, nearness doesn't count, and even a player close by leaves him his moment.
    if (!WatchesFilm(enemy) && Distance(entity.position, enemy.position) < Character::ThreatDistance) return false;
    // A Surprise is under way already, and a second one must not be started.
    if (entity.reaction.isPending) return true;
    auto* helper = World().Create<Surprise>();
    // Without a helper nobody would end the wait, so he turns hostile at once.
    if (!helper) return false;
    entity.reaction.isPending = true;
    helper->Start(entity, enemy);
    const bool hasComeForHim = entity.spawnOptions & CharacterOption::ComesForPlayer;
    // StayHiddenFrom acts as well as answers, so it must come last: it is not called for those who
    // have come for the player or are harmless.
    const bool hides = !hasComeForHim && !IsHarmless(entity) && StayHiddenFrom(entity, &enemy);
    if (!hides && CanSee(enemy, entity)) CrouchFor(entity, entity.reaction.delay);
    return true;
}

// May return with the quarrel not begun: when one of them has no place, when the enemy is immune,
// or when the character needs a moment first. In the last case the record exists, but without a
// new state or MadeHostile, so callers must look at the relation instead of taking hostility for
// granted.
void MakeHostile(Character& entity, Character& enemy) {
    if (!Relations().HasPlaces(entity, enemy) || enemy.isImmune) return;
    if (enemy.isPlayer && !entity.groupName.empty()) TakeGroupAlong(entity, enemy);
    // Looked up only after the group has been called, whose own calls may have changed the
    // relations.
    Relation* relation = Relations().FindRelation(entity, enemy);
    if (!relation) {
        relation = &Relations().CreateRecord(entity, enemy);
        relation->Notice(enemy.position, Level().levelTime);
        relation->distance = Distance(entity.position, enemy.position);
        if (!entity.walk.target) SendToAlarm(entity); // he won't meet that one as a stranger any more
    }
    if (NeedsAMoment(entity, enemy, *relation)) return;
    if (relation->state != RelationState::Hostile) Relations().SetRelationState(*relation, RelationState::Hostile);
    relation->flags &= ~RelationFlag::OnlyForWeapon;
    relation->flags |= RelationFlag::MadeHostile;
}

void JoinFight(Character& entity, Character& enemy) {
    MakeHostile(entity, enemy);
    // MakeHostile notes the enemy's place only in a new record. An older one is refreshed here.
    if (Relation* relation = Relations().FindRelation(entity, enemy))
        relation->Notice(enemy.position, Level().levelTime);
}

void FightWeapon(Character& entity, Character& player) {
    MakeHostile(entity, player);
    Relation* relation = Relations().FindRelation(entity, player);
    if (!relation) return;
    // Must follow MakeHostile, which clears this flag.
    relation->flags |= RelationFlag::OnlyForWeapon;
    relation->Notice(player.position, Level().levelTime);
}

void MakePeace(Character& entity, Character& enemy) {
    if (enemy.isPlayer)
        Relations().ForEachParticipant([&](Character& follower) {
            // Peace with the player is made in both directions for each of his followers, but
            // between the two named here only from entity to enemy.
            if (follower.leader != &enemy || &follower == &entity) return;
            MakePeace(entity, follower);
            MakePeace(follower, entity);
        });
    if (entity.enemy == &enemy) entity.enemy = nullptr;
    // Done before the relation is looked up, so that a pending surprise is called off even without
    // a record.
    if (enemy.isPlayer) entity.reaction.isPending = false; // nor does he join in a moment
    Relation* relation = Relations().FindRelation(entity, enemy);
    if (!relation) return;
    Relations().SetRelationState(*relation, RelationState::Neutral);
    // With Chasing gone, a later StartChase notes the enemy afresh.
    relation->flags &= ~(RelationFlag::MadeHostile | RelationFlag::OnlyForWeapon | RelationFlag::Chasing);
}

void FightLeaderOf(Character& entity, const Character& enemy) {
    if (!enemy.leader) return;
    // A second MakeHostile would clear OnlyForWeapon, and turn a quarrel over the leader's weapon
    // into a general one.
    if (!Relations().HasFlag(entity, *enemy.leader, RelationFlag::MadeHostile)) MakeHostile(entity, *enemy.leader);
}

void ShareQuarrels(Character& from, Character& other) {
    auto isAlone = [](const Character& entity) { return entity.side == Side::Player && !entity.leader; };
    if (!Relations().HasPlaces(from, other) || isAlone(other) || isAlone(from)) return;
    Relations().ForEachRelation(from, RelationState::Hostile, [&](const Relation& quarrel) {
        Character* enemy = World().GetCharacter(quarrel.otherSlot);
        if (!enemy || !Relations().HasPlaces(other, *enemy)) return;
        Relation* taken = Relations().FindRelation(other, *enemy);
        const bool hasJoined = taken && (taken->flags & RelationFlag::MadeHostile);
        // Someone who joins late has to go through MakeHostile to get his moment. Taking the
        // quarrel over directly, as below, would make him hostile at once.
        if (other.reaction.delay > 0 && enemy->isPlayer && !hasJoined && (quarrel.flags & RelationFlag::MadeHostile)) {
            if (quarrel.flags & RelationFlag::OnlyForWeapon) return FightWeapon(other, *enemy);
            return MakeHostile(other, *enemy);
        }
        if (!taken) {
            // The new record starts as a copy of the friend's, so the question and the time in it
            // are replaced by his own.
            Relations().GetTable()->Set(other.relationPlace, enemy->relationPlace, quarrel);
            taken = Relations().FindRelation(other, *enemy);
            taken->question = Question::None;
            taken->stateTime = Level().levelTime;
            if (!other.walk.target) SendToAlarm(other); // he won't meet that one as a stranger any more
        }
        if (taken->state != RelationState::Hostile) Relations().SetRelationState(*taken, RelationState::Hostile);
        constexpr int32_t cause = RelationFlag::MadeHostile | RelationFlag::OnlyForWeapon;
        if ((taken->flags & RelationFlag::MadeHostile) || !(quarrel.flags & RelationFlag::MadeHostile)) return;
        // Only the two flags for the cause are taken over. If the friend has both and this one has
        // only HeardOfCrime, he ends with all three. Had he MadeHostile of his own, the line above
        // would have kept his cause.
        taken->flags = (taken->flags & ~cause) | (quarrel.flags & cause);
    });
}
