/*
 * Writes the running game to named slots and starts the load of one. A save is copied out of the
 * levels at once by BuildSaveRoot, then written behind the game while AwaitSave looks for the
 * result frame by frame. A load is read and checked before the game is touched; then LoadFromSlot
 * keeps a copy of a living player's game, and StartLoad hands the save to the flow as loadingSave.
 * A failed write or read reaches the player through TellPlayer.
 */
#include "engine/Routine.h"
#include "entities/Entity.h"
#include "entities/GameState.h"
#include "foundation/Log.h"
#include "game/flow/GameFlowController.h"
#include "game/LevelInstance.h"
#include "game/saves/SaveFiles.h"
#include "hud/HudController.h"
#include "hud/UiTexts.h"
#include "input/InputManager.h"
#include "player/PlayerEntity.h"

#include <algorithm>
#include <chrono>
#include <exception>

bool GameFlowController::SaveToSlot(std::string_view saveName, std::function<void()> whenSaved) {
    return StartSave({std::string(saveName)}, std::move(whenSaved));
}

bool GameFlowController::StartSave(std::vector<std::string> names, std::function<void()> whenSaved) {
    // A dead player's save would be the newest one, which the reload after death takes again and again.
    if (!IsPlaying() || player->deathState != DeathState::Alive) return false;
    try {
        auto isSaved = SaveFiles::WriteBehind(Game().saveSlot, std::move(names), BuildSaveRoot());
        engine::Routines().Start(AwaitSave(std::move(isSaved), std::move(whenSaved)), this);
        // True means only that writing has begun; whether it worked shows in AwaitSave, which
        // calls whenSaved on success alone.
        return true;
    } catch (const std::exception& error) {
        LogError("the game could not be saved: {}", error.what());
        TellPlayer(SaveFailedText);
        return false;
    }
}

engine::Routine GameFlowController::AwaitSave(std::shared_future<bool> isSaved, std::function<void()> whenSaved) {
    // A wait of zero asks without blocking, and at least one frame passes even if the file is done
    // at once.
    do
        co_await engine::NextFrame{};
    while (isSaved.wait_for(std::chrono::seconds(0)) != std::future_status::ready);
    if (!isSaved.get()) TellPlayer(SaveFailedText);
    else if (whenSaved) whenSaved();
}

// Entities save themselves through the services, so each map becomes the attached one for its turn.
SaveGameRoot GameFlowController::BuildSaveRoot() {
    // The destructor runs on an exception too, so the played level is attached again even when a
    // snapshot fails halfway.
    struct AttachPlayedLevel {
        GameFlowController& flow;
        ~AttachPlayedLevel() { flow.AttachLevel(flow.position.levels[flow.position.current.index].get()); }
    } atTheEnd{*this};

    SaveGameRoot root(position.current.name, groups.Group(position.current.group).MapCount(), *player);
    // These go in first, and the levels in memory are then written over them. root.levels must be
    // at least as long as unread.
    std::ranges::copy(position.unread, root.levels.begin());
    for (auto& level : position.levels) {
        if (!level) continue;
        AttachLevel(level.get());
        root.levels[level->mapIndex] = LevelSnapshot(*level);
    }
    return root;
}

bool GameFlowController::LoadFromSlot(std::string_view saveName) {
    if (!AcceptsRequests()) return false;
    if (!SaveFiles::Exists(Game().saveSlot, saveName)) return false;
    std::optional<SaveGameRoot> saved = SaveFiles::Read(Game().saveSlot, saveName);
    if (saved && !HasPlayedMap(*saved)) {
        LogError("save {} can't be loaded: it holds no map {} of this game", saveName, saved->mapName);
        saved.reset();
    }
    if (!saved) {
        TellPlayer(LoadFailedText);
        return false;
    }
    // Must come before StartLoad, which overwrites the current group that BuildSaveRoot reads. A
    // dead player leaves gameBeforeLoad as it is.
    if (IsPlaying() && player->deathState == DeathState::Alive)
        gameBeforeLoad = std::make_unique<SaveGameRoot>(BuildSaveRoot());
    if (Input().isMenuOpen()) AskMenus({.kind = MenuRequest::Close});
    Hud().ClearTransientUi();
    Hud().takenItems = {}; // there he may not have them
    StartLoad(std::make_unique<SaveGameRoot>(std::move(*saved)));
    return true;
}

// The map that the save was made on is one of the game, and the save holds it.
bool GameFlowController::HasPlayedMap(const SaveGameRoot& save) const {
    const MapPlace played = FindMap(save.mapName);
    // A negative index turns into a huge number and fails the size check.
    const auto map = static_cast<size_t>(played.index);
    return played.Exists() && map < save.levels.size() && !save.levels[map].groups.empty();
}

void GameFlowController::StartLoad(std::unique_ptr<SaveGameRoot> save) {
    Hud().SetHidden(true);
    Game().progress.mapFlags = save->progressFlags;
    position.target = FindMap(save->mapName);
    // Compared before current.group is overwritten below; after that the two would be equal and
    // IntoSave would always be chosen.
    position.way = position.target.group == position.current.group ? &IntoSave : &IntoSaveOfOther;
    position.step = 0;
    position.levelsDone = 0;
    position.current.group = position.target.group;
    // From here on save is empty, so whatever is read from it has to stay above.
    loadingSave = std::move(save);
    Game().flow = FlowState::SaveLoad;
    CoverPicture();
}

void GameFlowController::TellPlayer(std::string_view textKey) {
    AskMenus({.kind = MenuRequest::Tell, .text = textKey});
}

// Lets two frames pass first, so that the busy icon is up while the save is written.
engine::Routine GameFlowController::SaveAfterArrival(std::vector<std::string> names) {
    Hud().cover.ShowBusySign();
    co_await engine::NextFrame{};
    co_await engine::NextFrame{};
    // Its answer is not used: the cover goes away even if no save was begun.
    StartSave(std::move(names));
    co_await engine::NextFrame{};
    Hud().cover.Hide();
}
