#pragma once

#include <cstdint>
#include <string>

// What the menus show of a save: a part of it, and once more in a file of its own beside it.
struct SaveSummary {
    static constexpr int32_t CurrentKind = 7; // of the saves written today; older ones hold less of the player

    SaveSummary() = default;
    // Of the running game.
    explicit SaveSummary(int32_t kind);

    std::string mapName;
    int32_t skill = 0;
    std::string dateText;
    int32_t version = 1;
    int32_t kind = 0;
    int32_t number = 0; // grows with each save of the slot
};
