#include "support/TestGame.h"

#include "game/flow/GameFlowController.h"
#include "game/Services.h"

PlayerEntity& TestGame::Player() const {
    return *Flow().GetPlayer();
}
