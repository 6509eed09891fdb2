/*
 * Picks the runner for an entity's movement type and holds the small parts of a physics step:
 * thinking, gravity, friction, bouncing and mutual touch. Run only dispatches; each runner decides
 * when the entity thinks. A think may free the entity, so RunThink reports whether one ran, and
 * RunNoclip moves only when none did.
 */
#include "world/physics/EntityPhysics.h"

#include "entities/Entity.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "world/collision/CollisionWorld.h"

#include <algorithm>

void EntityPhysics::Run(Entity& entity) {
    switch (entity.moveKind) {
    case MoveKind::None: return RunNone(entity);
    case MoveKind::NoClip: return RunNoclip(entity);
    case MoveKind::Push:
    case MoveKind::Stop: return RunPusher(entity);
    case MoveKind::Step: return RunStep(entity);
    case MoveKind::Fly:
    case MoveKind::Toss:
    case MoveKind::FlyMissile:
    case MoveKind::Bounce:
    case MoveKind::HeavyBounce:
    case MoveKind::SpecialBounce: return RunToss(entity);
    case MoveKind::Walk: // driven by the player's commands
        return;
    }
}

void EntityPhysics::RunNone(Entity& entity) {
    RunThink(entity);
}

void EntityPhysics::RunNoclip(Entity& entity) {
    if (!RunThink(entity)) return;
    entity.eulerAngles += entity.angularVelocity * StepSeconds;
    entity.position += entity.velocity * StepSeconds;
    Collision().LinkEntity(entity);
}

bool EntityPhysics::RunThink(Entity& entity) {
    constexpr double tolerance = 0.001;
    // Zero or less means that no think is set. The tolerance absorbs rounding: one due at 10.0004
    // runs at 10.0.
    if (entity.thinkDueTime <= 0 || entity.thinkDueTime > Level().levelTime + tolerance) return true;
    entity.thinkDueTime = 0; // before the think, which may set the next one
    if (!entity.think) return true;
    entity.think(entity);
    return false;
}

void EntityPhysics::AddGravity(Entity& entity) {
    entity.velocity.z -= entity.gravityScale * Gravity * StepSeconds;
}

void EntityPhysics::ClampVelocity(Entity& entity) {
    // Holds for each axis by itself, so a diagonal speed may be higher than 2000.
    constexpr float limit = 2000;
    Vector3& velocity = entity.velocity;
    velocity = {std::clamp(velocity.x, -limit, limit), std::clamp(velocity.y, -limit, limit),
                std::clamp(velocity.z, -limit, limit)};
}

void EntityPhysics::AngularFriction(Entity& entity) {
    constexpr float loss = 10; // degrees per second, each step
    entity.eulerAngles += entity.angularVelocity * StepSeconds;
    // Stops at zero instead of swinging back: 25 becomes 15, 5, then 0.
    auto slow = [](float spin) { return spin > 0 ? std::max(spin - loss, 0.0f) : std::min(spin + loss, 0.0f); };
    Vector3 spin = entity.angularVelocity;
    entity.angularVelocity = {slow(spin.x), slow(spin.y), slow(spin.z)};
}

Vector3 EntityPhysics::ClipVelocity(Vector3 velocity, Vector3 normal, float overbounce) {
    auto settle = [](float speed) { return speed > -0.1f && speed < 0.1f ? 0.0f : speed; };
    // Falling with (100, 0, -50) onto a floor gives -50 here with an overbounce of 1, leaving
    // (100, 0, 0); with 2 it is -100, leaving (100, 0, 50). Remainders under 0.1 become 0.
    float into = Dot(velocity, normal) * overbounce;
    return {settle(velocity.x - normal.x * into), settle(velocity.y - normal.y * into),
            settle(velocity.z - normal.z * into)};
}

void EntityPhysics::TouchPair(Entity& mover, const TraceResult& trace) {
    auto touches = [](const Entity& entity) { return entity.isActive && entity.collisionKind != CollisionKind::None; };
    Entity& other = *trace.entity;
    const Contact contact{&trace.plane, trace.surface};
    if (touches(mover)) mover.BeTouched(&other, contact);
    // Checked only now, because the mover's touch may have freed the other or made it intangible.
    if (touches(other)) other.BeTouched(&mover, contact);
}
