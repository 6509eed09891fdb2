/*
 * Takes the player through one command in a fixed order: angles, crouching, ground and liquid,
 * timers, the movement itself and the stair step for the view. The steps work on locals, a copy of
 * origin and velocity, and CommitPosition writes it back, so a frozen player, for whom Run ends
 * early, keeps his place. Each Run points moving and player at the caller's objects, and the other
 * methods rely on that.
 */
#include "player/PlayerMove.h"

#include "engine/Time.h"
#include "foundation/Numbers.h"

#include <algorithm>

void PlayerMove::Run(PlayerCommandState& commandState, Character& character) {
    moving = &commandState;
    player = &character;
    moving->touchCount = 0;
    moving->viewHeight = 0;
    moving->groundEntity = nullptr;
    moving->liquidKind = 0;
    moving->liquidLevel = LiquidLevel::Dry;

    locals = {};
    locals.origin = locals.previousOrigin = moving->state.origin;
    locals.velocity = moving->state.velocity;
    locals.deltaTime = moving->command.duration;
    ClampAngles();

    if (IsMoveType(PlayerMoveType::Flying)) {
        FlyMove();
        CommitPosition();
        return;
    }
    // From Dead on the wishes are cleared, but the dead still go through the moves below.
    if (moving->state.moveType >= PlayerMoveType::Dead) {
        moving->command.forwardMove = moving->command.sideMove = moving->command.upMove = 0;
    }
    if (IsMoveType(PlayerMoveType::Frozen)) return;

    CheckCrouch();
    ClassifyPosition();
    if (IsMoveType(PlayerMoveType::Dead)) DeadMove();
    CheckSpecialMovement();
    RunTimer();
    Move();
    // Done again at the new place, since the caller gets ground and liquid from it and
    // RecordStairStep reads the Grounded flag.
    ClassifyPosition();
    CommitPosition();
    RecordStairStep();
}

void PlayerMove::ClampAngles() {
    Vector3 angles = moving->command.angles;
    if (HasFlag(PlayerMoveFlag::TeleportHold)) {
        angles = {0, angles.y, 0};
    } else {
        for (int axis = 0; axis < 3; ++axis) {
            // The remainder lies between -180 and 180: 270 becomes -90, and the next line turns
            // 180 into -180. Without this a pitch of 350 would be cut to 89 instead of counting as
            // -10.
            angles[axis] = std::remainder(angles[axis], 360.0f);
            if (angles[axis] >= 180) angles[axis] -= 360;
        }
        if (std::abs(angles.x) > 89) moving->command.angles.x = angles.x = std::clamp(angles.x, -89.0f, 89.0f);
    }
    moving->viewAngles = angles;
    locals.axes = GameMath::AnglesToAxes(angles);
}

void PlayerMove::CommitPosition() {
    moving->state.velocity = locals.velocity;
    moving->state.origin = locals.origin;
}

void PlayerMove::EndTimedState() {
    moving->state.flags &= ~PlayerMoveFlag::Timers;
    moving->state.timer = 0;
}

void PlayerMove::RunTimer() {
    float& timer = moving->state.timer;
    if (timer == 0) return;
    if (timer <= locals.deltaTime) {
        EndTimedState();
    } else {
        timer -= locals.deltaTime;
    }
}

void PlayerMove::Move() {
    if (HasFlag(PlayerMoveFlag::TeleportHold)) return;
    // On his way out of a liquid he only flies on under gravity, without jump, friction or
    // steering, and the state ends as soon as he sinks.
    if (HasFlag(PlayerMoveFlag::LeavingLiquidTimer)) {
        locals.velocity.z -= moving->state.gravity * locals.deltaTime;
        if (locals.velocity.z < 0) EndTimedState();
        StepSlideMove();
        return;
    }

    CheckJump();
    ApplyFriction();
    if (moving->liquidLevel >= LiquidLevel::Waist) {
        SwimMove();
        return;
    }
    // On foot, looking up or down hardly slows the player.
    Vector3 angles = moving->viewAngles;
    angles.x /= 3;
    locals.axes = GameMath::AnglesToAxes(angles);
    AirMove();
}

// The view climbs a stair more slowly than the body; a second step within this time adds to what is left of the first.
void PlayerMove::RecordStairStep() {
    constexpr float catchUpTime = 0.2f;
    float rise = locals.origin.z - locals.previousOrigin.z;
    int32_t step = ToInt32(rise);
    // In the air or on a ladder it is a stair when he got higher than his speed takes him.
    bool isStair = HasFlag(PlayerMoveFlag::Grounded) || rise - locals.velocity.z * locals.deltaTime > 4;
    if (step <= 0 || !isStair) return;

    PlayerMoveState& state = moving->state;
    float now = engine::Time::Now();
    float age = now - state.stepTime;
    // A step of 16 made 0.1 seconds ago has 8 left, so another 16 makes 24.
    float rest = age < catchUpTime ? std::min(state.stepHeight * (catchUpTime - age) / catchUpTime, 32.0f) : 0;
    state.stepHeight = rest + static_cast<float>(std::min(step, 16));
    state.stepTime = now;
}
