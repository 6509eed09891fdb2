#pragma once

#include "entities/EntityRef.h"
#include "foundation/Matrix4x4.h"
#include "foundation/Vector.h"

#include <vector>

// What a shot does at once to whom it hits and to the hand that fires it, before any frame of theirs shows it. Only the
// picture knows; times are those of the level.

// Whoever is hit gives way and turns a little, also when he bears it.
class BodyJolts {
public:
    // `lever`: how far beside his middle he was hit; positive ones turn him to the left.
    void Add(const Entity& who, Vector3 way, float lever, float damage, float now);
    void Clear() { jolts.clear(); }

    // How far his head is from where his frames have it, and how far he is turned, in radians.
    Vector4 Of(const Entity& who, float now) const;

private:
    struct Jolt {
        EntityRef who;
        Vector3 push;
        float turn = 0;
        float start = 0;
    };
    std::vector<Jolt> jolts;
};

class HandKick {
public:
    void Fire(float newStrength, float now);
    // From where its frames have the weapon.
    Matrix4x4 At(float now) const;

private:
    float strength = 0, aside = 0;
    float start = 0;
};
