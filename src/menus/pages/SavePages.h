#pragma once

#include "menus/widgets/MenuPage.h"

#include <array>
#include <string_view>

struct SaveSummary;

// Each slot holds the saves of one game. This page leads to them, or to a new game in a slot.
class SaveSlotListPage : public MenuPage {
public:
    static constexpr std::array<int32_t, 3> Slots{1, 2, 3};
    static inline bool newGameMode = false; // set by who opens the page

    SaveSlotListPage();
    void OnOpen() override;

    // Skill, place and time; empty parts are left out.
    static std::string Describe(const SaveSummary& summary);

private:
    void OnSlotChosen(int32_t slot);
    void PrepareNewGame(int32_t slot);

    std::array<engine::Button*, 3> slotItems;
};

// The three saves of the chosen slot.
class SaveSlotPage : public MenuPage {
public:
    SaveSlotPage();
    void OnOpen() override;

private:
    void Load(std::string_view saveName);

    std::array<engine::Button*, 3> saveItems;
};
