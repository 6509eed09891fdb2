#pragma once

#include "foundation/Vector.h"

#include <cstdint>

class Entity;

// What characters decide, whatever their kind.
class MonsterAi {
public:
    // The other lies in the cone that the entity faces.
    bool IsInFront(const Entity& entity, const Entity& other) const;
    // The target can be seen from the looker's eyes; `box` asks for room for a shot, not just for a line. May set the
    // looker's eyes to their proper height.
    bool CanSee(Entity& looker, const Entity& target, bool box) const;
    // The box at the position doesn't lie wholly in something solid.
    bool IsBoxSweepFree(Vector3 position, Vector3 mins, Vector3 maxs, const Entity* ignored, int32_t mask) const;
    void FindTarget(Entity& character);
    // Turns the character along its route, or away from the other one.
    void SteerClearOf(Entity& character, const Entity& other);
};
