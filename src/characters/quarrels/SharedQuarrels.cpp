/*
 * Spreads hostility in two ways. TakeGroupAlong brings in all living members of a named group, at
 * once or after their own delay, while ShareQuarrels hands one character's hostile relations on to
 * another, either by starting the quarrel anew or by copying the record.
 */
#include "characters/decisions/CharacterDecisions.h"
#include "characters/decisions/DelayedDecisions.h"
#include "characters/quarrels/CharacterQuarrels.h"
#include "entities/Character.h"
#include "entities/LevelRecord.h"
#include "entities/Sides.h"
#include "world/CharacterRelations.h"
#include "world/EntitySearch.h"
#include "world/EntityWorld.h"

#include <utility>

// How one character's quarrel becomes that of others.

void CharacterQuarrels::JoinFight(Character& entity, Character& enemy) {
    MakeHostile(entity, enemy);
    if (Relation* relation = Relations().FindRelation(entity, enemy))
        relation->Notice(enemy.position, Level().levelTime);
}

// A group acts once: its name is used up. Those who still hide keep it.
void CharacterQuarrels::TakeGroupAlong(Character& entity, Character& enemy) {
    const std::string group = std::exchange(entity.groupName, {});
    // The name is spent even when this returns early. Whoever calls this must do so before the
    // character's own quarrel is marked MadeHostile, or nobody is taken along.
    if (Relations().HasFlag(entity, enemy, RelationFlag::MadeHostile)) return;
    for (Entity* other : ActiveEntities()) {
        Character* member = other->AsCharacter();
        if (!member || member->deathState != DeathState::Alive || member->groupName != group) continue;
        if (!Relations().HasPlaces(*member, enemy)) continue;
        member->groupName.clear();
        if (member->reaction.joinDelay == 0) JoinFight(*member, enemy);
        else if (auto* helper = World().Create<QuarrelJoiner>())
            helper->Start(*member, enemy, member->reaction.joinDelay);
    }
}

void CharacterQuarrels::ShareQuarrels(Character& from, Character& other) {
    // On the player's side only those with a leader give or take quarrels.
    auto isAlone = [](const Character& entity) { return entity.side == Side::Player && !entity.leader; };
    if (!Relations().HasPlaces(from, other) || isAlone(other) || isAlone(from)) return;
    Relations().ForEachRelation(from, RelationState::Hostile, [&](const Relation& quarrel) {
        Character* enemy = World().GetCharacter(quarrel.otherSlot);
        if (!enemy || !Relations().HasPlaces(other, *enemy)) return;
        Relation* taken = Relations().FindRelation(other, *enemy);
        const bool hasJoined = taken && (taken->flags & RelationFlag::MadeHostile);
        // Somebody with a reaction delay gets a quarrel with the player through the regular calls,
        // not as a copied record. The returns here leave only the lambda, so the next quarrel
        // still follows.
        if (other.reaction.delay > 0 && enemy->isPlayer && !hasJoined && (quarrel.flags & RelationFlag::MadeHostile)) {
            if (quarrel.flags & RelationFlag::OnlyForWeapon) return FightWeapon(other, *enemy);
            return MakeHostile(other, *enemy);
        }
        if (!taken) {
            // The copy brings everything the first one remembers, so the open question and the
            // time must be reset for the new owner.
            Relations().GetTable()->Set(other.relationPlace, enemy->relationPlace, quarrel);
            taken = Relations().FindRelation(other, *enemy);
            taken->question = Question::None;
            taken->stateTime = Level().levelTime;
            if (!other.walk.target) SendToAlarm(other); // he won't meet that one as a stranger any more
        }
        if (taken->state != RelationState::Hostile) Relations().SetRelationState(*taken, RelationState::Hostile);
        constexpr int32_t cause = RelationFlag::MadeHostile | RelationFlag::OnlyForWeapon;
        if (taken->flags & RelationFlag::MadeHostile) return;
        // Only the two cause bits are replaced, so greetings and the like survive. OnlyForWeapon
        // has to come along, since CalmComrades makes peace just for those who carry it.
        taken->flags = (taken->flags & ~cause) | (quarrel.flags & cause);
        taken->aimsUntil = quarrel.aimsUntil;
    });
}
