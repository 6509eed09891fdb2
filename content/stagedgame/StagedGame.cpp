/*
 * Stands up the game services with a group of one map, a player and a level, and lets a map be
 * attached and detached. The constructor wires these together, PutOnto hands a map to collision
 * and models, and TakeOff undoes the collision part and clears the entities.
 */
#include "stagedgame/StagedGame.h"

#include "assets/map/MapData.h"
#include "assets/ModelCache.h"
#include "entities/EntityTable.h"
#include "entities/GameState.h"
#include "game/flow/GameFlowController.h"
#include "game/LevelContents.h"
#include "player/PlayerEntity.h"
#include "world/collision/CollisionWorld.h"
#include "world/collision/MapVisibility.h"
#include "world/EntityWorld.h"
#include "world/lights/Lighting.h"

static MapGroupTable UnitOf(const std::string& map) {
    return MapGroupTable({{}, {.title = "test", .maps = {{.name = map}}}});
}

StagedGame::StagedGame(std::string mapName)
    : services(UnitOf(mapName)), level(MapEntry{.name = std::move(mapName)}, 0) {
    Flow().SetPlayer(std::make_unique<PlayerEntity>());
    Game().flow = FlowState::Playing;
    level.contents->entities->SetPlayer(LocalPlayer());
    SetLevel(level.contents.get());
    Lights().SetStyleTable(level.lights.get());
}

StagedGame::~StagedGame() {
    TakeOff();
    // level is destroyed before services, being declared after it, so its pointer is withdrawn
    // while both exist.
    SetLevel(nullptr);
}

void StagedGame::PutOnto(MapData& map) {
    Collision().AttachMap(&map);
    Collision().Visibility().FloodAllAreas();
    Models().SetMap(&map);
}

void StagedGame::TakeOff() {
    if (!Collision().Map()) return;
    Collision().UnlinkEntity(*Player());
    Entities().Clear();
    Collision().AttachMap(nullptr);
}
