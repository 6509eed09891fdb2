#include "characters/armed/ArmedCharacter.h"
#include "characters/decisions/PlayerWeapon.h"
#include "combat/items/ItemDef.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/ItemIndex.h"
#include "entities/MapDescriptor.h"
#include "entities/PlayerClient.h"
#include "foundation/GameMath.h"
#include "world/physics/EntityMovement.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"

// What armed characters weigh before and while they fire.

bool ArmedCharacter::BacksOffFromFire(int32_t move) {
    constexpr float flameRange = 384;
    if (!enemy->isPlayer || Distance(position, enemy->position) >= flameRange) return false;
    const ItemDef* weapon = enemy->Client().persistent.weapon;
    if (!weapon || weapon->index != ItemIndex::Flamethrower) return false;
    if (!CanStep(*this, -64)) return false;
    SetMove(move);
    return true;
}

int32_t ArmedCharacter::ChooseSideStep(float room) {
    constexpr float pause = 1;
    constexpr float tooClose = 128;
    float now = Level().levelTime;
    auto skill = static_cast<float>(Game().skill);
    if (Random().RandomUnit() * 2 >= skill || sideStepTime >= now - pause) return 0;
    if (Distance(position, enemy->position) <= tooClose) return 0;
    int32_t side = -sideStepSide;
    if (side == 0 || !CanStep(*this, 64, 90 * static_cast<float>(side))) side = FindFreeSide(*this, 64);
    if (side == 0 || !CanStep(*this, room, 90 * static_cast<float>(side))) return 0;
    sideStepSide = side;
    sideStepTime = now;
    return side;
}

bool ArmedCharacter::StepToFreeSide(float room, int32_t rightMove, int32_t leftMove) {
    int32_t side = ChooseSideStep(room);
    if (side == 0) return false;
    SetMove(side < 0 ? rightMove : leftMove);
    desiredYaw = GameMath::YawToward(position, enemy->position) + 90 * static_cast<float>(side);
    Movement().TurnTowardIdealYaw(*this);
    return true;
}

bool ArmedCharacter::TakeStepBlocked() {
    bool isBlocked = actorFlags & ActorFlag::StepBlocked;
    actorFlags &= ~ActorFlag::StepBlocked;
    return isBlocked;
}

void ArmedCharacter::AvoidShell(float secondsLeft) {
    constexpr float reactionTime = 0.3f;
    if (enemy && secondsLeft > reactionTime && !IsCrouched(*this)) StepAside();
}

void ArmedCharacter::ReconsiderWhileFiring(float distance, int32_t moveWhenAside) {
    constexpr float pause = 2;
    if (distance >= attackRange) return;
    bool isRested = sideStepTime < Level().levelTime - pause;
    bool aimsAside = actorFlags & ActorFlag::AimsAside;
    bool moves = Random().RandomUnit() < 0.1f && isRested;
    if (!moves && (!aimsAside || isRested)) moves = IsPlayerWithGun(*enemy) && IsFacingTarget(*enemy, *this);
    if (!moves) return;
    if (aimsAside) SetMove(moveWhenAside);
    else DecideAttack();
}
