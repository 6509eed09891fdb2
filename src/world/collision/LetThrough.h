#pragma once

#include "entities/Entity.h"

#include <array>
#include <span>
#include <utility>

// As long as it lives, traces go through the things that were added to it.
class LetThrough {
public:
    LetThrough() = default;
    ~LetThrough() {
        for (auto [thing, kind] : std::span(things).first(count))
            thing->collisionKind = kind;
    }
    LetThrough(const LetThrough&) = delete;
    LetThrough& operator=(const LetThrough&) = delete;

    // False when there are too many.
    bool Add(Entity& thing) {
        if (count == things.size()) return false;
        things[count++] = {&thing, std::exchange(thing.collisionKind, CollisionKind::None)};
        return true;
    }

private:
    std::array<std::pair<Entity*, CollisionKind>, 8> things;
    size_t count = 0;
};
