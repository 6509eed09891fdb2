#pragma once

#include "entities/Entity.h"

// Lets a search put a character elsewhere to look from there, and brings it back on every way out.
class Placement {
public:
    explicit Placement(Character& character)
        : position(character.position), eyeHeight(character.eyeHeight), boxTop(character.boundsMax.z),
          character(character) {}
    ~Placement() { Restore(); }
    Placement(const Placement&) = delete;
    Placement& operator=(const Placement&) = delete;

    void Restore() {
        character.position = position;
        character.eyeHeight = eyeHeight;
        character.boundsMax.z = boxTop;
    }

    const Vector3 position;
    const int32_t eyeHeight;
    const float boxTop;

private:
    Character& character;
};
