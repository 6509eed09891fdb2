/*
 * When a move has played out, the next one is chosen here from the enemy, the goal, the errand and
 * whoever is followed. EndActionResume goes for cover, then attack, then a run or an idle stand.
 * EndActionReconsider lets MindSubject judge whether the enemy, or else whoever has the
 * character's attention, still matters, and forgets him if not. FaceArmedPlayer settles the
 * meeting with an armed player by distance, courage and aim.
 */
#include "characters/decisions/EndActions.h"
#include "characters/decisions/NavigationGoals.h"
#include "characters/decisions/TakingCover.h"
#include "characters/quarrels/Fighting.h"
#include "characters/quarrels/PlayerWeapon.h"
#include "entities/Character.h"
#include "entities/LevelRecord.h"
#include "world/CharacterRelations.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"

// What follows a move that has played out.

namespace {

bool HasRoomBehind(Character& character) {
    return CanStep(character, -64);
}

// Eye to eye with the player and his weapon.
void FaceArmedPlayer(Character& character, Character& player) {
    constexpr float tooClose = 64;
    constexpr float chaseRange = 400;
    WantToFace(character, player.position);
    float distance = Distance(character.position, player.position);
    bool isAimedAt = IsFacingTarget(player, character);
    if (distance < Character::ThreatDistance) {
        // Close by, the bold attack, and so do the timid once aimed at. A timid one not aimed at
        // backs off only when nearer than 64 and with room behind; otherwise no new move is
        // started.
        if (!character.IsTimid() || isAimedAt) {
            character.hunt.holdsOutUntil = HoldsOutUntilAttack; // he doesn't hide first
            StartChase(character, player);
        } else if (HasRoomBehind(character) && distance < tooClose) {
            StartRole(character, MoveRole::BackOff);
        }
        return;
    }
    // Farther away, only a gun pointed at the character moves it, and harmless people not even
    // then.
    if (!isAimedAt || !IsPlayerWithGun(player) || IsHarmless(character)) return;
    // When TakeCover says yes the goal is already set, and only the run is left to start.
    // Otherwise it backs off, and with no room behind it attacks a player nearer than 400.
    if (TakeCover(character)) StartRole(character, MoveRole::Run);
    else if (HasRoomBehind(character)) StartRole(character, MoveRole::BackOff);
    else if (distance < chaseRange) StartChase(character, player);
}

// False when there is no more reason to mind the subject.
bool MindSubject(Character& character, Character& subject) {
    constexpr float memory = 4;
    constexpr float painMemory = 3;
    float now = Level().levelTime;
    bool isEnemy = &subject == character.enemy;
    // On the way to a goal the character keeps running only while the player is armed, or somebody
    // else is heard shooting.
    if (character.hunt.place) {
        bool isShooting = WasHeardShooting(subject, 2);
        if (!(subject.isPlayer ? IsArmedPlayer(subject) : isShooting)) return false;
        StartRole(character, MoveRole::Run);
        return true;
    }
    if (!subject.IsAlive() || (isEnemy && character.vitals.painUntil >= now - painMemory)) return false;
    Relation* relation = Relations().FindRelation(character, subject);
    if (!relation) return false;
    // At time 100 a relation that changed after 96 is still fresh. An older one falls through and
    // is given up.
    if (relation->stateTime > now - memory) {
        if (!subject.isPlayer) {
            if (isEnemy) StartRole(character, MoveRole::Run);
            return true;
        }
        if (IsArmedPlayer(subject) && relation->state != RelationState::Allied) {
            FaceArmedPlayer(character, subject);
            return true;
        }
    }
    // Reached when the relation is old, or when the player is unarmed or an ally. With the flag
    // gone, a QuarrelJoiner can set the two against each other again.
    relation->flags &= ~RelationFlag::MadeHostile;
    return false;
}

} // namespace

void EndActionResume(Character& character) {
    character.drawn.flags &= ~DrawFlag::Firing;
    if (character.enemy) {
        if (TakeCover(character)) {
            // Somebody already backing off finishes that instead of breaking into a run.
            if (!PlaysRole(character, MoveRole::BackOff)) StartRole(character, MoveRole::Run);
            return;
        }
        if (TryAttack(character)) return;
    }
    StartRole(character, MoveRole::Stand);
    character.PickIdleMove();
    // An enemy who could be neither hidden from nor attacked is run at, which replaces the stand
    // and the idle move.
    if (character.enemy) StartRole(character, MoveRole::Run);
}

void EndActionReconsider(Character& character) {
    if (HasErrand(character)) return StartRole(character, MoveRole::Run);
    // The code must name the same reference the subject is taken from, or ForgetTarget would clear
    // the wrong one.
    TargetCode code = character.enemy ? TargetCode::Enemy : TargetCode::TurnsTo;
    Character* subject = character.enemy ? character.enemy.Get() : ToCharacter(character.attention.to);
    if (subject && MindSubject(character, *subject)) return;
    ForgetTarget(character, code);
    StartRole(character, MoveRole::Stand);
}

void StandOnGround(Character& character) {
    // In the air nothing is started, and the move goes on.
    if (character.standingOn) StartRole(character, MoveRole::Stand);
}

void RunOrCrouch(Character& character) {
    // A character without a run keeps its move; asking for a role it lacks is avoided here and in
    // ChooseFollowMove.
    if (HasRole(character, MoveRole::Run))
        StartRole(character, IsCrouched(character) ? MoveRole::CrouchRun : MoveRole::Run);
}

void ChooseFollowMove(Character& character) {
    constexpr float walkingDistance = 280;
    constexpr float runningSpeed = 200;
    const Entity* leader = character.travel.headingFor;
    if (!leader || !HasRole(character, MoveRole::Run)) return;
    // A leader 250 away moving at 150 is followed at a walk; at 220 the same distance calls for a
    // run. An enemy is not walked after.
    bool walks = leader != character.enemy && Distance(character.position, leader->position) < walkingDistance &&
                 Length(leader->velocity) < runningSpeed;
    // Towards a walk target or a post the present move is kept, so a walk there doesn't turn into
    // a run.
    if (walks) StartRole(character, MoveRole::Walk);
    else if (leader != character.walk.target && leader != character.post) StartRole(character, MoveRole::Run);
}
