#pragma once

#include "entities/Entity.h"

// Unseen entities that give a sound its place for a few seconds. Saves leave them out.

// Lives for one step.
class RuntimeEntity277 : public Entity {
public:
    RuntimeEntity277();
};

// Something large breaks.
class RuntimeEntity278 : public Entity {
public:
    RuntimeEntity278();
    void Start(Vector3 place);
    void Think();
};

// An explosion.
class RuntimeEntity279 : public Entity {
public:
    RuntimeEntity279();
    void PlaceAt(Vector3 place);
};

// A lock opens.
class RuntimeEntity282 : public Entity {
public:
    RuntimeEntity282();
    void Start(Vector3 place);
    void Think();
};

// A body falls, on whatever its surface flags say.
class RuntimeEntity286 : public Entity {
public:
    // In tenths of a second. Variant 1 is the first impact.
    void Start(Vector3 place, int32_t surface, int32_t variant, float delaySteps);
    void Think();
};
