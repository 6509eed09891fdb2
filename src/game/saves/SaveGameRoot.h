#pragma once

#include "game/saves/LevelSnapshot.h"
#include "game/saves/PlayerStateSnapshot.h"
#include "game/saves/SaveSummary.h"

#include <cstdint>
#include <string>
#include <vector>

// All that a save holds, in the order of the file.
struct SaveGameRoot {
    SaveGameRoot() = default;
    // Of the running game, but for its levels.
    SaveGameRoot(std::string mapName, int32_t mapCount, const PlayerEntity& player);

    std::string mapName;
    int32_t progressFlags = 0; // of GameProgress
    int32_t skill = 0;
    PlayerStateSnapshot player;
    std::vector<LevelSnapshot> levels; // one for each map of the group
    SaveSummary summary;
};
