/*
 * Each method hands its own qualified name to Unbuilt and does nothing else: no entity is read,
 * moved or turned here, and the parameters have no names because none is used. Those with a result
 * return whatever Unbuilt<bool> yields, so the answer doesn't depend on the entity. The names are
 * plain text, which the compiler doesn't compare with the methods, so a renamed method needs its
 * string changed along with it.
 */
#include "world/physics/EntityMovement.h"

#include "foundation/Unbuilt.h"

bool EntityMovement::StepMove(Entity&, Vector3, bool) {
    return Unbuilt<bool>("EntityMovement::StepMove");
}

bool EntityMovement::WalkMove(Entity&, float, float) {
    return Unbuilt<bool>("EntityMovement::WalkMove");
}

bool EntityMovement::StepInDirection(Entity&, float, float) {
    return Unbuilt<bool>("EntityMovement::StepInDirection");
}

void EntityMovement::TurnTowardIdealYaw(Entity&) {
    Unbuilt("EntityMovement::TurnTowardIdealYaw");
}

void EntityMovement::TurnTowardIdealYawScripted(Entity&) {
    Unbuilt("EntityMovement::TurnTowardIdealYawScripted");
}

void EntityMovement::MoveTowardGoal(Entity&, float) {
    Unbuilt("EntityMovement::MoveTowardGoal");
}

bool EntityMovement::IsCloseToGoal(const Entity&, const Entity&, float) const {
    return Unbuilt<bool>("EntityMovement::IsCloseToGoal");
}

void EntityMovement::CheckGround(Entity&) {
    Unbuilt("EntityMovement::CheckGround");
}

bool EntityMovement::IsBottomSupported(const Entity&) {
    return Unbuilt<bool>("EntityMovement::IsBottomSupported");
}

void EntityMovement::UpdateWaterLevel(Entity&) {
    Unbuilt("EntityMovement::UpdateWaterLevel");
}

void EntityMovement::DropToFloor(Entity&) {
    Unbuilt("EntityMovement::DropToFloor");
}

void EntityMovement::AdvanceMonsterFrame(Entity&) {
    Unbuilt("EntityMovement::AdvanceMonsterFrame");
}

void EntityMovement::ApplyLiquidEffects(Entity&) {
    Unbuilt("EntityMovement::ApplyLiquidEffects");
}

void EntityMovement::ClearEffectFlags(Entity&) {
    Unbuilt("EntityMovement::ClearEffectFlags");
}
