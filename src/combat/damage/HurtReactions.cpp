/*
 * Decides what a living character does about being hurt, and what a label fired by its health sets
 * off. A report of damage first drops a goal that is nearly reached, then deals with a companion
 * struck by a player of its own team, and last settles the relation between victim and attacker.
 * The middle step may change the victim's team and enemy, which the last step reads, so the order
 * matters.
 */
#include "characters/base/ActorRelationTable.h"
#include "characters/decisions/MonsterReactions.h"
#include "combat/damage/DamageSystem.h"
#include "entities/Entity.h"
#include "entities/MapDescriptor.h"
#include "entities/Sides.h"
#include "world/EntityPairTable.h"
#include "world/EntityWorld.h"
#include "world/speech/VoiceLineBank.h"

// How characters take it that somebody hurts them.

namespace {

bool IsAlive(const Entity& entity) {
    return entity.health >= 1 && (entity.isPlayer || entity.IsActor());
}

// A hurt character that has nearly reached its point gives the point up and looks around first.
void ReleaseNearGoal(Entity& victim) {
    // A victim that has the flag but no goal counts as near, so the flag is cleared for it too.
    bool isNear = !victim.navGoal || Distance(victim.position, victim.navGoal->position) < 48;
    if (!(victim.actorState.flags & ActorFlag::GoingToGoal) || !isNear) return;
    victim.actorState.flags &= ~ActorFlag::GoingToGoal;
    victim.navGoal = nullptr;
    victim.holdUntil = Level().levelTime + 2;
}

void Complain(Entity& victim, Entity& player) {
    if (victim.bodyKind == BodyKind::FirstVoice) VoiceLines().SayLine(victim, &player, 16, 0, 2);
    if (victim.bodyKind == BodyKind::SecondVoice) VoiceLines().SayLine(victim, &player, 97, 0, 4);
}

void MoveToHostile(const Entity& owner, const Entity& other) {
    ActorRelation* relation = Pairs().FindRelation(owner, other);
    if (relation) Pairs().SetRelationState(*relation, RelationState::Hostile);
}

void TurnAgainst(Entity& character, Entity& enemy) {
    MoveToHostile(character, enemy);
    Pairs().MakeHostile(character, enemy);
    character.enemy = &enemy;
}

// A companion who has had enough of the player. The player's other companions take his side.
void TurnOnPlayer(Entity& victim, Entity& player) {
    Pairs().ForEachParticipant([&](Entity& companion) {
        if (companion.team != Team::Player || companion.followTarget != &player) return;
        if (!Pairs().FindRelation(companion, victim)) return;
        MoveToHostile(victim, companion);
        TurnAgainst(companion, victim);
    });
    victim.team = Team::None;
    victim.followTarget = nullptr;
    TurnAgainst(victim, player);
}

void BlamePlayer(Entity& victim, Entity& player, float damage) {
    if (damage > 40) victim.playerHitCount = 1;
    bool isBusy = victim.enemy;
    // Read before the count goes up: a first blow of 10 finds 0 and brings a complaint, the second
    // finds 1 and turns the victim if the two have a relation. A blow of 50 sets the count to 1
    // above, so it is enough by itself. Whoever already has an enemy just complains.
    bool hadEnough = !isBusy && victim.playerHitCount > 0 && Pairs().FindRelation(victim, player);
    if (!isBusy) ++victim.playerHitCount;
    if (hadEnough) TurnOnPlayer(victim, player);
    else Complain(victim, player);
}

} // namespace

void DamageSystem::NotifyHurtNpc(Entity& victim, Entity* attacker, float damage) {
    if (!attacker || !IsAlive(victim) || !IsAlive(*attacker)) return;
    ReleaseNearGoal(victim);
    if (attacker == &victim) return;
    if (attacker->isPlayer && victim.enemy != attacker && victim.team == attacker->team && victim.team == Team::Player)
        BlamePlayer(victim, *attacker, damage);

    ActorRelation* relation = Pairs().FindRelation(victim, *attacker);
    if (!relation) {
        // Evaluating the pair may create the record, hence the second lookup. If there is still
        // none, or the two are allied, nothing more happens.
        Pairs().EvaluatePair(victim, *attacker, Distance(victim.position, attacker->position));
        relation = Pairs().FindRelation(victim, *attacker);
    }
    if (!relation || relation->state == RelationState::Allied) return;
    if (relation->state != RelationState::Hostile || !(relation->flags & RelationFlag::MadeHostile))
        Pairs().MakeHostile(victim, *attacker);
    // TurnOnPlayer has already made the player the enemy, so no chase is started on top of that.
    if (attacker->isPlayer && attacker->team != victim.team && victim.enemy != attacker)
        Reactions().StartChase(victim, *attacker);
}

void DamageSystem::FireHealthTrigger(Entity& damaged, std::string_view label) {
    Entity* named = World().FindNextByLabel(2, label);
    if (!named) return;
    constexpr int32_t scriptedSequence = 64;
    constexpr int32_t firstTrigger = 172, lastTrigger = 183;
    if (named->kindId == scriptedSequence || (named->kindId >= firstTrigger && named->kindId <= lastTrigger)) {
        named->DispatchUse(&damaged, &damaged);
        return;
    }
    // A dead one can still set off the kinds above, but it can't run anywhere.
    if (damaged.health < 1) return;
    damaged.walkTarget = named;
    damaged.actorState.flags |= ActorFlag::HasGoal;
    damaged.actorState.flags &= ~ActorFlag::GoingToGoal;
    damaged.SetMove(damaged.actorState.roleMoves[MoveRole::Run]);
    named->actorState.flags |= ActorFlag::TakenAsGoal;
}
