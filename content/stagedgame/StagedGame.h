#pragma once

#include "app/GameServices.h"
#include "game/LevelInstance.h"

#include <string>

class MapData;

// The whole game without a window, on a level of its own that no chapter knows, for tools and tests. Everything is
// reached by its short name, as in the game itself. One at a time.
class StagedGame {
public:
    explicit StagedGame(std::string mapName = "stage");
    ~StagedGame();

    // Puts the level onto a map, still without its entities. The map has to last until the level is taken off it.
    void PutOnto(MapData& map);
    void TakeOff();
    LevelContents& Holder() const { return *level.contents; }

    GameServices services;

private:
    LevelInstance level;
};
