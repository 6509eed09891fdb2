/*
 * Moves an armed character about its enemy: back from a feared weapon, aside to free ground, or
 * into a new choice while it fires. A true result from the step and attack methods means that a
 * move has been set. Side steps share gait.lastSideStep: ChooseSideStep writes its time and side,
 * and ReconsiderWhileFiring reads the time to leave a pause. Apart from AvoidMissile, the methods
 * that look at the enemy don't check that there is one, so it has to be set before the call.
 */
#include "characters/armed/ArmedCharacter.h"
#include "characters/quarrels/PlayerWeapon.h"
#include "combat/items/ItemDef.h"
#include "combat/weapons/WeaponDef.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "foundation/GameMath.h"
#include "foundation/RandomNumbers.h"
#include "world/physics/EntityMovement.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"

// What armed characters weigh before and while they fire.

static LeftOrRight Opposite(LeftOrRight aside) {
    // Relies on Left and Right being each other's negative, and on Neither being 0, which stays
    // Neither.
    return static_cast<LeftOrRight>(-static_cast<int32_t>(aside));
}

bool ArmedCharacter::StartAttack(int32_t move) {
    SetMove(move);
    return true;
}

bool ArmedCharacter::BackOffFromFire(int32_t move) {
    const ItemDef* weapon = WeaponOfPlayer(*enemy);
    if (!weapon || !weapon->inHand->isFeared || Distance(position, enemy->position) >= FlameReach) return false;
    // The room behind is tested first, so without it no move is set and the caller can try
    // something else.
    return CanStep(*this, -64) && StartAttack(move);
}

LeftOrRight ArmedCharacter::ChooseSideStep(float room) {
    constexpr float pause = 1;
    constexpr float tooClose = 128;
    float now = Level().levelTime;
    auto skill = static_cast<float>(Game().skill);
    // At skill 0 it stays every time; at skill 1, a random number of 0.5 or more keeps it in
    // place.
    const bool mayStay = Random().RandomUnit() * 2 >= skill;
    if (mayStay || gait.lastSideStep.time >= now - pause) return LeftOrRight::Neither;
    if (Distance(position, enemy->position) <= tooClose) return LeftOrRight::Neither;
    // Goes to and fro by trying the side opposite to the last step. Without a last step, or when
    // that way is blocked, FindFreeSide chooses.
    LeftOrRight aside = Opposite(gait.lastSideStep.side);
    if (aside == LeftOrRight::Neither || !CanStep(*this, 64, YawAside(aside))) aside = FindFreeSide(*this, 64);
    if (aside == LeftOrRight::Neither || !CanStep(*this, room, YawAside(aside))) return LeftOrRight::Neither;
    gait.lastSideStep = {now, aside};
    return aside;
}

bool ArmedCharacter::StepToFreeSide(float room, int32_t rightMove, int32_t leftMove) {
    LeftOrRight aside = ChooseSideStep(room);
    if (aside == LeftOrRight::Neither) return false;
    SetMove(aside == LeftOrRight::Right ? rightMove : leftMove);
    gait.desiredYaw = GameMath::YawToward(position, enemy->position) + YawAside(aside);
    TurnToDesiredYaw(*this);
    return true;
}

bool ArmedCharacter::TakeStepBlocked() {
    bool isBlocked = gait.isBlocked;
    gait.isBlocked = false;
    return isBlocked;
}

void ArmedCharacter::AvoidMissile(float secondsLeft) {
    constexpr float reactionTime = 0.3f;
    // With 0.3 seconds or less to go, it is too late to react.
    if (enemy && secondsLeft > reactionTime && !IsCrouched(*this)) StepAside();
}

void ArmedCharacter::ReconsiderWhileFiring(float distance, int32_t moveWhenAside) {
    constexpr float pause = 2;
    if (distance >= attack.range) return;
    bool isRested = gait.lastSideStep.time < Level().levelTime - pause;
    bool aimsAside = attack.aimsAside;
    bool moves = Random().RandomUnit() < 0.1f && isRested;
    // Reached when chance hasn't moved it. One that aims aside must also have gone 2 seconds
    // without a side step: after a step at 10, a gun doesn't move it at 11.5.
    if (!moves && (!aimsAside || isRested)) moves = IsPlayerWithGun(*enemy) && IsFacingTarget(*enemy, *this);
    if (!moves) return;
    if (aimsAside) SetMove(moveWhenAside);
    else DecideAttack();
}
