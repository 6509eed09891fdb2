/*
 * Turns the player's input into a new velocity and position, with one method for each way of
 * moving. AirMove, SwimMove and FlyMove build a wished velocity from the view axes and the
 * command, LimitWish splits it into a direction and a capped speed, and Accelerate pulls
 * locals.velocity toward it. AirMove and SwimMove then leave the movement to StepSlideMove, while
 * FlyMove brakes by itself and shifts the origin directly. DeadMove takes no input and just slows
 * a body on the ground.
 */
#include "assets/map/MapFormat.h"
#include "player/PlayerMove.h"

#include <algorithm>

namespace {

constexpr float GroundAcceleration = 10; // also on ladders, in liquid and in flight
constexpr float AirAcceleration = 1;
constexpr float GroundFriction = 6;
constexpr float FlightFriction = 9;
constexpr float LiquidFriction = 1; // for each level of depth
constexpr float StopSpeed = 100;    // slower movement is braked as if it were this fast
constexpr float WalkSpeed = 200;
constexpr float RunSpeed = 300;
constexpr float CrouchSpeed = 100;
constexpr float ClimbSpeed = 200;

struct Wish {
    Vector3 direction;
    float speed;
};

// NormalizeInPlace leaves a unit direction and returns the former length. A wish of (200, 200, 0)
// is about 283 long, so a limit of 200 cuts it to 200 and diagonal movement gains nothing.
Wish LimitWish(Vector3 velocity, float limit) {
    Wish wish{velocity, 0};
    wish.speed = std::min(GameMath::NormalizeInPlace(wish.direction), limit);
    return wish;
}

// Sum of the directions that a liquid or a conveyor carries along.
Vector3 CurrentOf(int32_t contents) {
    // Opposite flags cancel out to 0. Flags on two axes give a vector longer than 1, such as (1,
    // 1, 0).
    auto axis = [contents](int32_t along, int32_t against) {
        return static_cast<float>((contents & along) != 0) - static_cast<float>((contents & against) != 0);
    };
    return {axis(ContentFlag::Current0, ContentFlag::Current180), axis(ContentFlag::Current90, ContentFlag::Current270),
            axis(ContentFlag::CurrentUp, ContentFlag::CurrentDown)};
}

} // namespace

void PlayerMove::ApplyFriction() {
    float speed = Length(locals.velocity);
    // This also keeps the division by speed at the end away from zero. The vertical part is left
    // alone.
    if (speed < 1) {
        locals.velocity.x = locals.velocity.y = 0;
        return;
    }
    float drop = 0;
    bool slick = !locals.groundSurface || (locals.groundSurface->flags & SurfaceFlag::Slick) != 0;
    if ((moving->groundEntity && !slick) || locals.onLadder) {
        // With a step of 0.1 s, a speed of 300 loses 180 and 120 remains. A speed of 50 is braked
        // as 100 and would lose 60, so the clamp at 0 stops him instead of turning him round.
        drop += std::max(speed, StopSpeed) * GroundFriction * locals.deltaTime;
    }
    if (moving->liquidLevel != LiquidLevel::Dry && !locals.onLadder) {
        drop += speed * LiquidFriction * static_cast<float>(moving->liquidLevel) * locals.deltaTime;
    }
    locals.velocity *= std::max(speed - drop, 0.0f) / speed;
}

void PlayerMove::Accelerate(Vector3 wishDirection, float wishSpeed, float acceleration) {
    // Only the speed along wishDirection counts, so it must be a unit vector. Movement across it
    // is kept, and someone already faster than wishSpeed isn't slowed.
    float missing = wishSpeed - Dot(locals.velocity, wishDirection);
    if (missing <= 0) return;
    // For a wish of 200 and a step of 0.05 s, the ground adds up to 100 and the air 10. The
    // minimum keeps it from overshooting the wish.
    locals.velocity += std::min(acceleration * locals.deltaTime * wishSpeed, missing) * wishDirection;
}

void PlayerMove::ClimbLadder(Vector3& wish) const {
    constexpr float wayDownPitch = 45; // less is a look at the next rung
    constexpr float sidewaysLimit = 25;
    const UserCommand& command = moving->command;
    const bool looksDown = moving->viewAngles.x >= wayDownPitch && !moving->groundEntity;
    // The up and down keys win over the forward key. Moving back counts as no climbing and gives
    // 0.
    if (command.upMove != 0) wish.z = command.upMove > 0 ? ClimbSpeed : -ClimbSpeed;
    else if (command.forwardMove > 0) wish.z = looksDown ? -ClimbSpeed : ClimbSpeed;
    else wish.z = 0;
    wish.x = std::clamp(wish.x, -sidewaysLimit, sidewaysLimit);
    wish.y = std::clamp(wish.y, -sidewaysLimit, sidewaysLimit);
}

void PlayerMove::AddCurrents(Vector3& wish) const {
    constexpr float liquidCurrent = 400;
    constexpr float conveyorSpeed = 100;
    // Someone falling past at 350 can't climb yet. His wish keeps z at 0 unless a current adds to
    // it, and AirMove then brakes him by one step of gravity at a time until he is down to
    // ClimbSpeed.
    if (locals.onLadder && std::abs(locals.velocity.z) <= ClimbSpeed) ClimbLadder(wish);

    bool wading = moving->liquidLevel == LiquidLevel::Feet && moving->groundEntity;
    // Currents join the wish and not the velocity, so LimitWish caps them together with the
    // player's own input.
    wish += CurrentOf(moving->liquidKind) * (wading ? liquidCurrent / 2 : liquidCurrent);
    if (moving->groundEntity) wish += CurrentOf(locals.groundContents) * conveyorSpeed;
}

void PlayerMove::AirMove() {
    const UserCommand& command = moving->command;
    Vector3 velocity = locals.axes.forward * command.forwardMove + locals.axes.right * command.sideMove;
    // Looking up or down must not lift a walker. This comes before AddCurrents, which may set z
    // again for ladders and currents.
    velocity.z = 0;
    AddCurrents(velocity);
    float limit = HasFlag(PlayerMoveFlag::Crouched) ? CrouchSpeed : moving->runActive ? RunSpeed : WalkSpeed;
    Wish wish = LimitWish(velocity, limit);

    float fall = moving->state.gravity * locals.deltaTime;
    // A reference, so it also shows what Accelerate does to the vertical speed.
    float& rise = locals.velocity.z;
    if (locals.onLadder) {
        Accelerate(wish.direction, wish.speed, GroundAcceleration);
        // Whoever doesn't climb comes to rest where he hangs.
        if (velocity.z == 0) rise = rise > 0 ? std::max(rise - fall, 0.0f) : std::min(rise + fall, 0.0f);
    } else if (moving->groundEntity) {
        // Cleared before Accelerate so that old vertical speed doesn't count toward the wish, and
        // again afterwards to drop what an upward or downward current added.
        rise = 0;
        Accelerate(wish.direction, wish.speed, GroundAcceleration);
        rise = 0;
        if (locals.velocity.x == 0 && locals.velocity.y == 0) return;
    } else {
        Accelerate(wish.direction, wish.speed, AirAcceleration);
        rise -= fall;
    }
    const Vector3 start = locals.origin, before = locals.velocity;
    StepSlideMove();
    // At a speed of 200 he counts as stopped if less than 40 is left, or if he got less than 4
    // units far in a step of 0.1 s. The second test catches a speed that survives without moving
    // him.
    const float least = 0.2f * Length(before);
    const bool isStopped = Length(locals.velocity) < least || Distance(locals.origin, start) < least * locals.deltaTime;
    if (isStopped && moving->groundEntity && !locals.onLadder && wish.speed > 0)
        SlipPastCorner(wish.direction, wish.speed);
}

void PlayerMove::SwimMove() {
    constexpr float sinkSpeed = 60;
    const UserCommand& command = moving->command;
    Vector3 velocity = locals.axes.forward * command.forwardMove + locals.axes.right * command.sideMove;
    bool idle = command.forwardMove == 0 && command.sideMove == 0 && command.upMove == 0;
    velocity.z += idle ? -sinkSpeed : command.upMove;
    AddCurrents(velocity);
    Wish wish = LimitWish(velocity, moving->runActive ? RunSpeed : WalkSpeed);
    // Halved after the cap, so running aims at 150 at most. The gain in each step is halved as
    // well, since Accelerate multiplies by the wished speed.
    Accelerate(wish.direction, wish.speed * 0.5f, GroundAcceleration);
    StepSlideMove();
}

// Through walls and everything else.
void PlayerMove::FlyMove() {
    moving->viewHeight = 22;
    float speed = Length(locals.velocity);
    if (speed < 1) {
        locals.velocity = {};
    } else {
        float drop = std::max(speed, StopSpeed) * FlightFriction * locals.deltaTime;
        locals.velocity *= std::max(speed - drop, 0.0f) / speed;
    }

    const UserCommand& command = moving->command;
    GameMath::NormalizeInPlace(locals.axes.forward);
    GameMath::NormalizeInPlace(locals.axes.right);
    Vector3 velocity = locals.axes.forward * command.forwardMove + locals.axes.right * command.sideMove;
    velocity.z += command.upMove;
    Wish wish = LimitWish(velocity, RunSpeed);
    if (wish.speed - Dot(locals.velocity, wish.direction) <= 0) return; // without input he stops at once
    Accelerate(wish.direction, wish.speed, GroundAcceleration);
    locals.origin += locals.velocity * locals.deltaTime;
}

void PlayerMove::DeadMove() {
    constexpr float speedLostEachStep = 20;
    if (!moving->groundEntity) return;
    // A fixed loss for each call, whatever deltaTime is: 50 becomes 30, then 10, then 0. A body at
    // rest gets a negative value here and is never normalised.
    float speed = Length(locals.velocity) - speedLostEachStep;
    locals.velocity = speed <= 0 ? Vector3{} : Normalized(locals.velocity) * speed;
}
