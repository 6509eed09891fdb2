/*
 * Shows what is saved in the slots and leads on to loading a save or starting a new game.
 * newGameMode decides what choosing a slot means; the slot goes into Game().saveSlot, from which
 * SaveSlotPage reads it when it opens. Both pages create their buttons once and write their texts
 * again at each opening.
 */
#include "menus/pages/SavePages.h"

#include "entities/GameState.h"
#include "entities/MenuRequest.h"
#include "entities/ProfileRecord.h"
#include "game/flow/GameFlowController.h"
#include "game/SaveNames.h"
#include "game/saves/SaveFiles.h"
#include "hud/UiStyle.h"
#include "hud/UiTexts.h"
#include "menus/UiRoot.h"

#include <algorithm>
#include <fmt/format.h>

SaveSlotListPage::SaveSlotListPage() : MenuPage("SAVE_SLOTS") {
    hasLongLines = true;
    // Slots count from 1, the buttons from 0, hence slot - 1.
    for (int32_t slot : Slots)
        slotItems[slot - 1] = &AddButton("", [this, slot] { OnSlotChosen(slot); });
}

std::string SaveSlotListPage::Describe(const SaveSummary& summary) {
    constexpr size_t longest = 40; // of what a damaged file may say
    std::string text = UiText(summary.mapName.substr(0, longest));
    // A skill outside the known range is left out; map and date are put in whatever they hold.
    if (summary.skill >= 0 && summary.skill <= GameState::HighestSkill)
        text += ", " + UiText(fmt::format("SKILL_{}", summary.skill));
    return text + ", " + summary.dateText.substr(0, longest);
}

void SaveSlotListPage::OnOpen() {
    titleKey = newGameMode ? "CHOOSE_SLOT" : "SAVE_SLOTS";
    for (int32_t slot : Slots) {
        const std::string newest = SaveFiles::FindNewest(slot);
        const auto summary = SaveFiles::ReadSummary(slot, newest);
        engine::Button& item = *slotItems[slot - 1];
        item.text =
            fmt::format("{} {}:  {}", UiText("SLOT"), slot, summary ? Describe(*summary) : UiText("EMPTY_SLOT"));
        item.textStyle.size = UiStyle::Text;
        // Without a readable summary there is nothing to load, but a new game may still begin
        // here.
        item.isInteractable = newGameMode || summary;
    }
    MenuPage::OnOpen();
    // Whoever only says yes to everything loses no game by it.
    const auto empty = std::ranges::find_if_not(Slots, SaveFiles::HasSaves);
    // The first slot without saves, chosen after MenuPage::OnOpen so that it stands; with slots 1
    // and 3 taken this is slotItems[1]. If all are taken, the base page's selection remains.
    if (newGameMode && empty != std::end(Slots)) selection.Select(slotItems[*empty - 1]);
}

void SaveSlotListPage::OnSlotChosen(int32_t slot) {
    Game().saveSlot = slot;
    if (!newGameMode) return Ui().OpenPage(UiPage::SaveSlot);
    if (!SaveFiles::HasSaves(slot)) return PrepareNewGame(slot);
    Ui().dialog.Show("ASK_OVERWRITE", "YES", "NO", [this, slot] {
        // If the old saves cannot be deleted, nothing is begun.
        if (SaveFiles::DeleteSlot(slot)) PrepareNewGame(slot);
    });
    Ui().dialog.BeginWithNo();
}

void SaveSlotListPage::PrepareNewGame(int32_t slot) {
    Profile().deathCounts[slot - 1] = 0;
    Profile().mustBeSaved = true;
    Ui().OpenPage(UiPage::NewGame);
}

SaveSlotPage::SaveSlotPage() : MenuPage("LOAD_GAME") {
    leavesWithItsOpener = hasLongLines = true;
    for (size_t i = 0; i < saveItems.size(); ++i)
        saveItems[i] = &AddButton("", [this, i] { Load(SaveNames::All[i]); });
}

void SaveSlotPage::OnOpen() {
    constexpr const char* titleKeys[] = {"SAVE_QUICK", "SAVE_CHANGE", "SAVE_ENTRY"};
    const int32_t slot = Game().saveSlot;
    const std::string newest = SaveFiles::FindNewest(slot);
    engine::Button* newestItem = nullptr;
    for (size_t i = 0; i < saveItems.size(); ++i) {
        const auto summary = SaveFiles::ReadSummary(slot, SaveNames::All[i]);
        engine::Button& item = *saveItems[i];
        item.textStyle.size = UiStyle::Text;
        item.isInteractable = summary.has_value();
        item.text = UiText("EMPTY_SLOT");
        if (!summary) continue;
        item.text = fmt::format("{}:  {}", UiText(titleKeys[i]), SaveSlotListPage::Describe(*summary));
        // Reached only with a readable summary: if the newest save cannot be read, no row is
        // marked or selected here.
        if (SaveNames::All[i] != newest) continue;
        item.text = UiStyle::ColourTag(Colour::Yellow) + item.text;
        newestItem = &item;
    }
    MenuPage::OnOpen();
    if (newestItem) selection.Select(newestItem);
}

void SaveSlotPage::Load(std::string_view saveName) {
    // After a failed load the page stays open for another choice.
    if (Flow().LoadFromSlot(saveName)) Ui().CloseAll();
}
