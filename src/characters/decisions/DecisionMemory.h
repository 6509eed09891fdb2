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
    // The pair of characters whose turn it is to look at each other, by their places in the table of relations.
    struct Turn {
        int32_t looker = 0, other = 0;
    } nextLook;
};
