/*
 * Each method hands its own name to Unbuilt and does nothing else; the bit to unlock is not read.
 */
#include "services/Achievements.h"

#include "foundation/Unbuilt.h"

void Achievements::RequestUserStats() {
    Unbuilt("Achievements::RequestUserStats");
}
void Achievements::RunCallbacks() {
    Unbuilt("Achievements::RunCallbacks");
}
void Achievements::UnlockAchievement(uint64_t) {
    Unbuilt("Achievements::UnlockAchievement");
}
void Achievements::UnlockSkillCompletion() {
    Unbuilt("Achievements::UnlockSkillCompletion");
}
