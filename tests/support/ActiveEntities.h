#pragma once

#include "entities/Entity.h"
#include "entities/EntityTable.h"

#include <ranges>

// All that the level holds at the time but the player.
inline auto ActiveEntities() {
    return std::views::iota(2, Entities().count) |
           std::views::transform([](int32_t slot) { return Entities().Get(slot); }) |
           std::views::filter([](const Entity* entity) { return entity && entity->isActive; });
}
