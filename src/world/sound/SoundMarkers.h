#pragma once

#include "entities/Entity.h"

// Unseen entities that give a sound its place for a few seconds. Saves leave them out.

// Something large breaks.
class BreakSound : public Entity {
public:
    static constexpr int32_t Kind = 278;

    BreakSound();
    void Start(Vector3 place);
    void Think();
};

// An explosion.
class ExplosionSound : public Entity {
public:
    static constexpr int32_t Kind = 279;

    ExplosionSound();
    void PlaceAt(Vector3 place);
};

// A lock opens.
class UnlockSound : public Entity {
public:
    static constexpr int32_t Kind = 282;

    UnlockSound();
    void Start(Vector3 place);
    void Think();
};

// A body falls, on whatever its surface flags say.
class BodyFallSound : public Entity {
public:
    static constexpr int32_t Kind = 286;

    // In tenths of a second. Variant 1 is the first impact.
    void Start(Vector3 place, int32_t surface, int32_t variant, float tenthsOfSecond);
    void Think();

private:
    int32_t surfaceBelow = 0;
    int32_t soundVariant = 0;
};
