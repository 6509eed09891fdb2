#pragma once

#include "foundation/Vector.h"

#include <optional>

class Character;
class Entity;

// What the scripted player knows of those whom he fights.

// Its chest, or else its head or a shoulder: what a shot from that eye would get to.
std::optional<Vector3> FindOpenMark(Vector3 eye, const Entity& target);

// Somebody who does him no harm stands in the line of fire, or close to it.
bool IsFriendBefore(const Entity& target, Vector3 eye, Vector3 mark);

// Or one of his companions.
bool IsAfterHim(const Character& actor);
bool IsFightingComrade(const Character& actor);

// Whoever may hit him, on purpose or not.
struct Foe {
    const Character* who = nullptr;
    Vector3 heading;       // where it will be in a moment
    bool isTarget = false; // else he only keeps out of its fire

    // The health that it takes in a second from somebody whose eye is there.
    float DangerAt(Vector3 eye) const;
};
