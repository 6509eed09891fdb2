#pragma once

#include <cstdint>
#include <string_view>

enum class UiPage : int32_t {
    MainMenu = 0,
    InGameMenu = 1,
    NewGame = 2,
    StartGame = 3,
    SaveSlot = 4,
    Options = 6,
    SaveSlotList = 7,
    AudioOptions = 8,
    KeyboardControls = 9,
    GamepadControls = 10,
    GeneralOptions = 11,
    VideoOptions = 12,
    DisplayOptions = 13,
    MusicPlayer = 14,
    Credits = 15,
    DebugCommands = 16,
};

// What the way of the game asks of the menus.
struct MenuRequest {
    enum Kind { Close, Open, Tell } kind = Close;
    UiPage page = UiPage::MainMenu;
    std::string_view text = {}; // what a dialog says: its entry
};
