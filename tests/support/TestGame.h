#pragma once

#include "game/GlobalState.h"
#include "game/LevelInstance.h"

#include <string>

class PlayerEntity;

// The whole game without a window, on a level of its own with a player in it. Everything is reached through
// game/Services.h, as the game itself does.
class TestGame {
public:
    explicit TestGame(std::string mapName = "test");
    ~TestGame();

    GlobalState global;

    PlayerEntity& Player() const;

private:
    LevelInstance level;
};
