#pragma once

#include "foundation/Service.h"

#include <array>
#include <cstdint>

// What belongs to the player rather than to one saved game.
struct ProfileRecord {
    std::array<int32_t, 3> deathCounts{}; // of the save slots 1 to 3
    int32_t finishedHardSkill = 0;        // 1 once a game was finished at skill 3 or above
    bool mustBeSaved = false;             // after this step
};

inline ProfileRecord& Profile() {
    return The<ProfileRecord>();
}
