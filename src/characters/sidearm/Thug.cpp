/*
 * Gives thugs their own decisions in place of SidearmFighter's, built from the same steps: acting
 * before the shot, standing up, starting the strike. Posture is never changed in DecideAttack, and
 * steady aim isn't asked about. FireAside is reached from the frames of a stepping move and wraps
 * the shared FireAimedBullets.
 */
#include "characters/sidearm/Thug.h"

#include "characters/decisions/EndActions.h"
#include "entities/Character.h"
#include "entities/LevelRecord.h"
#include "foundation/GameMath.h"
#include "foundation/RandomNumbers.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"

bool Thug::DecideAttack() {
    return StrikesOnly() ? DecideStrike() : DecideShot();
}

// Far enemies are run at, and now and then it steps aside, the better it shoots.
bool Thug::DecideShot() {
    constexpr float farAway = 512;
    constexpr float attackPause = 2;
    if (ActBeforeShot()) return true;
    if (BackOffFromFire(sidearm.backingFromFire)) return true;
    if (Level().levelTime - attackPause >= hunt.holdsOutUntil) {
        bool runs = Random().RandomInt(10) < 9;
        if (StepAside()) return true;
        // Running needs a clear view ahead as well as the distance, and one time in ten it stays
        // and fires instead.
        if (Distance(position, enemy->position) > farAway && runs && IsInFront(*this, *enemy))
            return StartAttack(sidearm.running);
    }
    TurnToward(*this, enemy->position);
    return StartAttack(sidearm.fire);
}

// Against a moving enemy it counts where that one will be in half a second.
bool Thug::DecideStrike() {
    constexpr float reach = 64;
    constexpr float lungeRange = 128;
    constexpr float sprintRange = 400;
    // Thugs have no crouched strikes, so without room to stand there is no attack at all.
    if (!StandUpToStrike()) return false;
    float distance = Distance(position, enemy->position);
    // An enemy 200 away coming on at 200 a second counts as 100 away and is lunged at. One already
    // within 64 is taken where it is, so that moving off doesn't spare it the blow.
    if (distance >= reach) distance = Length(enemy->position - position + 0.5f * enemy->velocity);
    if (distance >= lungeRange) {
        if (distance < sprintRange) gait.sprints = true;
        return false;
    }
    TurnToward(*this, enemy->position);
    if (distance >= reach) return StartAttack(sidearm.lunge);
    StartStrike();
    return true;
}

void Thug::PickUprightMove() {
    if (IsCrouched(*this)) return;
    if (!HasWeaponInHand()) return SetMove(sidearm.draw);
    SetMove(Random().RandomInt(10) < 9 ? sidearm.advancing : sidearm.fire);
}

// It runs past its enemy and fires to the side.
void Thug::FireAside(LeftOrRight aside) {
    if (!enemy) return SetMove(MoveOfRole(*this, MoveRole::Stand));
    if (TakeStepBlocked() || !CanStep(*this, 96)) return EndActionResume(*this);
    float yaw = eulerAngles.y;
    float yawToEnemy = GameMath::YawToward(position, enemy->position);
    // The shot takes its muzzle from the body's angles, so the body faces the enemy just while
    // firing and gets its own yaw back below.
    eulerAngles.y = yawToEnemy;
    attack.aimsAside = true;
    FireAimedBullets(0, aside == LeftOrRight::Right);
    attack.aimsAside = false;
    // This has to follow the shot, which sets desiredYaw towards its aim and would undo the
    // sideways course.
    gait.desiredYaw = yawToEnemy + YawAside(aside);
    eulerAngles.y = yaw;
}
