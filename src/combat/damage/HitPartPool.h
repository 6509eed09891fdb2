#pragma once

#include "foundation/Service.h"
#include "foundation/Vector.h"
#include "world/collision/TraceResult.h"

#include <cstdint>

class Character;
class Entity;

// Boxes for the parts of a character's body. They stand in the world only while one shot asks which part it strikes.
class HitPartPool {
public:
    // Makes the part entities of a new level, before any other entity takes their slots.
    void CreateHitPartPool();
    // Whether the target shows any model that says where its parts are. Else its own box is all there is to hit.
    static bool HasParts(const Entity& target);
    // Puts a box around every visible part of the target and sends the shot through them.
    TraceResult PlaceHitParts(Entity& target, Vector3 start, Vector3 end);
    void RemoveHitParts();

private:
    int32_t placedPartCount = 0;
};

inline HitPartPool& HitParts() {
    return The<HitPartPool>();
}

// Flames over all visible parts of a burning character.
void ShowFlamesOn(Character& character);
