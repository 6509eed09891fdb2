#pragma once

#include "engine/Host.h"
#include "foundation/Log.h"
#include "game/flow/MapGroupTable.h"

#include <cstddef>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class MainController;

// The whole program without a window, on maps that a test makes, with a data folder of its own.
class RunningGame {
public:
    enum class Data { Fresh, Kept };
    explicit RunningGame(Data data = Data::Fresh);
    ~RunningGame();

    const std::string dataFolder;
    engine::Host host;
    LogCapture log;

    static void AddMap(const std::string& name, std::vector<std::byte> file);
    // Once all maps are there: up to the main menu.
    void Open(MapGroupTable groups);
    void Frames(int count);
    // Until the way has ended, whichever way, and the picture is clear.
    void Travel();
    void Start(std::string_view map);

private:
    std::unique_ptr<MainController> game;
};
