/*
 * Registers how the main scene is built, loads it with the map asked for at launch, and gathers
 * figures about the running game. The map name waits in a static because the scene builder takes
 * no arguments.
 */
#include "game/Scenes.h"

#include "engine/Camera.h"
#include "engine/GameObject.h"
#include "engine/LaunchOptions.h"
#include "engine/Scene.h"
#include "entities/EntityWorld.h"
#include "game/flow/GameFlowController.h"
#include "game/GameRoot.h"
#include "game/MainController.h"
#include "game/MapDescriptor.h"
#include "game/SceneNames.h"
#include "game/Services.h"
#include "player/PlayerEntity.h"

using engine::GameObject;

// The map that the run was asked to start on.
static std::string firstMap;

static void BuildMainScene() {
    GameObject::Create(std::string(SceneNames::GameCamera)).AddComponent<engine::Camera>();
    GameObject::Create(std::string(SceneNames::MainController))
        .AddComponent<MainController>(MapUnitTable::Shipped(), firstMap);
}

void RegisterScenes() {
    engine::Scene::Register(SceneNames::Main, BuildMainScene);
}

// RegisterScenes comes first, so that the name has a builder. The map is stored before the load
// because BuildMainScene reads it.
void LoadFirstScene(const engine::LaunchOptions& options) {
    firstMap = options.map;
    engine::Scene::Load(SceneNames::Main);
}

// Without a controller the figures keep their defaults, and outside play only the step costs are
// filled in. The player and the level are touched only after IsPlaying has answered yes.
RunFigures GetRunFigures() {
    RunFigures figures;
    const auto* controller = GameObject::FindComponent<MainController>();
    if (!controller) return figures;
    figures.stepCosts = controller->StepCosts();
    if (!Flow().IsPlaying()) return figures;
    const PlayerEntity& player = *Flow().GetPlayer();
    figures.map = Level().mapName;
    figures.levelTime = Level().levelTime;
    for (int32_t slot = 0; slot < World().GetEntityCount(); ++slot) {
        const Entity* entity = World().GetEntity(slot);
        // A slot may be empty; the condition adds 0 or 1.
        figures.entities += entity && entity->isActive;
    }
    figures.playerPosition = player.position;
    figures.playerHealth = static_cast<int>(player.health);
    return figures;
}
