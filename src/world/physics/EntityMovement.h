#pragma once

#include "foundation/Vector.h"

class Entity;

// How characters and creatures go about: single steps that respect ground and ledges, turning, chasing, and what the
// ground and the liquid under them are.
class EntityMovement {
public:
    // One displacement over steps and ledges; false when it is refused. Relinking also touches triggers.
    bool StepMove(Entity& entity, Vector3 move, bool relink);
    bool WalkMove(Entity& entity, float yaw, float distance);
    bool StepInDirection(Entity& entity, float yaw, float distance);
    // Turns toward `desiredYaw`, at most by the turn speed.
    void TurnTowardIdealYaw(Entity& entity);
    void TurnTowardIdealYawScripted(Entity& entity);

    void MoveTowardGoal(Entity& entity, float distance);
    bool IsCloseToGoal(const Entity& entity, const Entity& goal, float distance) const;

    void CheckGround(Entity& entity);
    bool IsBottomSupported(const Entity& entity);
    void UpdateWaterLevel(Entity& entity);
    // Down onto the floor below, if there is one within reach.
    void DropToFloor(Entity& entity);

    // One step of the character's current move: its frame, decision, event and end.
    void AdvanceMonsterFrame(Entity& entity);
    // Drowning, lava and slime.
    void ApplyLiquidEffects(Entity& entity);
    void ClearEffectFlags(Entity& entity);
};
