#pragma once

#include <cstdint>

// What the player has achieved over all games, one bit each.
class Achievements {
public:
    void RequestUserStats();
    // Once a frame.
    void RunCallbacks();
    void UnlockAchievement(uint64_t bit);
    // At the end of the game: for its skill, and for never having died.
    void UnlockSkillCompletion();
};
