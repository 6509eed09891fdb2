#pragma once

#include "engine/ui/UiInput.h"
#include "entities/MenuRequest.h"
#include "foundation/Service.h"
#include "menus/TitleScreen.h"
#include "menus/widgets/ConfirmDialog.h"

#include <array>
#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

class MenuPage;

namespace engine {
class Painter;
}

// The menus, and all drawing of the UI. One page is open at a time; the way to it is remembered.
class UiRoot {
public:
    // Places in the sound catalogue.
    static constexpr int32_t SelectSound = 941, OpenMenuSound = 942;

    ConfirmDialog dialog;
    TitleScreen titleScreen; // before the main menu

    UiRoot();
    ~UiRoot();

    void BuildPages();
    // Each frame, before the game.
    void Update();

    void OpenPage(UiPage page, bool keepHistory);
    void OpenInGameMenu();
    void GoBack();
    void CloseAll();
    void ForgetHistory() { backStack.clear(); }
    // None when the menus are closed.
    MenuPage* GetOpenPage() const { return openPage < 0 ? nullptr : pages[openPage].get(); }
    bool IsPageOpen(UiPage page) const { return openPage == static_cast<int32_t>(page); }

    bool IsMenuOpen() const;
    void PauseOnDeviceLost();

private:
    void Answer(const MenuRequest& request);
    void Tell(std::string_view textKey);
    bool AskBeforeClosing();
    static constexpr int32_t PageCount = 17;

    float Scale() const;
    void CloseOpenPage();
    void UpdateMenus(const engine::UiInput& input, engine::Rect canvas);
    bool LeavePanels();
    void HandleHudToggle();
    void Draw();

    std::array<std::unique_ptr<MenuPage>, PageCount> pages; // some numbers have none
    int32_t openPage = -1;
    std::vector<int32_t> backStack;
    bool hasToldOfLoss = false; // that settings can't be written; once is enough

    std::unique_ptr<engine::Painter> painter;
    engine::UiInputReader inputReader;
    int overlayListener = 0;
};

inline UiRoot& Ui() {
    return The<UiRoot>();
}
