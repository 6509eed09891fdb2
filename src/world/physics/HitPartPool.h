#pragma once

#include "foundation/Vector.h"
#include "world/collision/TraceResult.h"

#include <cstdint>

class Entity;

// Boxes for the parts of a character's body. They stand in the world only while one shot asks which part it strikes.
class HitPartPool {
public:
    // Makes the part entities of a new level, before any other entity takes their slots.
    void CreateHitPartPool();
    // Puts a box around every visible part of the target and sends the shot through them.
    TraceResult PlaceHitParts(Entity& target, Vector3 start, Vector3 end);
    void RemoveHitParts();
    int32_t GetPlacedPartCount() const { return placedPartCount; }

    // Flames over all visible parts of a burning character.
    void TickHitParts(Entity& entity);

private:
    int32_t placedPartCount = 0;
};
