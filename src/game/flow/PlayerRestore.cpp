#include "foundation/Unbuilt.h"
#include "game/flow/GameFlowController.h"

void GameFlowController::RestorePlayerFromSave(const PlayerStateSnapshot&) {
    Unbuilt("GameFlowController::RestorePlayerFromSave");
}
void GameFlowController::RestorePlayerLinks(const PlayerStateSnapshot&) {
    Unbuilt("GameFlowController::RestorePlayerLinks");
}
