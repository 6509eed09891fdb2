/*
 * Decides and carries out this character's attacks, with a gun or at close quarters, as the
 * CloseCombat flag says. The decisions choose a move and turn the body; bullets and blows come
 * later, from the frames of that move. Firing can change the move again, to load or to dodge a
 * player's gun. The side step and the reconsidering share sideStepTime, so that one evasion holds
 * back the next.
 */
#include "audio/SoundEventCatalogue.h"
#include "audio/SoundSystem.h"
#include "audio/VoiceLineBank.h"
#include "characters/decisions/MonsterAi.h"
#include "characters/decisions/MonsterReactions.h"
#include "characters/decisions/PlayerWeapon.h"
#include "characters/decisions/Pose.h"
#include "characters/kind18/MonsterKind18.h"
#include "combat/items/ItemDef.h"
#include "combat/weapons/WeaponSystem.h"
#include "foundation/GameMath.h"
#include "foundation/Numbers.h"
#include "game/GameRoot.h"
#include "game/MapDescriptor.h"
#include "game/Services.h"
#include "player/PlayerClient.h"
#include "world/physics/EntityMovement.h"

// How a thug attacks, with the pistol and with the club.

namespace {

namespace Move {
constexpr int32_t RunShooting = 12;
constexpr int32_t AdvanceShooting = 14;
constexpr int32_t RetreatShooting = 15;
constexpr int32_t PassShootingA = 17;
constexpr int32_t PassShootingB = 18;
constexpr int32_t DrawGun = 24;
constexpr int32_t Shoot = 25;
constexpr int32_t Reload = 26;
constexpr int32_t StrikeDown = 54;
constexpr int32_t StrikeA = 55;
constexpr int32_t StrikeB = 56;
constexpr int32_t CloseIn = 57;
constexpr int32_t ShootCrouched = 71;
} // namespace Move

constexpr float Reach = 64; // of the club

bool HoldsItem(const Entity& entity, int32_t item) {
    const ItemDef* weapon = entity.Client().persistent.weapon;
    return entity.isPlayer && weapon && weapon->index == item;
}

} // namespace

bool MonsterKind18::DecideAttack() {
    return actorState.flags & ActorFlag::CloseCombat ? DecideStrike() : DecideShot();
}

// Far enemies are run at, and now and then it steps aside, the better it shoots.
bool MonsterKind18::DecideShot() {
    constexpr int32_t flamethrower = 50;
    constexpr float flameRange = 384;
    constexpr float farAway = 512;
    constexpr float attackPause = 2;
    // A crouched one skips drawing, so the weapon has to be shown here before it fires.
    if (IsCrouched(*this)) {
        ShowWeapon(true);
        SetMove(Move::ShootCrouched);
        return true;
    }
    if (!HasWeaponInHand()) {
        SetMove(Move::DrawGun);
        return true;
    }
    Vector3 direction = enemy->position - position;
    float distance = GameMath::NormalizeInPlace(direction);
    // Backs away from a flamethrower nearer than 384, but only if the probe behind it finds a way.
    // Otherwise it goes on as against any other weapon.
    if (distance < flameRange && HoldsItem(*enemy, flamethrower) && Decisions().ProbeDirection(*this, -64, 0, 1) != 0) {
        SetMove(Move::RetreatShooting);
        return true;
    }
    // Until two seconds after holdUntil it neither steps aside nor runs: with 20 there, it stands
    // and shoots until 22.
    if (Level().levelTime - attackPause >= holdUntil) {
        bool runs = Random().RandomInt(10) < 9;
        if (StepAside(direction)) return true;
        if (distance > farAway && runs && Decisions().IsInFront(*this, *enemy)) {
            SetMove(Move::RunShooting);
            return true;
        }
    }
    TurnToward(*this, enemy->position);
    SetMove(Move::Shoot);
    return true;
}

bool MonsterKind18::StepAside(Vector3 direction) {
    constexpr float pause = 1;
    constexpr float tooClose = 128;
    float now = Level().levelTime;
    auto skill = static_cast<float>(Game().GetSkill());
    // The draw lies between 0 and 2, so at skill 0 it never steps aside, at 1 about every other
    // time, and at 3 the draw no longer stops it. After a side step it waits more than a second.
    if (Random().RandomUnit() * 2 >= skill || actorState.sideStepTime >= now - pause) return false;
    if (Distance(position, enemy->position) <= tooClose) return false;
    // Asks for the side opposite to the last one first. The longer probe must then agree with the
    // shorter, or there is too little room for the run.
    int32_t side = Decisions().ProbeDirection(*this, 64, 90, -actorState.sideStepSide);
    if (side == 0 || Decisions().ProbeDirection(*this, 96, 90, side) != side) return false;
    SetMove(side < 0 ? Move::PassShootingA : Move::PassShootingB);
    // The body faces along the run, not at the enemy: with the enemy at yaw 30, side 1 gives 120
    // and side -1 gives -60. FireWhileAdvancing aims the shots.
    desiredYaw = GameMath::VectorToYaw(direction) + 90 * static_cast<float>(side);
    Movement().TurnTowardIdealYaw(*this);
    // Written only once the step is certain, so a failed probe costs neither the turn of that side
    // nor the pause.
    actorState.sideStepSide = side;
    actorState.sideStepTime = now;
    return true;
}

bool MonsterKind18::StandUpToStrike() {
    if (!IsCrouched(*this)) return true;
    bool hasRoom = HasRoomToStand(*this);
    // Without headroom it stays crouched, and the false result makes DecideStrike give up for now.
    SetStance(*this, !hasRoom);
    return hasRoom;
}

// Against a moving enemy it counts where that one will be in half a second.
bool MonsterKind18::DecideStrike() {
    constexpr float lungeRange = 128;
    constexpr float sprintRange = 400;
    if (!StandUpToStrike()) return false;
    float distance = Distance(position, enemy->position);
    // An enemy at 150 that comes on at 100 counts as 100 away, near enough to close in. One at 90
    // with the same speed counts as 40, so the blow starts before it arrives.
    if (distance >= Reach) distance = Length(enemy->position - position + 0.5f * enemy->velocity);
    if (distance >= lungeRange) {
        // No attack starts from here on out, but between 128 and 400 it hurries to get near.
        if (distance < sprintRange) actorState.flags |= ActorFlag::HurriesMore;
        return false;
    }
    TurnToward(*this, enemy->position);
    if (distance >= Reach) {
        SetMove(Move::CloseIn);
        return true;
    }
    VoiceLines().SayLine(*this, enemy, 99, 0, 5);
    // Either a higher top or a higher origin is enough, so on level ground an enemy with a lower
    // box is struck from above too.
    bool isAbove = boundsMax.z > enemy->boundsMax.z || position.z > enemy->position.z;
    int32_t strike = Random().RandomInt(2) == 0 ? Move::StrikeA : Move::StrikeB;
    SetMove(isAbove ? Move::StrikeDown : strike);
    return true;
}

void MonsterKind18::PickUprightMove() {
    if (IsCrouched(*this)) return;
    if (!HasWeaponInHand()) return SetMove(Move::DrawGun);
    SetMove(Random().RandomInt(10) < 9 ? Move::AdvanceShooting : Move::Shoot);
}

void MonsterKind18::FrameCloseIn() {
    constexpr float strikingDistance = 48;
    // Starts the same move over while the enemy is farther than 48. That is less than Reach, which
    // leaves some slack when the enemy moves.
    if (enemy && Distance(position, enemy->position) > strikingDistance) SetMove(Move::CloseIn);
}

// Its shots trail a moving enemy, less the better it is. After a magazine it has to load.
void MonsterKind18::FireAimedBullets(float forwardOffset, bool fromLeftHand) {
    constexpr int32_t magazine = 13;
    constexpr int32_t fireSound = 1273;
    constexpr float heat = 5.0f / 3;
    // The count is compared before it rises: calls with 0 to 12 may fire, and the fourteenth finds
    // 13, loads and fires nothing. Crouched shots are neither counted nor stopped for loading. A
    // call that MaintainAttack stops further down has still been counted.
    if (actorState.currentMoveId != Move::ShootCrouched && burstCount++ >= magazine) {
        burstCount = 0;
        SetMove(Move::Reload);
        ++frame;
        return;
    }
    if (!Reactions().MaintainAttack(*this)) {
        ++frame;
        return;
    }
    SaySometimes(92, 8);
    Axes axes = GameMath::AnglesToAxes(eulerAngles);
    Vector3 hand{forwardOffset, 8, static_cast<float>(eyeHeight - 8)};
    Vector3 muzzle = GameMath::OffsetByAxes(position, hand, axes.forward, axes.right);
    // In seconds: 0.1 to 0.5 at skill 0, half of that at skill 2. Against an enemy running at 200
    // the aim is thus 20 to 100 units behind at skill 0.
    float lag = 0.5f * (0.2f + 0.8f * Random().RandomUnit()) * (1 - static_cast<float>(Game().GetSkill()) / 4);
    Vector3 aim = enemy->position - enemy->velocity * lag + Vector3{0, 0, static_cast<float>(enemy->eyeHeight)};
    Vector3 direction = aim - muzzle;
    float distance = GameMath::NormalizeInPlace(direction);
    // Set before ReconsiderWhileFiring, because a side step begun in there sets its own
    // desiredYaw, which has to last. The direction of the shot is settled by then as well.
    desiredYaw = GameMath::VectorToYaw(direction);
    EntityRef target = enemy;
    ReconsiderWhileFiring(*target, distance);

    int32_t horizontal = 300;
    int32_t vertical = 500;
    // Without the option both spreads come from one factor, 0.5 giving 2500, and each shot adds
    // heat. With it the fixed spreads hold and fireHeat is left alone.
    if (!Game().GetGameplayOptionFlag()) {
        horizontal = vertical = ToInt32(GetSpreadFactor() * 5000);
        fireHeat += heat;
    }
    // Each step of aimSpreadShift halves the spread: 300 becomes 150 with 1 and 75 with 2.
    FireBulletAttack(muzzle, direction, bulletDamage, horizontal >> aimSpreadShift, vertical >> aimSpreadShift,
                     fromLeftHand ? ShotStyle::CharacterLeft : ShotStyle::CharacterRight);
    Sound().StartSoundAtEntity(SoundEventCatalogue::Entry(fireSound), this, 1, 300);
}

// Before a gun that points at it, it doesn't stand still. The shot goes off all the same.
void MonsterKind18::ReconsiderWhileFiring(Entity& target, float distance) {
    constexpr float closeBy = 200;
    constexpr float pause = 2;
    if (distance <= closeBy || distance >= actorState.attackRange) return;
    bool isRested = actorState.sideStepTime < Level().levelTime - pause;
    bool aimsAside = actorState.flags & ActorFlag::AimsAside;
    bool moves = Random().RandomUnit() < 0.1f && isRested;
    // A standing shooter looks out for the player's gun at every shot, one that runs past only
    // when its last side step is over two seconds old.
    if (!moves && (!aimsAside || isRested))
        moves = IsPlayerWithGun(target) && Decisions().IsFacingTarget(target, *this);
    if (!moves) return;
    // On the run it merely changes its move. Standing, it decides afresh, which may bring a side
    // step, a run or just the next shot.
    if (aimsAside) SetMove(Move::AdvanceShooting);
    else DecideAttack();
}

void MonsterKind18::FireWhileAdvancing(int32_t side) {
    if (!enemy) return SetMove(MoveOfRole(*this, MoveRole::Stand));
    bool isBlocked = actorState.flags & ActorFlag::StepBlocked;
    // Cleared as soon as it is read, so that one bump ends one run and not the next as well.
    actorState.flags &= ~ActorFlag::StepBlocked;
    if (isBlocked || Decisions().ProbeDirection(*this, 96, 0, 1) == 0) return Decisions().EndActionResume(*this);
    float yaw = eulerAngles.y;
    float yawToEnemy = GameMath::YawToward(position, enemy->position);
    // FireAimedBullets places the muzzle by the body's yaw, so the body is turned to the enemy for
    // the shot and turned back below. All of that method's early returns come back here too, so
    // the yaw is always restored.
    eulerAngles.y = yawToEnemy;
    actorState.flags |= ActorFlag::AimsAside;
    FireAimedBullets(0, side < 0);
    actorState.flags &= ~ActorFlag::AimsAside;
    // Must follow the shot, which sets desiredYaw at the enemy. With the enemy at yaw 40 and side
    // 1 it runs on toward 130.
    desiredYaw = yawToEnemy + 90 * static_cast<float>(side);
    eulerAngles.y = yaw;
}

void MonsterKind18::MeleeStrike() {
    constexpr int32_t push = 10;
    constexpr int32_t fierce = 4;
    bool strikesDown = actorState.currentMoveId == Move::StrikeDown;
    float strength = strikesDown ? 20 : 10;
    // Each point above 4 adds a quarter: a temperament of 6 makes 15 of 10 and 30 of 20.
    if (temperament > fierce) strength *= 1 + static_cast<float>(temperament - fierce) * 0.25f;
    SaySometimes(99, 5);
    Axes axes = GameMath::AnglesToAxes(eulerAngles);
    Vector3 hand{0, 8, strikesDown ? 8.0f : 16.0f};
    // Slants the blow downward. The start isn't moved by it, since the hand has no forward offset.
    if (strikesDown) axes.forward.z = -0.5f;
    Vector3 start = GameMath::OffsetByAxes(position, hand, axes.forward, axes.right);
    Weapons().FireTraceA(*this, start, axes.forward, ToInt32(strength), push, DamageCause::MeleeStrike);
}
