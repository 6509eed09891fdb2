#include "foundation/Unbuilt.h"
#include "game/flow/GameFlowController.h"

void GameFlowController::ApplyMapFixups(int32_t fixUpNumber) {
    if (fixUpNumber != 0) Unbuilt("GameFlowController::ApplyMapFixups");
}
void GameFlowController::AddMapQuads(LevelInstance&) {
    Unbuilt("GameFlowController::AddMapQuads");
}
