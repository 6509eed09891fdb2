/*
 * Picks attack moves for a fighter, then carries out the shots and blows that the frames of those
 * moves call for. A decision goes down its options in order and stops at the first that takes
 * effect; false means that no attack was begun. The decisions read the enemy without testing it,
 * so one must be set before DecideAttack runs. Firing, striking and closing in come later, from
 * frame actions, and look at the enemy afresh. Both halves share currentMove, whose number tells
 * steady aim and the kind of blow.
 */
#include "assets/settings/FightSettings.h"
#include "assets/sounds/WeaponSounds.h"
#include "characters/decisions/EndActions.h"
#include "characters/quarrels/Fighting.h"
#include "characters/sidearm/SidearmFighter.h"
#include "combat/shots/ShotSystem.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "foundation/GameMath.h"
#include "foundation/Numbers.h"
#include "foundation/RandomNumbers.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"
#include "world/sound/SoundSystem.h"
#include "world/speech/Occasions.h"
#include "world/speech/VoiceLineBank.h"

#include <algorithm>
#include <cmath>

// How they fight with the pistol and with the club.

bool SidearmFighter::DecideAttack() {
    if (ChangePosture()) return true;
    return StrikesOnly() ? DecideStrike() : DecideShot();
}

// Now and then it ducks where it can see its enemy from below, and stands up again.
bool SidearmFighter::ChangePosture() {
    constexpr int32_t oneIn = 20;
    constexpr int32_t crouchedEyes = -4;
    // The roll comes first, so the sight test below is made in about one decision of twenty.
    if (StrikesOnly() || Random().RandomInt(oneIn) != 0) return false;
    if (IsCrouched(*this)) {
        // Only a crouch begun here sets wantsToStand, so one that crouches for another reason
        // isn't raised here. When RiseToFeet fails the wish stays, and a later roll tries again.
        if (!stance.wantsToStand || !RiseToFeet(*this)) return false;
        stance.wantsToStand = false;
        return true;
    }
    if (!CanSeeFrom(*this, position, crouchedEyes, *enemy)) return false;
    stance.wantsToStand = true;
    SetCrouched(*this, true);
    StartRole(*this, MoveRole::CrouchDown);
    return true;
}

bool SidearmFighter::DrawGun() {
    return !HasWeaponInHand() && StartAttack(sidearm.draw);
}

bool SidearmFighter::ActBeforeShot() {
    // A crouched fighter skips the drawing move: its weapon is simply shown, and it fires from
    // where it is.
    if (!IsCrouched(*this)) return DrawGun();
    ShowWeapons(*this);
    return StartAttack(sidearm.fireCrouched);
}

bool SidearmFighter::DecideShot() {
    constexpr float holdTime = 2;
    if (ActBeforeShot()) return true;
    if (AimsSteadily()) return StartAttack(sidearm.steadyFire);
    if (BackOffFromFire(sidearm.backingFromFire)) return true;
    // Stepping aside or back waits until holdsOutUntil lies two seconds behind: with 10 there,
    // nothing of the sort happens before level time 12.
    if (hunt.holdsOutUntil <= Level().levelTime - holdTime) {
        if (StepAside()) return true;
        if (Distance(position, enemy->position) < ArmsLength && CanStep(*this, -32))
            return StartAttack(sidearm.backing);
    }
    TurnToward(*this, enemy->position);
    return StartAttack(sidearm.fire);
}

bool SidearmFighter::StepAside() {
    return StepToFreeSide(96, sidearm.stepRight, sidearm.stepLeft);
}

bool SidearmFighter::StandUpToStrike() {
    if (!IsCrouched(*this)) return true;
    bool hasRoom = HasRoomToStand(*this);
    // Without room it stays crouched, and the result tells the caller that an upright blow is out
    // of the question.
    SetCrouched(*this, !hasRoom);
    return hasRoom;
}

// It waits for one who comes nearer.
bool SidearmFighter::DecideStrike() {
    constexpr float reach = 64;
    constexpr float waitingRange = 200;
    constexpr float sprintRange = 400;
    if (!StandUpToStrike()) return StartAttack(OneOf(sidearm.crouchedStrikes));
    Vector3 way = enemy->position - position;
    float distance = Length(way);
    // The way points from the fighter to the enemy, so a negative product means the enemy moves
    // against it, towards the fighter. At 150 units an approaching enemy counts as close and is
    // struck at; one standing still gives 0 and doesn't.
    bool comesNearer = Dot(way, enemy->velocity) < 0;
    bool isClose = distance < reach || (distance < waitingRange && comesNearer);
    if (!isClose && distance >= ArmsLength) {
        if (distance < sprintRange) gait.sprints = true;
        return false;
    }
    TurnToward(*this, enemy->position);
    if (!isClose) return StartAttack(sidearm.lunge);
    StartStrike();
    gait.sprints = false;
    return true;
}

void SidearmFighter::StartStrike() {
    VoiceLines().Say(*this, enemy, Occasion::Strike);
    // A higher top counts as well as a higher footing, so an enemy crouching on the same floor is
    // also struck from above.
    bool isAbove = boundsMax.z > enemy->boundsMax.z || position.z > enemy->position.z;
    SetMove(isAbove ? sidearm.strikeDown : OneOf(sidearm.strikes));
}

void SidearmFighter::PickUprightMove() {
    if (!IsCrouched(*this)) SetMove(HasWeaponInHand() ? sidearm.advancing : sidearm.draw);
}

void SidearmFighter::CloseIn() {
    constexpr float strikingDistance = 48;
    // Beyond 48 units the lunge starts over; nearer, or without an enemy, the current move just
    // runs on.
    if (enemy && Distance(position, enemy->position) > strikingDistance) SetMove(sidearm.lunge);
}

// It loads after a magazine, and lowers the gun when the enemy has left its sights.
bool SidearmFighter::PauseFire() {
    constexpr float calmAfter = 1;
    // Steady aim never reaches the magazine count below; it ends when the enemy is lost or no
    // longer faced.
    if (AimsSteadily()) {
        if (enemy && IsFacingTarget(*this, *enemy)) return false;
        SetMove(enemy ? sidearm.lowerGun : MoveOfRole(*this, MoveRole::Stand));
        return true;
    }
    if (noise.until < Level().levelTime - calmAfter) shotsFired = 0;
    // The count goes up only when the first two tests fail, so shots to the side or off its feet
    // use up nothing. With a magazine of 12, counts 0 to 12 pass and the next call reloads.
    if (attack.aimsAside || !IsUpright(*this) || shotsFired++ <= sidearm.magazine) return false;
    shotsFired = 0;
    SetMove(sidearm.reload);
    return true;
}

// Its shots trail a moving enemy, less the better it is.
void SidearmFighter::FireAimedBullets(float forwardOffset, bool fromLeftHand) {
    constexpr float heat = 5.0f / 3;
    if (PauseFire() || !MaintainAttack(*this)) {
        ++frame;
        return;
    }
    ShowWeapons(*this);
    SayAttackLine();
    Axes axes = GameMath::AnglesToAxes(eulerAngles);
    Vector3 hand{forwardOffset, 8, static_cast<float>(eyeHeight - 8)};
    Vector3 muzzle = GameMath::OffsetByAxes(position, hand, axes.forward, axes.right);
    // The lag is a time in seconds. At skill 0 it runs from 0.1 to 0.5, at skill 2 from 0.05 to
    // 0.25, and at skill 4 it is nothing. An enemy moving at 200 units a second is thus aimed at
    // up to 100 units behind where it is.
    float lag = 0.5f * (0.2f + 0.8f * Random().RandomUnit()) * (1 - static_cast<float>(Game().skill) / 4);
    Vector3 aim = enemy->position - enemy->velocity * lag + Vector3{0, 0, static_cast<float>(enemy->eyeHeight)};
    Vector3 direction = aim - muzzle;
    float distance = GameMath::NormalizeInPlace(direction);
    gait.desiredYaw = GameMath::VectorToYaw(direction);
    // Thugs have 200 here and go on firing at anyone nearer; bruisers and scouts have 0, so they
    // reconsider with every shot.
    if (distance >= sidearm.steadyWithin) ReconsiderWhileFiring(distance, sidearm.afterStep);

    Spread spread{300, 500};
    if (!FightOptions().classicRules) {
        spread.horizontal = spread.vertical = ToInt32(GetSpreadFactor() * 5000);
        // Heat is added after the spread has been taken, so this shot doesn't widen itself.
        attack.heat += heat;
    }
    // Each step of the shift halves the spread: 500 becomes 250 at 1 and 125 at 2.
    spread = {spread.horizontal >> attack.spreadShift, spread.vertical >> attack.spreadShift};
    FireBulletAttack(muzzle, direction, attack.bulletDamage, spread,
                     fromLeftHand ? ShotStyle::CharacterLeft : ShotStyle::CharacterRight);
    Sound().Play(WeaponSound::Rapid, this, {.distance = 300});
}

void SidearmFighter::FireAside(LeftOrRight aside) {
    if (!enemy) return SetMove(MoveOfRole(*this, MoveRole::Stand));
    if (TakeStepBlocked() || !CanStep(*this, 128, YawAside(aside))) return EndActionResume(*this);
    // PauseFire reads this flag and then neither counts nor reloads. It must be cleared again, or
    // later shots from a stand would go uncounted too.
    attack.aimsAside = true;
    FireAimedBullets(0, aside == LeftOrRight::Right);
    attack.aimsAside = false;
}

void SidearmFighter::SayStrikeLine() {
    if (!HasBeenSilent()) return;
    VoiceLines().Say(*this, enemy, FightsBesidePlayer() ? Occasion::StrikeBesidePlayer : Occasion::Strike);
}

// Level, or as far up or down as it takes to meet somebody on a stair or on his knees.
static Vector3 DirectionOfBlow(Vector3 hand, Vector3 forward, const Entity& enemy) {
    constexpr float margin = 8, nearest = 16;
    // The min keeps bottom from passing top when the enemy's box is less than 16 high, as
    // std::clamp needs its bounds in order.
    const float top = enemy.boundsMax.z - margin, bottom = std::min(enemy.boundsMin.z + margin, top);
    const float height = std::clamp(hand.z, enemy.position.z + bottom, enemy.position.z + top);
    const Vector3 way = enemy.position - hand;
    // A hand already between the two heights gives 0, a level blow. If the nearest height is 16
    // below the hand and the enemy 64 away, the slope is -0.25. Counting at least 16 units of
    // distance avoids dividing by zero when one stands right above the other.
    forward.z = (height - hand.z) / std::max(std::hypot(way.x, way.y), nearest);
    return Normalized(forward);
}

int32_t SidearmFighter::BlowDamage() const {
    constexpr int32_t fierce = 4;
    // A damage set for this one fighter replaces the whole reckoning, temperament included.
    if (attack.blowDamage != 0) return attack.blowDamage;
    bool strikesDown = currentMove.id == sidearm.strikeDown;
    bool isHeavy = currentMove.id == sidearm.heavyStrike;
    const StrikeDamages& damages = sidearm.damages;
    auto strength = static_cast<float>(strikesDown ? damages.down : isHeavy ? damages.heavy : damages.usual);
    // Each point of temperament above 4 adds a quarter: at 6, a usual blow of 8 becomes 12.
    if (temperament > fierce) strength *= 1 + static_cast<float>(temperament - fierce) * 0.25f;
    return ToInt32(strength);
}

void SidearmFighter::MeleeStrike() {
    if (!enemy || !enemy->IsAlive()) return StartRole(*this, MoveRole::Stand);
    constexpr int32_t push = 10;
    const bool strikesDown = currentMove.id == sidearm.strikeDown;
    SayStrikeLine();
    const Axes axes = GameMath::AnglesToAxes(eulerAngles);
    const Vector3 hand{0, 8, strikesDown ? 8.0f : 16.0f};
    const Vector3 start = GameMath::OffsetByAxes(position, hand, axes.forward, axes.right);
    Shots().StrikeAhead(*this, start, DirectionOfBlow(start, axes.forward, *enemy), BlowDamage(), push,
                        DamageCause::MeleeStrike);
}
