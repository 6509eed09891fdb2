#include "support/TestGame.h"

#include "entities/EntityTable.h"
#include "game/flow/GameFlowController.h"
#include "game/GameRoot.h"
#include "game/MapHolder.h"
#include "game/Services.h"
#include "game/SystemsRoot.h"
#include "input/InputManager.h"
#include "persistence/ProfileRecord.h"
#include "persistence/SaveFileManager.h"
#include "persistence/SettingsManager.h"
#include "player/PlayerEntity.h"
#include "render/lights/Lighting.h"
#include "world/collision/CollisionWorld.h"

TestGame::TestGame(std::string mapName) : level(MapEntry{.name = std::move(mapName)}, 0) {
    global.saveFileManager = std::make_unique<SaveFileManager>();
    global.settings = std::make_unique<SettingsManager>();
    global.input = std::make_unique<InputManager>();
    global.profile = std::make_unique<ProfileRecord>();
    MapUnitTable units({{}, {.title = "test", .maps = {{.name = level.mapName}}}});
    global.systemsRoot = std::make_unique<SystemsRoot>(std::move(units));
    Flow().SetPlayer(std::make_unique<PlayerEntity>());
    Flow().SetState(FlowState::Playing);
    level.holder->entities->SetPlayer(&Player());
    Game().SetLevel(level.holder.get());
    Lights().SetStyleTable(level.lightState.get());
}

TestGame::~TestGame() {
    Game().SetLevel(nullptr);
}

PlayerEntity& TestGame::Player() const {
    return *Flow().GetPlayer();
}
