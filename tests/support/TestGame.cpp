#include "support/TestGame.h"

#include "game/flow/GameFlowController.h"
#include "player/PlayerEntity.h"

PlayerEntity& TestGame::Player() const {
    return *LocalPlayer();
}
