#pragma once

#include "foundation/Vector.h"

#include <cstdint>

class Character;
class Entity;
enum class LeftOrRight : int32_t;
enum class NoiseOf : int32_t;

// What characters see and hear, and where there is room for them.

inline constexpr float FlameReach = 384; // attack range of flamethrowers, which need more room than other weapons

// From eye to eye.
bool CanSee(const Entity& looker, const Entity& target);
// A shot would get there: it is thicker than a look, and leaves from below the eyes.
bool HasClearShot(const Entity& shooter, const Entity& target);
// Both of them, if it stood elsewhere.
bool CanSeeFrom(const Entity& looker, Vector3 place, int32_t eyeHeight, const Entity& target);
bool HasClearShotFrom(const Entity& shooter, Vector3 place, const Entity& target);
bool HasClearLineBetweenEyes(const Entity& first, const Entity& second);
// The other lies in the cone that the entity faces.
bool IsInFront(const Entity& entity, const Entity& other);
// In the narrow one that it aims at.
bool IsFacingTarget(const Entity& entity, const Entity& other);
// Characters hear it for two seconds. Only a character can be heard.
void MakeNoise(Entity& source, NoiseOf kind);
inline constexpr float NoiseTime = 2;
// `memory` counts from the end of the noise.
bool WasHeardShooting(const Character& shooter, float memory);
inline bool HasFiredWithin(const Character& shooter, float seconds) {
    return WasHeardShooting(shooter, seconds - NoiseTime);
}
bool IsInAimCone(Vector3 angles, const Entity& from, const Entity& to);
LeftOrRight LeftOrRightOf(const Entity& entity, const Entity& other);
// The box at the position doesn't lie wholly in something solid.
bool IsBoxFree(Vector3 position, Vector3 mins, Vector3 maxs, const Entity* ignored, int32_t mask);
// Whether the character could go that far at this angle to its yaw, and would have ground there and a clear shot at its
// enemy.
bool CanStep(const Character& character, float distance, float angle = 0);
// The side on which it could.
LeftOrRight FindFreeSide(const Character& character, float distance, float angle = 90);
