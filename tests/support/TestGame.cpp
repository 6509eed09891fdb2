#include "support/TestGame.h"

#include "game/flow/GameFlowController.h"

PlayerEntity& TestGame::Player() const {
    return *Flow().GetPlayer();
}
