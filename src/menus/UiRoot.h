#pragma once

#include "engine/ui/UiInput.h"
#include "entities/MenuRequest.h"
#include "foundation/Service.h"
#include "menus/TitleScreen.h"
#include "menus/widgets/ConfirmDialog.h"

#include <map>
#include <memory>
#include <optional>
#include <string_view>
#include <vector>

class MenuPage;

namespace engine {
class Painter;
}

// The menus, and all drawing of the UI. One page is open at a time; the way to it is remembered.
class UiRoot {
public:
    ConfirmDialog dialog;
    TitleScreen titleScreen; // before the main menu

    UiRoot();
    ~UiRoot();

    void BuildPages();
    // Each frame, before the game.
    void Update();

    // The way back leads to the page that was open before.
    void OpenPage(UiPage page);
    void OpenInGameMenu();
    void GoBack();
    void CloseAll();
    void ForgetHistory() { backStack.clear(); }
    // None when the menus are closed.
    MenuPage* GetOpenPage() const { return openPage ? pages.at(*openPage).get() : nullptr; }
    bool IsPageOpen(UiPage page) const { return openPage == page; }

    bool IsMenuOpen() const;
    void PauseOnDeviceLost();

private:
    void Answer(const MenuRequest& request);
    void Tell(std::string_view textKey);
    bool AskBeforeClosing();

    float Scale() const;
    void CloseOpenPage();
    void UpdateMenus(const engine::UiInput& input, engine::Rect canvas);
    bool LeavePanels();
    void HandleHudToggle();
    void Draw();

    std::map<UiPage, std::unique_ptr<MenuPage>> pages;
    std::optional<UiPage> openPage;
    std::vector<UiPage> backStack;
    bool hasToldOfLoss = false; // that settings can't be written; once is enough

    std::unique_ptr<engine::Painter> painter;
    engine::UiInputReader inputReader;
    int overlayListener = 0;
};

inline UiRoot& Ui() {
    return The<UiRoot>();
}
