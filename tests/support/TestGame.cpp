#include "support/TestGame.h"

#include "player/PlayerEntity.h"

PlayerEntity& TestGame::Player() const {
    return *LocalPlayer();
}
