/*
 * Keeps the unlocked achievements as bits in memory and as a list of names in a JSON file. Loading
 * adds the bits of the names it knows, and each newly unlocked one rewrites the whole file at
 * once. The place of a name in the table ties the two together: "gift" stands at index 10 and so
 * is bit 0x400.
 */
#include "story/objectives/Achievements.h"

#include "assets/DataFolderFiles.h"
#include "entities/Achievement.h"
#include "entities/GameState.h"
#include "entities/ProfileRecord.h"
#include "foundation/Log.h"

#include <algorithm>
#include <array>
#include <bit>
#include <nlohmann/json.hpp>

static constexpr std::string_view FileName = "achievements.json";

// Bit n has the n-th name.
static constexpr std::array<std::string_view, 26> Names{
    "hired",      "skill_0",          "skill_1",        "skill_2",      "skill_3",      "skill_4",   "skill_5",
    "no_death",   "all_collectibles", "all_objectives", "gift",         "provoked",     "handed_in", "picked_up",
    "film_birch", "both_lost",        "delivered",      "film_copper",  "dune_meeting", "film_dune", "peaceful_trade",
    "film_ember", "three_down",       "three_one_gun",  "hidden_place", "film_granite",
};

void Achievements::Load() {
    const auto file = DataFolder().ReadFile(FileName);
    if (!file) return;
    try {
        const nlohmann::json content = nlohmann::json::parse(*file);
        for (const std::string name : content.at("unlocked")) {
            const auto found = std::ranges::find(Names, name);
            // An unknown name is skipped, and is gone from the file after the next save.
            if (found != Names.end()) unlockedMask |= uint64_t{1} << (found - Names.begin());
        }
    } catch (const nlohmann::json::exception& error) {
        // Names read before the faulty entry keep their bits. The file is moved out of the way, so
        // that the next save starts a new one.
        LogError("{} can't be read: {}", FileName, error.what());
        DataFolder().PutAside(FileName);
    }
}

void Achievements::Save() const {
    nlohmann::json unlocked = nlohmann::json::array();
    for (size_t i = 0; i < Names.size(); ++i)
        if (unlockedMask >> i & 1) unlocked.push_back(Names[i]);
    const std::string text = nlohmann::json{{"unlocked", unlocked}}.dump(4);
    DataFolder().WriteFile(FileName, std::as_bytes(std::span(text)));
}

void Achievements::UnlockAchievement(uint64_t bit) {
    // Exactly one bit, and one that has a name: 0, 0x3 and 1 << 26 are all refused, the last
    // because the names end at index 25.
    const bool isKnown = std::has_single_bit(bit) && std::countr_zero(bit) < std::ssize(Names);
    if (!isKnown || unlockedMask & bit) return;
    unlockedMask |= bit;
    LogInfo("achievement: {}", Names[std::countr_zero(bit)]);
    Save();
}

void Achievements::UnlockSkillCompletion() {
    const int32_t skill = Game().skill, slot = Game().saveSlot;
    UnlockAchievement(Achievement::LowestSkill << skill);
    // Slots count from 1 and the death counts from 0, so slot 3 reads deathCounts[2]. A game
    // without a slot can't earn this.
    if (slot > 0 && Profile().deathCounts[slot - 1] == 0) UnlockAchievement(Achievement::NeverDied);
    if (skill < GameState::HardSkill) return;
    Profile().finishedHardSkill = 1;
    Profile().mustBeSaved = true;
}
