#pragma once

#include "entities/Entity.h"
#include "foundation/Service.h"
#include "world/collision/TraceResult.h"

#include <array>

// A box that stands for one part of a character's body.
class HitPartBox : public Entity {
public:
    HitPartBox() { collisionKind = CollisionKind::Box; }

    int32_t part = 0; // BodySlot
    int32_t mesh = 0;
};

// These boxes stand in the world only while one shot asks which part it strikes.
class HitPartPool {
public:
    // Whether the target shows any model that says where its parts are. Else its own box is all there is to hit.
    static bool HasParts(const Entity& target);
    // Puts a box around every visible part of the target and sends the shot through them.
    TraceResult PlaceHitParts(Entity& target, Vector3 start, Vector3 end);

private:
    std::array<HitPartBox, 32> parts;
};

inline HitPartPool& HitParts() {
    return The<HitPartPool>();
}

// Flames over all visible parts of a burning character.
void ShowFlamesOn(Character& character);
