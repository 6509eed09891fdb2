#pragma once

#include <cstdint>
#include <string>

// What the menus show of a save: a part of it, and once more in a file of its own beside it.
struct SaveSummary {
    // Of the saves written today. A new field needs no new kind: where a file lacks it, it keeps its default.
    static constexpr int32_t CurrentKind = 7;
    static constexpr int32_t FirstWithAnswers = 7; // of the player, and his strikes

    std::string mapName;
    int32_t skill = 0;
    std::string dateText;
    int32_t version = 1;
    int32_t kind = 0;
    int32_t number = 0; // grows with each save of the slot
};
