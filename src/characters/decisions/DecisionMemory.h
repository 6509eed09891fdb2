#pragma once

#include "entities/Entity.h"

#include <memory>
#include <vector>

// What the decisions keep between two calls.
struct DecisionMemory {
    struct Steer {
        const Character* character = nullptr;
        const Entity* other = nullptr;
        Vector3 from, to;
        float time = -1;
    };
    Steer lastSteer; // crowds ask the same again and again
    std::vector<std::unique_ptr<Entity>> points;
};
