/*
 * Builds the menus for starting, saving, loading and leaving a game, and the list of option pages.
 * The constructors create the buttons once and keep pointers to those whose state can change; each
 * OnOpen then refreshes these from the saves, the player, the profile or the connected gamepads.
 * Actions on a game go to Flow, and questions go through the shared dialog, whose answers call
 * back into Flow or the page.
 */
#include "menus/pages/GamePages.h"

#include "engine/Application.h"
#include "engine/input/InputSystem.h"
#include "engine/Time.h"
#include "entities/GameState.h"
#include "entities/MenuRequest.h"
#include "entities/PlayerRecord.h"
#include "entities/ProfileRecord.h"
#include "game/flow/GameFlowController.h"
#include "game/SaveNames.h"
#include "game/saves/SaveFiles.h"
#include "hud/HudController.h"
#include "hud/UiSound.h"
#include "hud/UiStyle.h"
#include "hud/UiTexts.h"
#include "menus/pages/SavePages.h"
#include "menus/UiRoot.h"
#include "player/PlayerEntity.h"

#include <algorithm>
#include <fmt/format.h>

static auto Opens(UiPage page) {
    return [page] { Ui().OpenPage(page); };
}

MainMenuPage::MainMenuPage() : MenuPage("MAIN_MENU") {
    // The mode must be set before the page opens, because SaveSlotListPage::OnOpen reads it to
    // choose its title and which slots can be taken.
    const auto openSlots = [](bool forNewGame) {
        return [forNewGame] {
            SaveSlotListPage::newGameMode = forNewGame;
            Ui().OpenPage(UiPage::SaveSlotList);
        };
    };
    continueItem = &AddButton("CONTINUE", openSlots(false));
    AddButton("NEW_GAME", openSlots(true));
    AddButton("OPTIONS", Opens(UiPage::Options));
    if (Game().debugMenusEnabled) AddButton("DEBUG", Opens(UiPage::DebugCommands));
    AddButton("CREDITS", Opens(UiPage::Credits));
    AddButton("MUSIC", Opens(UiPage::MusicPlayer));
    AddButton("QUIT", [this] { Ui().dialog.Show("ASK_QUIT", "YES", "NO", [this] { BeginQuit(); }); });
}

void MainMenuPage::OnOpen() {
    Ui().ForgetHistory();
    continueItem->isInteractable =
        std::ranges::any_of(SaveSlotListPage::Slots, [](int32_t slot) { return !SaveFiles::FindNewest(slot).empty(); });
    MenuPage::OnOpen();
}

// Leaves a second for the sound.
void MainMenuPage::BeginQuit() {
    PlayUiSound(UiSound::OpenMenu);
    // No row may start something else in the second before the end.
    for (const MenuRow& row : Rows())
        row.control->isInteractable = false;
    quitTime = engine::Time::UnscaledNow() + 1;
}

void MainMenuPage::Update(const engine::UiInput& input, engine::Rect canvas) {
    MenuPage::Update(input, canvas);
    // Without the first test the resting value of -1 would count as a time long past and quit in
    // the first frame.
    if (quitTime > 0 && engine::Time::UnscaledNow() > quitTime) engine::Application::Quit();
}

void MainMenuPage::GoBack() {
    // Once quitting has begun there is no way back.
    if (quitTime < 0) MenuPage::GoBack();
}

static constexpr float NameTop = 110;

void MainMenuPage::DrawHeader(engine::Painter& painter, engine::Rect column) const {
    if (IsLow(column)) return MenuPage::DrawHeader(painter, column);
    TitleScreen::DrawName(painter, column, NameTop);
}

float MainMenuPage::HeaderBottom(engine::Rect canvas) const {
    // Must take the same branch as DrawHeader, or the space kept free would not match what is
    // drawn; with the name it ends at 110 + 300 = 410.
    return IsLow(canvas) ? MenuPage::HeaderBottom(canvas) : NameTop + 300;
}

InGameMenuPage::InGameMenuPage() : MenuPage("GAME_MENU") {
    // In the order of SaveNames::All, as one index picks both the caption and the save.
    constexpr const char* loadKeys[] = {"LOAD_QUICK", "LOAD_CHANGE", "LOAD_ENTRY"};
    backKey = "BACK_TO_GAME";
    saveItem = &AddButton("SAVE_GAME", [this] { Save(); });
    for (size_t i = 0; i < std::size(loadKeys); ++i)
        loadItems[i] = &AddButton(loadKeys[i], [save = SaveNames::All[i]] {
            if (save == SaveNames::Quick) return void(Flow().LoadFromSlot(save));
            Ui().dialog.Show("ASK_GO_BACK", "YES", "NO", [save] { Flow().LoadFromSlot(save); }); // may be hours ago
            Ui().dialog.BeginWithNo();
        });
    AddButton("OPTIONS", Opens(UiPage::Options));
    if (Game().debugMenusEnabled) AddButton("DEBUG", Opens(UiPage::DebugCommands));
    AddButton("MUSIC", Opens(UiPage::MusicPlayer));
    AddButton("RETURN_TO_TITLE", [] {
        Ui().dialog.Show("ASK_RETURN", "YES", "NO", [] { Flow().ReturnToMainMenu(UiPage::MainMenu); });
        Ui().dialog.BeginWithNo();
    });
}

void InGameMenuPage::OnOpen() {
    const PlayerEntity* player = LocalPlayer();
    saveItem->isInteractable =
        player && !IsFilmRunning() && player->deathState == DeathState::Alive && !player->IsAboutToDie();
    for (size_t i = 0; i < std::size(SaveNames::All); ++i)
        loadItems[i]->isInteractable = SaveFiles::Exists(Game().saveSlot, SaveNames::All[i]);
    MenuPage::OnOpen();
    if (IsFilmRunning()) selection.Select(&backButton); // the keys that skip it would load a save
}

void InGameMenuPage::Save() {
    // If the save is refused the menu stays open; the message is left to the callback.
    if (!Flow().SaveToSlot(SaveNames::Quick, [] { Hud().ShowSaved("GAME_SAVED"); })) return;
    Ui().CloseAll();
    Hud().SetHidden(false);
}

NewGamePage::NewGamePage() : MenuPage("CHOOSE_SKILL") {
    leavesWithItsOpener = true;
    // Each pass overwrites the pointer, so it ends on the button of HighestSkill.
    for (int32_t skill = 0; skill <= GameState::HighestSkill; ++skill)
        topSkillItem = &AddButton("", [this, skill] { ChooseSkill(skill); });
}

// The last skill is a reward, the usual one is chosen already.
void NewGamePage::OnOpen() {
    constexpr size_t normal = 2;
    RowOf(*topSkillItem).isHidden = Profile().finishedHardSkill == 0;
    // Row number and skill are the same only as long as the constructor adds one button per skill
    // and nothing before them; the cast also relies on each row being a button.
    for (size_t skill = 0; skill < Rows().size(); ++skill) {
        const std::string name = fmt::format("SKILL_{}", skill);
        static_cast<engine::Button&>(*Rows()[skill].control).text =
            UiText(name) + "   " + UiStyle::ColourTag(UiStyle::Plain) + UiText(name + "_MEANS");
    }
    MenuPage::OnOpen();
    // After MenuPage::OnOpen, so that this choice stands whatever the base page selects.
    selection.Select(Rows()[normal].control.get());
}

void NewGamePage::ChooseSkill(int32_t skill) {
    Game().SetSkill(skill);
    if (skill == GameState::HighestSkill) Hud().SetHidden(true);
    Flow().StartNewGame();
}

OptionsMenuPage::OptionsMenuPage() : MenuPage("OPTIONS") {
    AddButton("GAMEPLAY", Opens(UiPage::GeneralOptions));
    AddButton("VIDEO", Opens(UiPage::VideoOptions));
    AddButton("AUDIO", Opens(UiPage::AudioOptions));
    AddButton("KEYBOARD_CONTROLS", Opens(UiPage::KeyboardControls));
    gamepadControlsItem = &AddButton("GAMEPAD_CONTROLS", Opens(UiPage::GamepadControls));
}

void OptionsMenuPage::OnOpen() {
    // Counted when the page opens; a gamepad plugged in later is noticed here at the next opening.
    gamepadControlsItem->isInteractable = engine::InputSystem::GamepadCount() > 0;
    MenuPage::OnOpen();
}
