/*
 * Fills two menu pages with buttons for testing: one starts a new game on a chosen map, the other
 * opens that page, sends a fixed command for the local player or sets the game speed.
 */
#include "menus/pages/DebugPages.h"

#include "entities/GameState.h"
#include "entities/MenuRequest.h"
#include "game/flow/GameFlowController.h"
#include "menus/UiRoot.h"
#include "player/PlayerCommands.h"
#include "player/PlayerEntity.h"

#include <fmt/format.h>

StartGamePage::StartGamePage() : MenuPage("START_MAP") {
    leavesWithItsOpener = true;
    for (const std::string& map : Flow().Groups().MapNames())
        AddButton(map, [map] { Flow().StartNewGame(map); });
}

DebugCommandsPage::DebugCommandsPage() : MenuPage("DEBUG") {
    constexpr const char* lines[] = {"freemove", "invulnerable", "grant everything", "grant keys", "grant money",
                                     "gotomap",  "ignite"};
    constexpr float speeds[] = {1, 8, 0.05f};
    int caption = 1;
    // Captions are numbered in the order of the calls: DEBUG_1 opens the map list, 2 to 8 are the
    // commands, 9 to 11 the speeds. A new entry in between shifts the texts of those after it.
    const auto add = [&](std::function<void()> onClick) {
        AddButton(fmt::format("DEBUG_{}", caption++), std::move(onClick));
    };
    add([] { Ui().OpenPage(UiPage::StartGame); });
    for (const char* line : lines)
        add([line] {
            UserCommand command;
            if (PlayerEntity* player = LocalPlayer()) Commands().ExecuteRestricted(*player, command, line);
        });
    for (float speed : speeds) // holds when play resumes
        add([speed] { Game().gameSpeed = speed; });
}
