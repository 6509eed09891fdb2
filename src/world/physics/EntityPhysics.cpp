#include "world/physics/EntityPhysics.h"

#include "foundation/Unbuilt.h"

void EntityPhysics::Run(Entity&) {
    Unbuilt("EntityPhysics::Run");
}

void EntityPhysics::RunNone(Entity&) {
    Unbuilt("EntityPhysics::RunNone");
}

void EntityPhysics::RunNoclip(Entity&) {
    Unbuilt("EntityPhysics::RunNoclip");
}

void EntityPhysics::RunPusher(Entity&) {
    Unbuilt("EntityPhysics::RunPusher");
}

void EntityPhysics::RunStep(Entity&) {
    Unbuilt("EntityPhysics::RunStep");
}

void EntityPhysics::RunToss(Entity&) {
    Unbuilt("EntityPhysics::RunToss");
}

bool EntityPhysics::RunThink(Entity&) {
    return Unbuilt<bool>("EntityPhysics::RunThink");
}

void EntityPhysics::AddGravity(Entity&) {
    Unbuilt("EntityPhysics::AddGravity");
}

void EntityPhysics::ClampVelocity(Entity&) {
    Unbuilt("EntityPhysics::ClampVelocity");
}

void EntityPhysics::AngularFriction(Entity&) {
    Unbuilt("EntityPhysics::AngularFriction");
}

Vector3 EntityPhysics::ClipVelocity(Vector3 velocity, Vector3 normal, float overbounce) {
    auto settle = [](float speed) { return speed > -0.1f && speed < 0.1f ? 0.0f : speed; };
    float into = Dot(velocity, normal) * overbounce;
    return {settle(velocity.x - normal.x * into), settle(velocity.y - normal.y * into),
            settle(velocity.z - normal.z * into)};
}

void EntityPhysics::TouchPair(Entity&, const TraceResult&) {
    Unbuilt("EntityPhysics::TouchPair");
}

bool EntityPhysics::ShatterEntity(Entity&, Entity*, int32_t) {
    return Unbuilt<bool>("EntityPhysics::ShatterEntity");
}
