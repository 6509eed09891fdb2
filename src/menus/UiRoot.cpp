/*
 * Runs the menus and draws the whole UI: one open page, a stack of the pages that led to it, and
 * the title screen and dialog beside them. Update reads the input and hands it to the topmost
 * layer, dialog before title screen before page before the panels of the game, while Draw paints
 * the layers from the bottom up. Other code reaches it through the requests and callbacks that the
 * constructor ties to it. BuildPages has to run before a page can be opened, since OpenPage passes
 * over pages that are not in the map.
 */
#include "menus/UiRoot.h"

#include "assets/settings/GeneralSettings.h"
#include "assets/sounds/SoundEventCatalogue.h"
#include "engine/Application.h"
#include "engine/Display.h"
#include "engine/input/InputSystem.h"
#include "engine/Screen.h"
#include "engine/ui/Painter.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "entities/MenuRequest.h"
#include "entities/PlayerRecord.h"
#include "game/saves/SettingsManager.h"
#include "hud/HudController.h"
#include "hud/UiSound.h"
#include "hud/UiTexts.h"
#include "input/InputManager.h"
#include "input/PlayerAction.h"
#include "input/UiAction.h"
#include "menus/pages/ControlPages.h"
#include "menus/pages/CreditsPage.h"
#include "menus/pages/DebugPages.h"
#include "menus/pages/GamePages.h"
#include "menus/pages/MusicPlayerPage.h"
#include "menus/pages/OptionPages.h"
#include "menus/pages/SavePages.h"
#include "player/PlayerEntity.h"
#include "world/sound/SoundSystem.h"

#include <algorithm>
#include <array>

using engine::Screen;

UiRoot::UiRoot() : painter(std::make_unique<engine::Painter>()) {
    Input().isMenuOpen = [this] { return IsMenuOpen(); };
    Input().deviceLost.Add([this] { PauseOnDeviceLost(); });
    Game().menuRequests.Add([this](const MenuRequest& request) { Answer(request); });
    engine::Application::asksBeforeClosing = [this] { return AskBeforeClosing(); };
}

void UiRoot::Answer(const MenuRequest& request) {
    switch (request.kind) {
    case MenuRequest::Close: return CloseAll();
    case MenuRequest::Open: return OpenPage(request.page);
    case MenuRequest::Tell: return Tell(request.text);
    }
}

void UiRoot::Tell(std::string_view textKey) {
    if (IsMenuOpen()) dialog.Tell(textKey);
    else Hud().ShowTitleText(UiText(textKey), 0.1f, 4, 1);
}

UiRoot::~UiRoot() {
    // The callback holds a pointer to this object, so it must not outlive it.
    engine::Application::asksBeforeClosing = {};
    engine::Display::Overlay.Remove(overlayListener);
}

void UiRoot::BuildPages() {
    pages[UiPage::MainMenu] = std::make_unique<MainMenuPage>();
    pages[UiPage::InGameMenu] = std::make_unique<InGameMenuPage>();
    pages[UiPage::NewGame] = std::make_unique<NewGamePage>();
    pages[UiPage::SaveSlot] = std::make_unique<SaveSlotPage>();
    pages[UiPage::Options] = std::make_unique<OptionsMenuPage>();
    pages[UiPage::SaveSlotList] = std::make_unique<SaveSlotListPage>();
    pages[UiPage::AudioOptions] = std::make_unique<AudioOptionsPage>();
    pages[UiPage::KeyboardControls] = std::make_unique<KeyboardControlsPage>();
    pages[UiPage::GamepadControls] = std::make_unique<GamepadControlsPage>();
    pages[UiPage::GeneralOptions] = std::make_unique<GeneralOptionsPage>();
    pages[UiPage::VideoOptions] = std::make_unique<VideoOptionsPage>();
    pages[UiPage::DisplayOptions] = std::make_unique<DisplayOptionsPage>();
    pages[UiPage::MusicPlayer] = std::make_unique<MusicPlayerPage>();
    pages[UiPage::Credits] = std::make_unique<CreditsPage>();
    // Whether these exist is settled here, once; without them OpenPage ignores a request for
    // either.
    if (Game().debugMenusEnabled) {
        pages[UiPage::StartGame] = std::make_unique<StartGamePage>();
        pages[UiPage::DebugCommands] = std::make_unique<DebugCommandsPage>();
    }
    // Comes last, so that drawing does not begin before there are pages.
    overlayListener = engine::Display::Overlay.Add([this] { Draw(); });
}

// In a window that is wider or higher than usual, everything keeps its size and stays inside.
float UiRoot::Scale() const {
    constexpr float width = 1920, height = 1080;
    // The tighter side decides: a window of 2560 by 1080 gives min(1.33, 1) = 1, so the canvas
    // gets 2560 units wide and nothing on it grows.
    const float fit =
        std::min(static_cast<float>(Screen::Width()) / width, static_cast<float>(Screen::Height()) / height);
    const float chosen = GeneralOptions().uiScale;
    constexpr float largestInventory = 1.1f; // fills the screen
    // Update and Draw both ask here, so that what is clicked lies where it is drawn. With the
    // inventory open, a chosen scale of 1.2 counts as 1.1.
    return fit * (Hud().inventoryScreen.IsOpen() ? std::min(chosen, largestInventory) : chosen);
}

void UiRoot::OpenPage(UiPage page) {
    if (!pages.contains(page)) return;
    PlayUiSound(UiSound::Select);
    Screen::ShowCursor(!Input().UsesGamepad(), false);
    Input().GetActions().GetMenuMap().Enable();
    // Has to happen before CloseOpenPage empties openPage. GoBack closes its page beforehand,
    // which keeps the page that is left off the stack.
    if (openPage) backStack.push_back(*openPage);
    CloseOpenPage();
    openPage = page;
    pages.at(page)->OnOpen();
}

void UiRoot::CloseOpenPage() {
    // openPage is emptied before OnClose runs, so the page no longer counts as open there, and a
    // second call does nothing.
    if (const auto closed = std::exchange(openPage, {})) pages.at(*closed)->OnClose();
}

void UiRoot::GoBack() {
    PlayUiSound(UiSound::Select);
    if (Game().showsEndCredits) {
        Game().showsEndCredits = false;
        Game().flow = FlowState::MainMenu;
        // Closed beforehand, or OpenPage would put the page of the credits on the way back.
        CloseOpenPage();
        return OpenPage(UiPage::MainMenu);
    }
    if (!openPage) return;
    const UiPage left = *openPage;
    // Closing comes before saving, so that whatever OnClose still settles is done by then.
    CloseOpenPage();
    const bool isKept = Settings().Save();
    Sound().LetMusicEnd();
    if (!backStack.empty()) {
        const UiPage next = backStack.back();
        backStack.pop_back();
        // Remembered before OpenPage, whose OnOpen may move the selection, and put back after it.
        engine::Selection& selection = pages.at(next)->GetSelection();
        engine::Control* selected = selection.Selected(); // the way to the page that is left
        OpenPage(next);
        selection.Select(selected);
        // One press can go back several pages. If A has opened such a page B, and the main menu
        // has opened A, leaving B opens A and then goes straight on to the main menu.
        if (pages.at(left)->leavesWithItsOpener) GoBack();
    } else if (left == UiPage::MainMenu) {
        titleScreen.Show();
    } else {
        CloseAll();
        // CloseAll does not touch this, so the HUD that OpenInGameMenu has hidden is brought back
        // here.
        Hud().SetHidden(false);
    }
    // At the end, because CloseAll would shut the dialog again and Tell has to know whether a menu
    // is still open. The exchange is reached only after a failed save, so a good one leaves the
    // flag alone.
    if (!isKept && !std::exchange(hasToldOfLoss, true)) Tell("SETTINGS_NOT_KEPT");
}

// Leaves things as play needs them: whoever wants a cursor, a page or the title screen has to ask
// for it after this call, not before.
void UiRoot::CloseAll() {
    CloseOpenPage();
    backStack.clear();
    titleScreen.Close();
    dialog.Close();
    Screen::ShowCursor(false, true);
    Sound().PauseWorld(false);
    Hud().SetSubtitlesHidden(false);
    Input().ForgetPresses();
}

void UiRoot::OpenInGameMenu() {
    if (Hud().inventoryScreen.IsOpen()) Hud().inventoryScreen.SetOpen(false);
    Hud().SetHidden(true);
    Sound().PauseWorld(true);
    PlayUiSound(UiSound::OpenMenu);
    OpenPage(UiPage::InGameMenu);
}

bool UiRoot::IsMenuOpen() const {
    return openPage || titleScreen.IsActive() || dialog.IsOpen();
}

// Once, and only in play.
bool UiRoot::AskBeforeClosing() {
    // False lets the closing go on, so a second try while a dialog is open is not held up.
    if (!IsPlaying() || dialog.IsOpen()) return false;
    // In the shop the question comes without a menu beneath it.
    if (!IsMenuOpen() && !Level().isShop) OpenInGameMenu();
    dialog.Show("ASK_RETURN", "YES", "NO", [] { engine::Application::Quit(); });
    dialog.BeginWithNo();
    return true;
}

void UiRoot::PauseOnDeviceLost() {
    // Asks for a page and not for IsMenuOpen: a dialog alone does not keep the game from being
    // paused.
    if (openPage || !IsPlaying() || Level().isShop) return;
    OpenInGameMenu();
}

// The main menu is never silent for long, whichever way led there. The credits at the end have their own silence.
static void KeepTitleMusic() {
    if (LocalPlayer() || Game().playsOwnMusic || Game().showsEndCredits || Sound().IsMusicPlaying()) return;
    Sound().PlayMusic(SoundEventCatalogue::Entry(MusicPlayerPage::TitleTrack));
}

void UiRoot::Update() {
    constexpr float leastMove = 3; // pixels, or a knock at the table would count
    if (IsMenuOpen()) KeepTitleMusic();
    if (IsMenuOpen() && Length(engine::InputSystem::MouseMovement()) > leastMove)
        Input().SetCurrentDevice(engine::InputSystem::Mouse());
    const float scale = Scale();
    const engine::UiInput input = inputReader.Read(scale);
    // The window in canvas units, as Draw uses them: 3840 by 2160 at scale 2 makes 1920 by 1080.
    const engine::Rect canvas{0, 0, static_cast<float>(Screen::Width()) / scale,
                              static_cast<float>(Screen::Height()) / scale};
    if (dialog.IsOpen()) return dialog.Update(input, canvas);
    if (titleScreen.IsActive()) return titleScreen.Update();
    UpdateMenus(input, canvas);
}

void UiRoot::UpdateMenus(const engine::UiInput& input, engine::Rect canvas) {
    const bool menuPressed = Input().Button(PlayerAction::Menu).PressedThisFrame();
    const bool goesBack = menuPressed || Input().Button(UiAction::Back).PressedThisFrame();
    // An open page takes the whole frame, and the menu button means back there.
    if (MenuPage* page = GetOpenPage()) return goesBack ? page->GoBack() : page->Update(input, canvas);
    if (InventoryScreen& inventory = Hud().inventoryScreen; inventory.IsOpen()) inventory.Update(input, canvas);
    // Ends the frame's work here, or the menu press that has shut a panel would open the in-game
    // menu as well.
    if (goesBack && LeavePanels()) return;
    const bool isAllowed = IsPlaying() && !Level().isShop;
    // The back button alone does not open the menu, but a window that has lost the focus does.
    if (isAllowed && (menuPressed || !engine::Application::IsFocused())) return OpenInGameMenu();
    HandleHudToggle();
}

// What lies over the running game. False when there was nothing.
bool UiRoot::LeavePanels() {
    HudController& hud = Hud();
    // One panel goes at a time, the inventory first; with both open, the talk panel needs another
    // press.
    if (hud.inventoryScreen.IsOpen()) hud.inventoryScreen.SetOpen(false);
    else if (hud.talkPanel.IsShown()) hud.talkPanel.Close();
    else return false;
    // The game has its turn later in the frame and must not act on the same press.
    Input().ForgetPresses();
    return true;
}

void UiRoot::HandleHudToggle() {
    HudController& hud = Hud();
    if (!IsPlaying() || !Input().Button(PlayerAction::ToggleHud).PressedThisFrame()) return;
    if (IsFilmRunning()) return hud.SetSubtitlesHidden(!hud.AreSubtitlesHidden());
    // Has to come before SetHidden, since both lines read IsHidden. From a shown HUD both end up
    // hidden, from a hidden one both shown; the other way round they would end up opposite.
    hud.SetSubtitlesHidden(!hud.IsHidden());
    hud.SetHidden(!hud.IsHidden());
}

// An arrow with a dark edge, to be seen over anything.
static void DrawPointer(engine::Painter& painter, Vector2 tip) {
    constexpr Colour edge{0.05f, 0.03f, 0.02f, 0.9f}, light{1, 0.88f, 0.68f, 1};
    const auto draw = [&](Vector2 start, float size, Colour colour) { // in two parts, since it has a dent
        const Vector2 notch = start + Vector2{0.26f, 0.7f} * size;
        painter.FillPolygon(std::array{start, start + Vector2{0.7f, 0.68f} * size, notch}, colour);
        painter.FillPolygon(std::array{start, notch, start + Vector2{0, 0.98f} * size}, colour);
    };
    // The edge is painted first and starts a little up and to the left, so it sticks out all
    // round: it reaches 37 below the tip, the light part 32.
    draw(tip - Vector2{2, 4}, 42, edge);
    draw(tip, 33, light);
}

void UiRoot::Draw() {
    painter->Begin({static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())}, Scale());
    Hud().Draw(*painter);
    Hud().inventoryScreen.Draw(*painter);
    if (titleScreen.IsActive()) titleScreen.Draw(*painter);
    if (MenuPage* page = GetOpenPage()) {
        // Covers the canvas, HUD included, since there is no game to be seen behind the page.
        if (!IsPlaying()) titleScreen.DrawViews(*painter);
        page->Draw(*painter);
    }
    dialog.Draw(*painter);
    const Vector2 pointer = engine::InputSystem::PointerPosition(); // below 0 before it has come to the window
    // The pointer is measured in pixels from the bottom edge, the painter works in canvas units
    // from the top: a height of 1000 in a window 1080 high, at scale 2, becomes 40.
    if (Screen::CursorVisible() && pointer.x >= 0)
        DrawPointer(*painter, Vector2{pointer.x, static_cast<float>(Screen::Height()) - pointer.y} / Scale());
    painter->End();
}
