#pragma once

#include "menus/widgets/MenuPage.h"

// For whoever works on the game: see GameState::debugMenusEnabled.

// Begins a game on any map.
class StartGamePage : public MenuPage {
public:
    StartGamePage();
};

class DebugCommandsPage : public MenuPage {
public:
    DebugCommandsPage();
};
