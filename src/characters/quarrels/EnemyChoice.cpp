/*
 * Picks the nearest opponent from a character's hostile relations and sets it on him.
 * FindNearestEnemy sifts the relations, with Spares and MayEngage as filters, and
 * ChooseEnemyFromRelations then lets the fearful cower and the others give chase. The search isn't
 * free of effects: it can make a character leave its cover even if the choice comes to nothing in
 * the end.
 */
#include "characters/quarrels/CharacterQuarrels.h"

#include "characters/decisions/TakingCover.h"
#include "characters/quarrels/Blame.h"
#include "characters/quarrels/Fighting.h"
#include "characters/quarrels/PlayerWeapon.h"
#include "entities/BodySize.h"
#include "entities/Character.h"
#include "entities/LevelRecord.h"
#include "entities/Sides.h"
#include "world/CharacterRelations.h"
#include "world/EntityWorld.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"

// Whom somebody goes for of all with whom he has a quarrel.

bool MayEngage(Character& entity, const Entity& target) {
    constexpr float leash = 512;
    constexpr float guardedArea = 256;
    const Character* leader = entity.leader;
    if (!leader || leader->orders.last.tone != Tone::Friendly) return true;
    // Too far from his leader he may engage nobody. Within the leash, a close fighter goes by the
    // target's distance from the leader: 200 is allowed, 300 is not. The rest must see the target.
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
    // With a maximum of 90, a leader at 59 is in danger and one at 60 is not. This lifts the
    // protection of townsmen, never that of the harmless.
    const bool endangers = leader && other.enemy == leader && leader->health < leader->maxHealth * 2 / 3;
    return IsHarmless(other) || (IsTownsman(other) && !endangers);
}

static Character* FindNearestEnemy(Character& entity) {
    constexpr float remembered = 3;
    float now = Level().levelTime;
    Character* nearest = nullptr;
    float leastDistance = 0;
    Relations().ForEachRelation(entity, RelationState::Hostile, [&](const Relation& relation) {
        Character* other = World().GetCharacter(relation.otherSlot);
        if (!other || !other->isActive || !other->IsAlive() || (other->stateFlags & StateFlag::Untargetable)) return;
        if (WatchesFilm(*other) || Spares(entity, *other)) return;
        // At second 10, a relation whose state dates from second 7 is too old, one from 7.5 still
        // counts.
        if (!(relation.flags & RelationFlag::MadeHostile) || relation.stateTime <= now - remembered) return;
        if (now <= relation.ignoredUntil || !MayEngage(entity, *other)) return;
        if (entity.hunt.takesCover) {
            constexpr float tooCloseToHide = 128;
            if (!CanSee(entity, *other)) return;
            // Given up during the search, before distances are compared, so an enemy in sight
            // drives him out even if another is chosen.
            entity.hunt.GiveUpPlace();
            if (relation.distance < tooCloseToHide) entity.hunt.holdsOutUntil = HoldsOutUntilAttack;
        }
        // Compares the distances stored in the relations, not fresh ones. Of two equals the first
        // stays.
        if (nearest && relation.distance >= leastDistance) return;
        nearest = other;
        leastDistance = relation.distance;
    });
    return nearest;
}

static void Cower(Character& entity, Character& enemy) {
    float distance = Distance(entity.position, enemy.position);
    const bool stands = distance < Character::ThreatDistance && !entity.IsTimid() && entity.CanFight();
    entity.enemy = &enemy;
    if (!HasRole(entity, MoveRole::BackOff)) return; // it ducks by itself
    // Only somebody close by, able to fight and not timid, stands up to the threat. Beyond 800 he
    // just stands. Between these he backs off, but has to get up first if he is crouched.
    if (stands) StartChase(entity, enemy);
    else if (distance > 800) StartRole(entity, MoveRole::Stand);
    else StartRole(entity, entity.boundsMax.z > CrouchedHeight ? MoveRole::BackOff : MoveRole::StandUp);
    SetCrouched(entity, false);
}

bool ChooseEnemyFromRelations(Character& entity) {
    if (entity.isImmune) return false;
    Character* chosen = FindNearestEnemy(entity);
    if (!chosen) return false;
    if (IsAfraid(entity, *chosen)) {
        // An unarmed player frightens nobody, so this choice is dropped without naming an enemy.
        if (chosen->isPlayer && !IsArmedPlayer(*chosen)) return false;
        Cower(entity, *chosen);
        return true;
    }
    StartChase(entity, *chosen);
    FightLeaderOf(entity, *chosen);
    return true;
}
