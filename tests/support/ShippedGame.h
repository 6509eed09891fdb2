#pragma once

#include "engine/Host.h"
#include "foundation/Log.h"

#include <memory>
#include <string>
#include <string_view>

class MainController;

// The game with the content it ships, without a window, on its way to one of the levels. Each run goes the same way.
class ShippedGame {
public:
    // False until `ninja playable` has built the content.
    static bool IsBuilt();

    explicit ShippedGame(const std::string& map);
    ~ShippedGame();

    LogCapture log;
    engine::Host host;

    void Frames(int count);
    // Until that map is played and seen; false when it doesn't come.
    bool WaitFor(std::string_view map);
    static void Hold(const char* key, bool isDown);

private:
    std::unique_ptr<MainController> game;
};
