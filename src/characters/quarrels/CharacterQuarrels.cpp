#include "characters/quarrels/CharacterQuarrels.h"

#include "characters/base/Actor.h"
#include "characters/decisions/CharacterDecisions.h"
#include "characters/decisions/DelayedDecisions.h"
#include "characters/quarrels/Blame.h"
#include "characters/quarrels/CharacterReactions.h"
#include "characters/quarrels/PlayerWeapon.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/HudEvent.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "entities/Sides.h"
#include "world/CharacterRelations.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntitySearch.h"
#include "world/EntityWorld.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"

#include <algorithm>
#include <utility>

bool WatchesFilm(const Entity& entity) {
    return IsFilmRunning() && (entity.isPlayer || entity.side == Side::Player);
}

void CharacterQuarrels::MakeHostile(Character& entity, Character& enemy) {
    if (!Relations().HasPlaces(entity, enemy) || enemy.isImmune) return;
    if (enemy.isPlayer && !entity.groupName.empty()) TakeGroupAlong(entity, enemy);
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

void CharacterQuarrels::FightWeapon(Character& entity, Character& player) {
    constexpr float timeToAim = 1;
    const bool isFirst = !Relations().HasFlag(entity, player, RelationFlag::MadeHostile);
    MakeHostile(entity, player);
    Relation* relation = Relations().FindRelation(entity, player);
    if (!relation) return;
    relation->flags |= RelationFlag::OnlyForWeapon;
    relation->Notice(player.position, Level().levelTime);
    if (!isFirst || !(relation->flags & RelationFlag::MadeHostile)) return;
    relation->aimsUntil = std::max(Level().levelTime, relation->graceUntil) + timeToAim;
    Relations().ForEachParticipant([&](const Character& comrade) { // who joins them doesn't fire first
        const Relation* quarrel = Relations().FindRelation(comrade, player);
        const bool isTheSame = comrade.side == entity.side && quarrel && (quarrel->flags & RelationFlag::OnlyForWeapon);
        if (isTheSame) relation->aimsUntil = std::max(relation->aimsUntil, quarrel->aimsUntil);
    });
    ShowInHud(News::Lesson{WeaponLesson});
}

bool IsStillAiming(const Character& entity) {
    const Character* player = entity.enemy;
    if (!player || !player->isPlayer || WasHeardShooting(*player, 0)) return false;
    const Relation* quarrel = Relations().FindRelation(entity, *player);
    return quarrel && (quarrel->flags & RelationFlag::OnlyForWeapon) && Level().levelTime < quarrel->aimsUntil;
}

void CharacterQuarrels::MakePeace(Character& entity, Character& enemy) {
    if (enemy.isPlayer)
        Relations().ForEachParticipant([&](Character& follower) {
            if (follower.leader != &enemy || &follower == &entity) return;
            MakePeace(entity, follower);
            MakePeace(follower, entity);
        });
    if (entity.enemy == &enemy) entity.enemy = nullptr;
    if (enemy.isPlayer) entity.reaction.isPending = false; // nor does he join in a moment
    Relation* relation = Relations().FindRelation(entity, enemy);
    if (!relation) return;
    Relations().SetRelationState(*relation, RelationState::Neutral);
    relation->flags &= ~(RelationFlag::MadeHostile | RelationFlag::OnlyForWeapon | RelationFlag::Chasing);
}

// Some join a fight later than their comrades, and look for cover until then, unless they have come for it. Not before
// a weapon close by.
bool CharacterQuarrels::NeedsAMoment(Character& entity, Character& enemy, const Relation& relation) {
    constexpr float closeBy = 200;
    if (entity.reaction.delay == 0 || !enemy.isPlayer || (relation.flags & RelationFlag::MadeHostile)) return false;
    if (!WatchesFilm(enemy) && Distance(entity.position, enemy.position) < closeBy) return false;
    if (entity.reaction.isPending) return true;
    auto* helper = World().Create<Surprise>();
    if (!helper) return false;
    entity.reaction.isPending = true;
    helper->Start(entity, enemy);
    const bool hasComeForHim = entity.spawnOptions & CharacterOption::ComesForPlayer;
    const bool hides = !hasComeForHim && StayHiddenFrom(entity, &enemy);
    if (!hides && CanSee(enemy, entity)) CrouchFor(entity, entity.reaction.delay);
    return true;
}

bool CharacterQuarrels::MayEngage(Character& entity, const Entity& target) {
    constexpr float leash = 512;
    constexpr float guardedArea = 256;
    const Character* leader = entity.leader;
    if (!leader || leader->orders.last.tone != Tone::Friendly) return true;
    if (Distance(entity.position, leader->position) > leash) return false;
    if (entity.attack.isClose) return Distance(target.position, leader->position) <= guardedArea;
    return CanSee(entity, target);
}

// People of the town cower when the player points a weapon about, and who can't fight before everybody.
static bool IsAfraid(const Character& entity, const Entity& enemy) {
    return !entity.CanFight() || (enemy.isPlayer && HasRole(entity, MoveRole::BackOff) && IsHarmless(entity));
}

// The player's friends keep out of his brawls, as long as he is well.
static bool Spares(const Character& entity, const Character& other) {
    if (entity.side != Side::Player) return false;
    const Character* leader = entity.leader;
    const bool endangers = leader && other.enemy == leader && leader->health < leader->maxHealth * 2 / 3;
    return IsHarmless(other) || (IsTownsman(other) && !endangers);
}

Character* CharacterQuarrels::FindNearestEnemy(Character& entity) {
    constexpr float remembered = 3;
    float now = Level().levelTime;
    Character* nearest = nullptr;
    float leastDistance = 0;
    Relations().ForEachRelation(entity, RelationState::Hostile, [&](const Relation& relation) {
        Character* other = World().GetCharacter(relation.otherSlot);
        if (!other || !other->isActive || !other->IsAlive() || (other->stateFlags & StateFlag::Untargetable)) return;
        if (WatchesFilm(*other) || Spares(entity, *other)) return;
        if (!(relation.flags & RelationFlag::MadeHostile) || relation.stateTime <= now - remembered) return;
        if (now <= relation.ignoredUntil || !MayEngage(entity, *other)) return;
        if (entity.hunt.takesCover) {
            constexpr float tooCloseToHide = 128;
            if (!CanSee(entity, *other)) return;
            entity.hunt.GiveUpPlace();
            if (relation.distance < tooCloseToHide) entity.hunt.holdsOutUntil = HoldsOutUntilAttack;
        }
        if (nearest && relation.distance >= leastDistance) return;
        nearest = other;
        leastDistance = relation.distance;
    });
    return nearest;
}

// Behind something, if there is a way.
static void Cower(Character& entity, Character& enemy) {
    float distance = Distance(entity.position, enemy.position);
    const bool stands = distance < 200 && !entity.IsTimid() && entity.CanFight();
    if (!stands && StayHiddenFrom(entity, &enemy)) return;
    entity.enemy = &enemy;
    if (stands) StartChase(entity, enemy);
    else if (distance > 800) StartRole(entity, MoveRole::Stand);
    else StartRole(entity, entity.boundsMax.z > CrouchedHeight ? MoveRole::BackOff : MoveRole::StandUp);
    SetCrouched(entity, false);
}

bool CharacterQuarrels::ChooseEnemyFromRelations(Character& entity) {
    if (entity.isImmune) return false;
    Character* chosen = FindNearestEnemy(entity);
    if (!chosen) return false;
    if (IsAfraid(entity, *chosen)) {
        if (chosen->isPlayer && !IsArmedPlayer(*chosen)) return false;
        Cower(entity, *chosen);
        return true;
    }
    StartChase(entity, *chosen);
    FightLeaderOf(entity, *chosen);
    return true;
}

void CharacterQuarrels::FightLeaderOf(Character& entity, const Character& enemy) {
    if (!enemy.leader) return;
    if (!Relations().HasFlag(entity, *enemy.leader, RelationFlag::MadeHostile)) MakeHostile(entity, *enemy.leader);
}
