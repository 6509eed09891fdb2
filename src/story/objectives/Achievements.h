#pragma once

#include "foundation/Service.h"

#include <cstdint>

// What the player has achieved over all games, one bit each, kept by name in the data folder.
class Achievements {
public:
    uint64_t unlockedMask = 0;

    void Load();
    void UnlockAchievement(uint64_t bit);
    // At the end of the game: for its skill, and for never having died.
    void UnlockSkillCompletion();

private:
    void Save() const;
};

inline Achievements& UnlockedAchievements() {
    return The<Achievements>();
}
