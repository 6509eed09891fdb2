#pragma once

#include "stagedgame/StagedGame.h"

class PlayerEntity;

// The whole game on an empty level with a player in it.
class TestGame : public StagedGame {
public:
    explicit TestGame(std::string mapName = "test") : StagedGame(std::move(mapName)) {}

    PlayerEntity& Player() const;
};
