#pragma once

#include "foundation/Vector.h"

#include <cstdint>

class Character;
class Entity;
struct TraceResult;

// How characters and creatures go about: single steps that respect ground and ledges, turning, ways round, and what the
// ground and the liquid under them are. Any of these may touch triggers and so leave the entity freed.

// --- Steps (CharacterSteps.cpp)
// One displacement over steps and ledges; false when it is refused. Relinking also touches triggers.
bool StepMove(Entity& entity, Vector3 move, bool relink);
bool WalkMove(Entity& entity, float yaw, float distance);
// Turns toward the yaw and steps along it; the step only holds when the entity has turned far enough.
bool StepInDirection(Character& entity, float yaw, float distance);
// Turns toward `gait.desiredYaw`: at most by the turn speed, which grows with a character's haste.
void TurnToDesiredYaw(Character& entity);
void TurnCalmly(Character& entity);
// Goes on toward its `steerTarget`, around what is in the way.
void MoveTowardGoal(Character& entity, float distance);
bool IsCloseToGoal(const Entity& entity, const Entity& goal, float distance);

// --- Ground and liquids (GroundChecks.cpp)
void CheckGround(Entity& entity);
// By which number steps sound on that ground: StepEvent counts on by it.
int32_t SurfaceUnderfoot(const TraceResult& ground);
// Nobody stands on a character: who lands there is thrown off, and the one below ducks away.
void ThrowOff(Entity& entity, Character& below);
// Whether the ground carries all of the entity's box.
bool IsBottomSupported(const Entity& entity);
void UpdateLiquidLevel(Entity& entity);
// Down onto the floor below, if there is one within reach.
void DropToFloor(Entity& entity);
// To the nearest free place around, if it is stuck in something.
void FreeFromSolid(Entity& entity);

// One step of the character's current move: its frame, decision, event and end (FrameAdvance.cpp).
void AdvanceFrame(Character& entity);
