/*
 * Registers the two scenes by their building functions, picks the one that a run begins with, and
 * later gathers figures from the running game. The start map and the random seed travel through
 * two variables of this file: LoadFirstScene sets them, and BuildMainScene hands them to the
 * MainController. They therefore have to be set before a scene is loaded.
 */
#include "app/Scenes.h"

#include "app/BootLoader.h"
#include "app/MainController.h"
#include "combat/items/ItemTable.h"
#include "engine/audio/AudioListener.h"
#include "engine/Camera.h"
#include "engine/GameObject.h"
#include "engine/LaunchOptions.h"
#include "engine/Scene.h"
#include "entities/GameState.h"
#include "entities/MapDescriptor.h"
#include "entities/PlayerClient.h"
#include "game/SceneNames.h"
#include "player/PlayerEntity.h"
#include "world/EntityWorld.h"

#include <fmt/format.h>
#include <stdexcept>

using engine::GameObject;

// The map that the run was asked to start on, and what makes runs of the same written input go the same way.
static std::string firstMap;
// Stays empty for ordinary play; LoadFirstScene puts 1 here when the run has written input.
static std::optional<uint64_t> randomSeed;

static void BuildMainScene() {
    GameObject& camera = GameObject::Create(std::string(SceneNames::GameCamera));
    camera.AddComponent<engine::Camera>();
    camera.AddComponent<engine::AudioListener>();
    GameObject::Create(std::string(SceneNames::MainController))
        .AddComponent<MainController>(MapUnitTable::Shipped(), firstMap, randomSeed);
}

// There are no opening films yet.
static void BuildBootScene() {
    GameObject::Create("Camera").AddComponent<engine::Camera>();
    GameObject::Create("BootLoader").AddComponent<BootLoader>(std::vector<IntroVideo>{});
}

void RegisterScenes() {
    engine::Scene::Register(SceneNames::Boot, BuildBootScene);
    engine::Scene::Register(SceneNames::Main, BuildMainScene);
}

// A request may also name the place where one arrives: `dune_3$from_dune_2`.
static bool IsMapOfGame(std::string_view request) {
    // Only the part before the `$` is looked up, so `dune_3$from_dune_2` is checked as `dune_3`.
    // Without a `$`, find gives npos and substr keeps the whole request. The place of arrival
    // isn't checked here.
    const std::string_view name = request.substr(0, request.find('$'));
    const MapUnitTable units = MapUnitTable::Shipped();
    for (int32_t unit = 0; unit < units.UnitCount(); ++unit)
        if (units.Unit(unit).FindMap(name) >= 0) return true;
    return false;
}

void LoadFirstScene(const engine::LaunchOptions& options) {
    firstMap = options.map;
    // Checked before any scene is loaded, so an unknown name ends the start with a message. An
    // empty name means that no map was asked for and leads to the boot scene below.
    if (!firstMap.empty() && !IsMapOfGame(firstMap)) throw std::runtime_error("There is no map " + firstMap + ".");
    randomSeed = options.input.empty() ? std::nullopt : std::optional<uint64_t>(1);
    engine::Scene::Load(firstMap.empty() ? SceneNames::Boot : SceneNames::Main);
}

static std::string ListCarried(const PlayerClient& client) {
    std::string list;
    for (const ItemDef& item : ItemTable::items) {
        // Zero is skipped before the comma is added, so that things the player lacks leave no gaps
        // in the list.
        const int32_t amount = client.persistent.inventory[item.index];
        if (amount == 0) continue;
        if (!list.empty()) list += ", ";
        if (amount > 1) list += fmt::format("{} ", amount);
        list += item.name;
        if (item.magazineSize > 0) list += fmt::format(" with {}", client.persistent.magazine[item.magazineSlot]);
    }
    return list.empty() ? "nothing" : list;
}

RunFigures GetRunFigures() {
    RunFigures figures;
    const auto* controller = GameObject::FindComponent<MainController>();
    // The boot scene is built without a MainController, so while there is none the defaults are
    // returned.
    if (!controller) return figures;
    // Taken before the check for a running game, so that the step times are reported even when no
    // map is being played.
    figures.stepCosts = controller->StepCosts();
    if (!IsPlaying()) return figures;
    const PlayerEntity& player = *LocalPlayer();
    figures.map = Level().mapName;
    figures.levelTime = Level().levelTime;
    for (int32_t slot = 0; slot < World().GetEntityCount(); ++slot) {
        const Entity* entity = World().GetEntity(slot);
        // Adds 1 for a slot with an active entity and 0 for one that is empty or inactive; the
        // null test has to come first.
        figures.entities += entity && entity->isActive;
    }
    figures.playerPosition = player.position;
    figures.playerHealth = static_cast<int>(player.health);
    figures.carried = ListCarried(player.Client());
    return figures;
}
