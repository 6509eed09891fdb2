/*
 * Decides in each frame of firing whether the attack goes on. MaintainAttack checks in turn that
 * the enemy lives, that he isn't too far above, that the character faces him and that the line of
 * fire is free. On false the character has been given something else to do, or was already on a
 * goal run.
 */
#include "assets/map/MapFormat.h"
#include "characters/decisions/EndActions.h"
#include "characters/decisions/TakingCover.h"
#include "characters/quarrels/CharacterQuarrels.h"
#include "characters/quarrels/Fighting.h"
#include "entities/Character.h"
#include "entities/LevelRecord.h"
#include "foundation/RandomNumbers.h"
#include "world/CharacterRelations.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"
#include "world/physics/EntityMovement.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"

// What a character looks after in each frame in which it fires.

namespace {

bool GiveUp(Character& character) {
    // Somebody on a goal run just keeps running. The result is always false, so that callers can
    // return it directly.
    if (!PlaysRole(character, MoveRole::GoalRun)) EndActionResume(character);
    return false;
}

// A far enemy to the side: a step aside brings it before the gun sooner than a turn.
void StepRound(Character& character) {
    LeftOrRight side = FindFreeSide(character, 48);
    if (side != LeftOrRight::Neither && HasRole(character, MoveRole::SideStepRight))
        StartRole(character, side == LeftOrRight::Right ? MoveRole::SideStepRight : MoveRole::SideStepLeft);
    else StartRole(character, MoveRole::GoalWalk);
}

// Whoever stands between must be an enemy too, and nobody shoots at walls.
bool IsLineOfFireFree(Character& character, const Entity& enemy) {
    constexpr float gunBelowEyes = 8;
    if (HasClearShot(character, enemy)) return true;
    Vector3 gun = EyesOf(character, gunBelowEyes);
    Vector3 target = EyesOf(enemy, gunBelowEyes);
    TraceResult trace = Collision().Trace(gun, {-8, -8, -4}, {8, 8, 4}, target, &character, ContentMask::LineOfFire);
    if (trace.fraction == 1) return true;
    // The world stops the shot, but a thing that is no character doesn't.
    if (trace.entity == World().GetWorldEntity()) return false;
    const Character* between = trace.entity->AsCharacter();
    if (!between) return true;
    return Relations().HasFlag(character, *between, RelationFlag::MadeHostile);
}

} // namespace

bool MaintainAttack(Character& character) {
    constexpr float unreachableHeight = 256;
    constexpr float sideStepDistance = 384;
    Character* enemy = character.enemy;
    if (enemy) FightLeaderOf(character, *enemy);
    if (!enemy || !enemy->IsAlive()) {
        StartRole(character, MoveRole::Stand);
        return false;
    }
    // A character at height 0 gives up on an enemy at 300, since -300 is below -256.
    if (character.travel.leavesHeights && character.position.z - enemy->position.z < -unreachableHeight)
        return GiveUp(character);

    if (!character.attack.aimsAside && !IsFacingTarget(character, *enemy)) {
        WantToFace(character, enemy->position);
        // Beyond 384 an upright character breaks off to step round. Nearer, or not upright, it
        // turns and may still fire in this frame.
        if (Distance(character.position, enemy->position) > sideStepDistance && IsUpright(character)) {
            StepRound(character);
            return false;
        }
        TurnToDesiredYaw(character);
    }
    if (!IsLineOfFireFree(character, *enemy)) return GiveUp(character);
    // The placeholder gives way to a real time once all checks have passed, so later frames leave
    // it alone. At level time 100 that is between 102 and 106, or 0 for a close attack.
    if (character.hunt.holdsOutUntil == HoldsOutUntilAttack)
        character.hunt.holdsOutUntil = character.attack.isClose ? 0 : Level().levelTime + 2 + 4 * Random().RandomUnit();
    return true;
}
