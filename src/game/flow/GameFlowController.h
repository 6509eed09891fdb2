#pragma once

#include "engine/Routine.h"
#include "entities/CompanionRecord.h"
#include "foundation/Service.h"
#include "game/flow/MapGroupTable.h"

#include <cstdint>
#include <functional>
#include <future>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class LevelInstance;
class PlayerEntity;
enum class UiPage : int32_t;
struct PlayerStateSnapshot;
struct SaveGameRoot;
struct LevelSnapshot;

class GameFlowController;

// What is done on the way to a map or into a save, one step a frame.
enum class StepResult { Next, Repeat, Ended };
using FlowWay = std::vector<StepResult (GameFlowController::*)()>;

struct MapPlace {
    int32_t group = 0; // 0: none
    int32_t index = 0; // in the group
    std::string name;

    bool Exists() const { return group != 0; }
};

// Where the game is and where it is going.
struct FlowPosition {
    static constexpr int32_t NotBegun = -1; // current.index until a new game's first map

    MapPlace current;             // its group is the one whose maps are loaded
    MapPlace target;              // where it is going, or went last
    std::string spawnPointName;   // empty: the map's own start
    const FlowWay* way = nullptr; // none: it is where it shall be
    size_t step = 0;
    size_t levelsDone = 0;                              // in a step that takes one a frame
    std::vector<std::unique_ptr<LevelInstance>> levels; // of the group, by map index
    std::vector<LevelSnapshot> unread; // the same for maps that can't be read now, as the loaded save has them
    bool requestWithoutCompanions = false;
    bool leadsToShop = false;
};

// Takes the game from map to map, out of the menu and back, into saves and out of them. However it ends, there is a
// whole game afterwards or none.
class GameFlowController {
public:
    explicit GameFlowController(MapGroupTable groups);
    ~GameFlowController();

    const std::string& GetCurrentMapName() const { return position.current.name; }
    void SetPlayer(std::unique_ptr<PlayerEntity> newPlayer);
    const FlowPosition& Position() const { return position; }
    const MapGroupTable& Groups() const { return groups; }
    bool HasMapFor(std::string_view request) const;

    // Requests answer at once and are carried out over the next frames. While one is under way, others are refused.
    // `request` is a map's name, with `$` and a spawn point behind it if need be; `!` before it leaves companions
    // behind.
    bool GoToMap(std::string_view request);
    // An empty request starts at the first map.
    bool StartNewGame(std::string_view request = {});
    // The game goes on while it is written. A failure is told to the player.
    bool SaveToSlot(std::string_view saveName, std::function<void()> whenSaved = {});
    bool LoadFromSlot(std::string_view saveName);

    // Leaves no game, whatever there was of one.
    void DropGame();
    // Ends the game in progress and opens a menu page.
    void ReturnToMainMenu(UiPage page);
    // Gives up on the way, and the game with it.
    void AbortLoad();

    // One step of the way; once a frame while no game is played.
    void RunStep();

private:
    // GameFlowController.cpp: requests and the main menu
    bool AcceptsRequests() const;
    void ResetSession();
    MapPlace FindMap(std::string_view name) const;
    std::string_view FirstMap() const { return groups.Group(MapGroupTable::StartGroup).maps.front().name; }
    void GiveUp();
    void CoverPicture();

    // FlowSteps.cpp
    // Inside the loaded group of maps, or to another one
    static const FlowWay ToMap, ToGroup, IntoSave, IntoSaveOfOther;
    template <void (GameFlowController::*Work)()> StepResult Do() {
        (this->*Work)();
        return StepResult::Next;
    }
    StepResult ChangeMap();
    StepResult LeaveGroup();
    StepResult LoadMaps();
    template <class Work> StepResult ForOneLevelAFrame(const Work& work);
    StepResult PopulateMaps();
    void PopulateMap(LevelInstance& level);
    StepResult ActivateTarget();
    void EnterMap();
    void BeginLoad();
    void RestorePlayer();
    StepResult RestoreMaps();
    void RestoreMap(LevelInstance& level, const LevelSnapshot& record);
    void PutPlayerBack();
    void PutPlayerAtStart();
    StepResult FinishTravel();
    StepResult FinishLoad();
    void Arrive();
    void ClearMaps();
    void UnloadGroup();
    void CarryCompanions();
    void BringCompanions();

    // LevelActivation.cpp
    void AttachLevel(LevelInstance* level);
    bool ActivateLoadedLevel();
    void PrecachePlayerModels();
    void ShowLevelStart();
    static void UpdateCursor();

    // SaveSlots.cpp
    static constexpr std::string_view LoadFailedText = "LOAD_FAILED", SaveFailedText = "SAVE_FAILED";
    bool StartSave(std::vector<std::string> names, std::function<void()> whenSaved = {});
    engine::Routine AwaitSave(std::shared_future<bool> isSaved, std::function<void()> whenSaved);
    SaveGameRoot BuildSaveRoot();
    bool HasPlayedMap(const SaveGameRoot& save) const;
    void StartLoad(std::unique_ptr<SaveGameRoot> save);
    static void TellPlayer(std::string_view textKey);
    engine::Routine SaveAfterArrival(std::vector<std::string> names);

    // PlayerRestore.cpp
    void RestorePlayerFromSave(const PlayerStateSnapshot& snapshot);
    void RestorePlayerLinks(const PlayerStateSnapshot& snapshot);

    FlowPosition position;
    MapGroupTable groups;
    std::vector<engine::RoutineHandle> loaderHandles; // of the maps that are being read

    // Here also while no level holds him.
    std::unique_ptr<PlayerEntity> player;
    Party<CompanionRecord> companionRecords;

    std::unique_ptr<SaveGameRoot> loadingSave;    // until the player is back in it
    std::unique_ptr<SaveGameRoot> gameBeforeLoad; // comes back when the load fails
    bool hasGivenUp = false;                      // and is on its way back now
};

inline GameFlowController& Flow() {
    return The<GameFlowController>();
}
