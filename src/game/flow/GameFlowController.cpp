/*
 * Turns requests for a map or a new game into a way there, and ends games that are left or can't
 * be loaded. GoToMap does no travelling itself: it writes target, spawn point and way into
 * `position`, and RunStep carries out the steps over the next frames. StartNewGame puts a fresh
 * session before the same call. DropGame is the common way out, for the menu, a new game and a
 * failed load alike.
 */
#include "game/flow/GameFlowController.h"

#include "engine/Screen.h"
#include "entities/GameState.h"
#include "entities/MapNames.h"
#include "entities/MenuRequest.h"
#include "foundation/Log.h"
#include "foundation/Numbers.h"
#include "game/LevelInstance.h"
#include "game/saves/ProfileFile.h"
#include "game/saves/SaveFiles.h"
#include "game/saves/SaveGameRoot.h"
#include "hud/HudController.h"
#include "input/InputManager.h"
#include "player/PlayerEntity.h"
#include "story/StoryProgress.h"
#include "world/sound/SoundSystem.h"

GameFlowController::GameFlowController(MapGroupTable allGroups) : groups(std::move(allGroups)) {
    Game().mapRequests.Add([this](std::string_view request) { GoToMap(request); });
}
GameFlowController::~GameFlowController() {
    SaveFiles::WaitUntilWritten();
    WaitForProfile();
}

void GameFlowController::SetPlayer(std::unique_ptr<PlayerEntity> newPlayer) {
    player = std::move(newPlayer);
    Game().player = player.get();
}

// A second request would mix two ways, unless the first has done nothing yet.
bool GameFlowController::AcceptsRequests() const {
    return !position.way || (position.step == 0 && (position.way == &ToMap || position.way == &ToGroup));
}

struct MapRequest {
    std::string mapName;
    std::string spawnPointName;
    bool withoutCompanions = false;
};

// "!town$gate" gives the map "town", the spawn point "gate" and no companions.
static MapRequest ParseRequest(std::string_view text) {
    constexpr char separator = '$';
    MapRequest request;
    const size_t end = text.find(separator);
    std::string_view mapName = text.substr(0, end);
    // A second separator makes the spawn point void: "town$a$b" leads to the own start of "town".
    if (end != std::string_view::npos && text.find(separator, end + 1) == std::string_view::npos)
        request.spawnPointName = Trim(text.substr(end + 1));
    request.withoutCompanions = mapName.starts_with(WithoutCompanionsPrefix);
    if (request.withoutCompanions) mapName.remove_prefix(WithoutCompanionsPrefix.size());
    request.mapName = mapName;
    return request;
}

// In the loaded group first.
MapPlace GameFlowController::FindMap(std::string_view name) const {
    const auto findIn = [&](int32_t group) {
        return MapPlace{group, groups.Group(group).FindMap(name), std::string(name)};
    };
    if (MapPlace place = findIn(position.current.group); place.index >= 0) return place;
    for (int32_t group = MapGroupTable::StartGroup; group < groups.GroupCount(); ++group)
        if (MapPlace place = findIn(group); place.index >= 0) return place;
    // Its group 0 means none. The index can't tell, as 0 is also the first map of a group.
    return {};
}

bool GameFlowController::HasMapFor(std::string_view request) const {
    return FindMap(ParseRequest(request).mapName).Exists();
}

bool GameFlowController::GoToMap(std::string_view text) {
    if (!player || !AcceptsRequests()) {
        LogWarning("no way to {} now", text);
        return false;
    }
    Hud().SetHidden(true);

    MapRequest request = ParseRequest(text);
    position.target = FindMap(request.mapName);
    // An unknown name leads to the first map, so true is no sign that the map exists; HasMapFor
    // tells that beforehand.
    if (!position.target.Exists()) {
        LogWarning("there is no map {}: going to {}", request.mapName, FirstMap());
        position.target = FindMap(FirstMap());
    }
    position.spawnPointName = std::move(request.spawnPointName);
    position.requestWithoutCompanions = request.withoutCompanions;
    position.leadsToShop = !request.withoutCompanions && position.target.name.starts_with(ShopMapPrefix);
    if (!position.requestWithoutCompanions && !position.leadsToShop) UpdateCursor();

    // The loaded group needs no reading, so ToMap has a single step. After ResetSession
    // current.group is 0, which sends a new game through ToGroup.
    const bool isInsideGroup = position.target.group == position.current.group;
    position.way = isInsideGroup ? &ToMap : &ToGroup;
    // The last way leaves this where it ended, at 6 after ToGroup.
    position.step = 0;
    Game().flow = FlowState::MapRequest;
    CoverPicture();
    return true;
}

bool GameFlowController::StartNewGame(std::string_view request) {
    // Asked before ResetSession, which would drop the game under a way still going on. Afterwards
    // GoToMap finds the player it needs and no way.
    if (!AcceptsRequests()) {
        LogWarning("no new game now: another map is being entered");
        return false;
    }
    if (Input().isMenuOpen()) AskMenus({.kind = MenuRequest::Close});
    Hud().ClearTransientUi();
    Hud().hints = {}; // somebody else may begin, who knows neither the keys nor the levels
    Hud().journalReminder = {};
    Hud().takenItems = {};
    ResetSession();
    return GoToMap(request.empty() ? FirstMap() : request);
}

void GameFlowController::ResetSession() {
    DropGame();
    Game().progress = {};
    SetPlayer(std::make_unique<PlayerEntity>());
    player->ResetForNewGame();
    // Must follow DropGame, which puts the index back to 0. By this value LeaveGroup knows that
    // there is no level yet to carry companions out of.
    position.current.index = FlowPosition::NotBegun;
    Progress().Reset();
}

void GameFlowController::DropGame() {
    Sound().StopAll(); // or the music of a fight goes on in the main menu
    // Needs the player and `position` as they were: it stops the loaders that write into these
    // levels and unlinks him from the collision world.
    UnloadGroup();
    SetPlayer(nullptr);
    companionRecords = {};
    loadingSave.reset();
    gameBeforeLoad.reset();
    hasGivenUp = false;
    position = {};
    Game().showsEndCredits = false;
}

void GameFlowController::ReturnToMainMenu(UiPage page) {
    Hud().ClearTransientUi();
    DropGame();
    AskMenus({.kind = MenuRequest::Open, .page = page});
    Hud().cover.Hide();
}

void GameFlowController::AbortLoad() {
    Hud().cover.Hide();
    DropGame();
    Game().flow = FlowState::MainMenu;
    AskMenus({.kind = MenuRequest::Open, .page = UiPage::MainMenu});
}

// Whoever was playing when a load began that can't be finished goes on where he was.
void GameFlowController::GiveUp() {
    // Taken out first, for DropGame clears gameBeforeLoad.
    std::unique_ptr<SaveGameRoot> before = std::move(gameBeforeLoad);
    if (!before) {
        AbortLoad();
        return AskMenus({.kind = MenuRequest::Tell, .text = LoadFailedText});
    }
    DropGame();
    StartLoad(std::move(before));
    // Set last, since DropGame clears it; FinishLoad then tells the player that the load failed.
    hasGivenUp = true;
}

void GameFlowController::CoverPicture() {
    if (position.target.group != MapGroupTable::CreditsGroup) Hud().cover.Show(position.target.name);
    if (Sound().IsMusicPlaying() && !Game().playsOwnMusic) Sound().FadeMusic();
}
