/*
 * Carries a fight on once there is an enemy. StepAwareness keeps up where each character last saw
 * its enemy and reacts when it loses sight of him. StartChase names the enemy, sends the character
 * to its combat point if it has one, and otherwise goes through TryAttack, running when that
 * changes nothing. TryAttack asks in turn about errand, freedom, permission, aim and reach before
 * BeginAttack leaves the decision to the character. The dead use SendToCombatPoint too, to set off
 * what their route would have triggered.
 */
#include "characters/quarrels/Fighting.h"

#include "assets/settings/FightSettings.h"
#include "characters/decisions/DelayedDecisions.h"
#include "characters/decisions/NavigationGoals.h"
#include "characters/decisions/Standing.h"
#include "characters/markers/RoutePoint.h"
#include "characters/quarrels/CharacterQuarrels.h"
#include "characters/quarrels/PlayerWeapon.h"
#include "entities/Character.h"
#include "entities/LevelRecord.h"
#include "entities/Sides.h"
#include "foundation/Temporarily.h"
#include "world/CharacterRelations.h"
#include "world/EntitySearch.h"
#include "world/EntityWorld.h"
#include "world/navigation/NavigationGraph.h"
#include "world/physics/EntityMovement.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"

#include <algorithm>
#include <cmath>
#include <vector>

// Townspeople aren't a side, and whoever has left the player's has his reasons. Nor does anybody count who has only
// heard him.
static void NoteHunt(const Character& hunter, const Character& player) {
    constexpr float closeBy = 1000, lately = 3;
    const bool isNear = Distance(hunter.position, player.position) < closeBy;
    // The test against 0 matters early in a level: at second 2 the limit lies at -1, and somebody
    // who has never seen him would count as a recent witness.
    const bool hasSeenHim = hunter.enemySeen.time > 0 && hunter.enemySeen.time > Level().levelTime - lately;
    if (hunter.side > Side::Player && isNear && hasSeenHim)
        Relations().GetTable()->huntsForPlayer[hunter.side] = Level().levelTime;
}

// Not round the corner after somebody with a blade.
static void PursueLostEnemy(Character& character, Character& enemy) {
    constexpr float hidingPause = 8;
    // The player is dangerous with a gun in hand, others if they are actors without a blade.
    bool isDangerous = enemy.isPlayer ? IsPlayerWithGun(enemy) : enemy.IsActor() && !HasBlade(enemy);
    if (!isDangerous || character.IsFearless() || IsHarmless(character)) return;
    // Who has just hidden comes after him now, or it would peep out and hide for ever.
    if (character.hunt.coverSearchTime > Level().levelTime - hidingPause) return;
    // On its way to where it sees him again.
    if (PlaysRole(character, MoveRole::SideStepRight) || PlaysRole(character, MoveRole::SideStepLeft)) return;
    {
        // For this block the enemy stands where he was last seen, so the cover is chosen against
        // what the character knows. The real position must be back before anything else reads it,
        // hence the narrow scope.
        Temporarily<Vector3> seenLast(enemy.position, character.enemySeen.place);
        HideFrom(character, &enemy);
    }
    if (!character.IsTimid()) character.hunt.staysInCover = false;
}

void StepAwareness() {
    constexpr float justNow = 0.5f;
    float now = Level().levelTime;
    Relations().ForEachParticipant([&](Character& character) {
        Character* enemy = character.enemy;
        if (!enemy || !character.IsAlive() || !enemy->IsAlive()) return;
        if (CanSee(character, *enemy)) {
            // Not touched while the enemy is out of sight, so the time tells how long ago he was
            // lost. Seen last at second 10, he is hidden from or pursued until just before 10.5,
            // and after that no more.
            character.enemySeen = {now, enemy->position};
        } else if (!character.hunt.takesCover && now - justNow < character.enemySeen.time) {
            PursueLostEnemy(character, *enemy);
        }
        if (enemy->isPlayer) NoteHunt(character, *enemy);
    });
}

// As if it had been hurt once.
static void StopBeingHarmless(Character& character) {
    if (character.vitals.painUntil == 0) character.vitals.painUntil = 0.1f;
}

// Changes nothing for those who can't fight, not even the enemy. It can be called again during a
// chase: Chasing sees to it that the enemy's place is noted only at the start.
void StartChase(Character& character, Character& enemy) {
    if (!character.CanFight()) return;
    // Comes before TryAttack, which turns the harmless away.
    StopBeingHarmless(character);
    character.enemy = &enemy;
    Relation* relation = Relations().FindRelation(character, enemy);
    if (relation && !(relation->flags & RelationFlag::Chasing)) {
        relation->flags |= RelationFlag::Chasing;
        relation->Notice(enemy.position, Level().levelTime);
    }
    if (!character.plan.combatLabel.empty()) {
        if (character.delay == 0) {
            // Without a usable point he goes on to attack as usual. With a delay the errand is
            // left to a helper, and he fights in the meantime.
            if (SendToCombatPoint(character)) return;
        } else if (auto* helper = World().Create<PointErrand>()) {
            helper->Start(character);
        }
    }
    int32_t oldMove = character.currentMove.id;
    TryAttack(character);
    // TryAttack may have chosen a move even though it returned false, so the move itself is
    // compared, not the result.
    if (character.currentMove.id == oldMove) StartRole(character, MoveRole::Run);
}

namespace {

void UsePointOfTheDead(Entity& point, Character& character) {
    if (point.labels.path.empty()) return;
    // Raises a short delay and keeps a long one: 0.5 becomes 2, while 5 stays 5.
    point.delay = std::max(point.delay, 2.0f);
    UsePathTargets(point, &character);
}

// Along the whole route, which may lead in a ring.
void UseRouteOfTheDead(Entity& first, Character& character) {
    std::vector<const Entity*> visited;
    // Ends at a point without a successor or at one used before. In a ring of A, B and C each is
    // used once, where otherwise the walk would never end.
    for (Entity* point = &first; point && std::ranges::find(visited, point) == visited.end();) {
        visited.push_back(point);
        UsePointOfTheDead(*point, character);
        point = World().FindByLabel(point->labels.target);
    }
}

} // namespace

// True only if a living character has set out. A dead one has its whole route used, and false
// comes back although something was done.
bool SendToCombatPoint(Character& character) {
    const auto points = EntitiesWithLabel(character.plan.combatLabel);
    Entity* point = points.First();
    while (point && !IsRoutePoint(*point))
        point = points.After(*point);
    if (!point) return false;
    if (!character.IsAlive()) {
        UseRouteOfTheDead(*point, character);
        return false;
    }
    character.hunt.place = point;
    point->stateFlags |= StateFlag::DrawsRunners;
    character.gait.hurries = true;
    StartRole(character, MoveRole::Run);
    // The label is spent, so the next StartChase goes straight to the attack.
    character.plan.combatLabel.clear();
    return true;
}

// Only changes the target: without a relation to the attacker nothing happens, and no quarrel is
// begun here. The attacker must also have this character as his enemy, so a stray hit doesn't draw
// it off. Somebody with a blade who is busy with another turns only to one within arm's length.
void RetaliateAgainst(Character& character, Character& attacker) {
    if (character.enemy == &attacker || character.side == attacker.side || attacker.enemy != &character) return;
    bool isBusy = HasBlade(character) && character.enemy;
    if (isBusy && Distance(character.position, attacker.position) >= Character::ArmsLength) return;
    if (Relations().FindRelation(character, attacker)) character.enemy = &attacker;
}

namespace {

// It is too far from an errand that comes first.
bool NeglectsErrand(const Character& character) {
    constexpr float usualLeash = 256;
    // Must come first, since the errand's target is used below.
    if (!HasErrand(character)) return false;
    const Entity& errand = *character.walk.target;
    const float leash =
        errand.kindId == Kinds::PlaceAside ? errand.asGoal.nearEnough : usualLeash; // that one is in danger
    return Distance(character.position, errand.position) > leash;
}

bool IsFreeToAttack(const Character& character) {
    constexpr float nearGoal = 128;
    const Entity* goal = character.hunt.place;
    // The pause must have been over for a second: at second 10, one that ended at 9 is enough, one
    // at 9.5 is not. Somebody on his way to a point attacks only within 128 of it.
    return HasRole(character, MoveRole::Run) && character.gait.pauseUntil <= Level().levelTime - 1 &&
           (!goal || Distance(character.position, goal->position) <= nearGoal);
}

// True when it has its enemy before its gun; if not, it runs or turns.
bool TakeAim(Character& character, Entity& enemy) {
    if (!HasClearShot(character, enemy)) {
        NavNextHop hop;
        if (Navigation().RouteToEntity(character, enemy, hop) != RouteResult::None) StartRunOrLowMove(character);
        return false;
    }
    if (FightOptions().classicRules || IsFacingTarget(character, enemy)) return true;
    // A tenth of the turning speed for this one call, after which the old value returns. The
    // answer is false even if the turn brings him round, so the shot waits for a later try.
    Temporarily<float> slow(character.gait.turnSpeed, character.gait.turnSpeed * 0.1f);
    TurnToDesiredYaw(character);
    return false;
}

// Beasts leap.
bool IsTooFarForBlade(const Character& character, const Entity& enemy) {
    constexpr float height = 48;
    // Whoever has no voice set is let through at any distance.
    if (!HasBlade(character) || character.voice.set == VoiceSet::None) return false;
    return Distance(character.position, enemy.position) > Character::StrikeReach ||
           std::fabs(character.position.z - enemy.position.z) > height;
}

} // namespace

bool BeginAttack(Character& character) {
    StopBeingHarmless(character);
    return character.DecideAttack();
}

// True only when DecideAttack agrees. A false result can still have started a run, turned the
// character or cleared its enemy.
bool TryAttack(Character& character) {
    if (IsHarmless(character)) return false;
    if (NeglectsErrand(character)) {
        StartRole(character, MoveRole::Run);
        return false;
    }
    if (!IsFreeToAttack(character)) return false;
    Entity* enemy = character.enemy;
    if (!enemy || !enemy->IsAlive() || !enemy->isActive) {
        // Forgetting the dead or inactive enemy here leaves room for a new choice.
        character.enemy = nullptr;
        return false;
    }
    // Permission is asked first, because TakeAim already sets the character moving or turning.
    if (!MayEngage(character, *enemy) || !TakeAim(character, *enemy)) return false;
    if (IsTooFarForBlade(character, *enemy)) return false;
    if (Distance(character.position, enemy->position) < character.attack.range) return BeginAttack(character);
    if (!HasBlade(character)) character.PickUprightMove();
    return false;
}
