#pragma once

#include "game/GlobalState.h"
#include "game/LevelInstance.h"

#include <string>

class MapData;

// The whole game without a window, on a level of its own that no unit knows, for tools and tests. Everything is reached
// through game/Services.h, as the game itself does. One at a time.
class StagedGame {
public:
    explicit StagedGame(std::string mapName = "stage");
    ~StagedGame();

    // Puts the level onto a map, still without its entities. The map has to last until the level is taken off it.
    void PutOnto(MapData& map);
    void TakeOff();

    GlobalState global;

private:
    LevelInstance level;
};
