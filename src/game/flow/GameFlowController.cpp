#include "game/flow/GameFlowController.h"

#include "foundation/Unbuilt.h"
#include "game/LevelInstance.h"
#include "game/Services.h"
#include "player/PlayerEntity.h"

GameFlowController::GameFlowController(MapUnitTable allUnits) : units(std::move(allUnits)) {}
GameFlowController::~GameFlowController() = default;

bool GameFlowController::IsPlaying() const {
    return state == FlowState::Playing && player && HasLevel();
}
bool GameFlowController::GoToMap(std::string_view) {
    return Unbuilt<bool>("GameFlowController::GoToMap");
}
bool GameFlowController::StartNewGame(std::string_view) {
    return Unbuilt<bool>("GameFlowController::StartNewGame");
}
bool GameFlowController::SaveToSlot(std::string_view) {
    return Unbuilt<bool>("GameFlowController::SaveToSlot");
}
bool GameFlowController::LoadFromSlot(std::string_view) {
    return Unbuilt<bool>("GameFlowController::LoadFromSlot");
}
void GameFlowController::RunStep() {}

void GameFlowController::SetPlayer(std::unique_ptr<PlayerEntity> newPlayer) {
    player = std::move(newPlayer);
}

std::string GameFlowController::FindNewestSave(int32_t) const {
    return Unbuilt<std::string>("GameFlowController::FindNewestSave");
}
