#include "entities/Entity.h"
#include "foundation/Log.h"
#include "game/flow/GameFlowController.h"
#include "game/GameRoot.h"
#include "game/GlobalState.h"
#include "game/LevelInstance.h"
#include "game/SaveNames.h"
#include "game/Services.h"
#include "persistence/SaveFiles.h"
#include "player/PlayerEntity.h"
#include "ui/HudController.h"
#include "ui/UiRoot.h"

#include <exception>

bool GameFlowController::SaveToSlot(std::string_view saveName) {
    // A dead player's save would be the newest one, which the reload after death takes again and again.
    if (!IsPlaying() || player->deathState != 0) return false;
    try {
        return SaveFiles::Write(Global().saveSlot, saveName,
                                {.root = BuildSaveRoot(), .summary = SaveSummary(SaveSummary::CurrentKind)});
    } catch (const std::exception& error) {
        LogError("the game could not be saved as {}: {}", saveName, error.what());
        return false;
    }
}

// Entities save themselves through the services, so each map becomes the attached one for its turn.
SaveGameRoot GameFlowController::BuildSaveRoot() {
    struct AttachPlayedLevel {
        GameFlowController& flow;
        ~AttachPlayedLevel() { flow.AttachLevel(flow.position.levels[flow.position.currentMapIndex].get()); }
    } atTheEnd{*this};

    SaveGameRoot root(position.currentMapName, Game().state.carriedValue, units.Unit(position.currentUnit).MapCount(),
                      *player, Game().GetSkill());
    for (auto& level : position.levels) {
        if (!level) continue;
        AttachLevel(level.get());
        root.levels[level->mapIndex] = WorldStateSnapshot(*level);
    }
    return root;
}

bool GameFlowController::LoadFromSlot(std::string_view saveName) {
    if (!AcceptsRequests()) return false;
    std::optional<SavedGame> saved = SaveFiles::Read(Global().saveSlot, saveName);
    if (!saved) return false;
    const int32_t unit = FindUnitOfMap(saved->root.mapName);
    if (unit < 0) {
        LogError("save {} names a map that the game doesn't have: {}", saveName, saved->root.mapName);
        return false;
    }

    if (Ui().IsMenuOpen()) Ui().CloseAll();
    HudWidgets().ClearTransientUi();
    HudWidgets().SetHidden(true);
    Game().state.carriedValue = saved->root.progressFlags;
    position.targetMapName = saved->root.mapName;
    position.targetMapIndex = units.Unit(unit).FindMap(saved->root.mapName);
    position.targetUnit = unit;
    position.step = unit == position.currentUnit ? FlowStep::LoadSameUnit : FlowStep::LoadOtherUnit;
    position.currentUnit = unit;
    loadingSave = std::make_unique<SaveGameRoot>(std::move(saved->root));
    saveSummary = std::make_unique<SaveSummary>(std::move(saved->summary));
    state = FlowState::SaveLoad;
    RestartVideo();
    return true;
}

// Lets two frames pass first, so that the busy icon is up while the save is written.
engine::Routine GameFlowController::SaveAfterArrival(std::string_view saveName) {
    HudWidgets().RestartBusyIcon();
    co_await engine::NextFrame{};
    co_await engine::NextFrame{};
    if (SaveToSlot(saveName) && saveName == SaveNames::UnitEntry)
        SaveFiles::Copy(Global().saveSlot, SaveNames::UnitEntry, SaveNames::MapChange);
    co_await engine::NextFrame{};
    StopVideo();
}
