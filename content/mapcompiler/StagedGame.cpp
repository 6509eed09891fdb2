/*
 * Sets up the game's services, a player and one level, and lends that level a map. The constructor
 * registers the level with the game, PutOnto attaches a map for collision and models, and TakeOff
 * detaches it from collision again. The destructor undoes both in reverse.
 */
#include "mapcompiler/StagedGame.h"

#include "assets/ModelCache.h"
#include "entities/EntityTable.h"
#include "entities/EntityWorld.h"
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
#include "world/map/MapData.h"
#include "world/map/MapVisibility.h"

StagedGame::StagedGame(std::string mapName) : level(MapEntry{.name = std::move(mapName)}, 0) {
    global.saveFileManager = std::make_unique<SaveFileManager>();
    global.settings = std::make_unique<SettingsManager>();
    global.input = std::make_unique<InputManager>();
    global.profile = std::make_unique<ProfileRecord>();
    MapUnitTable units({{}, {.title = "test", .maps = {{.name = level.mapName}}}});
    global.systemsRoot = std::make_unique<SystemsRoot>(std::move(units));
    Flow().SetPlayer(std::make_unique<PlayerEntity>());
    Flow().SetState(FlowState::Playing);
    // The level only borrows the player, which was handed over to the flow above and has to be
    // there first.
    level.holder->entities->SetPlayer(Flow().GetPlayer());
    Game().SetLevel(level.holder.get());
    Lights().SetStyleTable(level.lightState.get());
}

StagedGame::~StagedGame() {
    TakeOff();
    // The game holds a plain pointer to the level's holder, which must be gone before the members
    // are destroyed.
    Game().SetLevel(nullptr);
}

void StagedGame::PutOnto(MapData& map) {
    Collision().AttachMap(&map);
    // The first model's box bounds the sector tree, so the map needs at least that model.
    Collision().BuildSectorTree(0, map.models[0].mins, map.models[0].maxs);
    Collision().Visibility().FloodAllAreas();
    Models().SetMap(&map);
}

void StagedGame::TakeOff() {
    // Without a map there is nothing to undo, which lets the destructor call this even after the
    // caller has.
    if (!Collision().Map()) return;
    Collision().UnlinkEntity(*Player());
    EntityWorld::ClearAll(*World().GetTable());
    Collision().AttachMap(nullptr);
}
