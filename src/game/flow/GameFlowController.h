#pragma once

#include "game/flow/MapUnitTable.h"

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

class LevelInstance;
class PlayerEntity;

enum class FlowState : int32_t {
    FrontEnd = 0,
    Playing = 1,
    MapRequest = 2, // a way to another map is under way
    SaveLoad = 4,
};

// Where the game is and where it is going.
struct FlowPosition {
    int32_t currentUnit = 0;     // whose maps are loaded; 0: none
    int32_t currentMapIndex = 0; // -1: no map has been played since the last new game
    int32_t targetUnit = 0;
    int32_t targetMapIndex = 0;
    std::string currentMapName;
    std::string targetMapName;
    std::string spawnPointName; // empty: the map's own start
    int32_t step = 0;           // of the running sequence; 0: none runs
    std::array<std::unique_ptr<LevelInstance>, MapUnitTable::LargestUnit> levels; // by map index
    bool requestWithoutCompanions = false;
    bool freeCursorMap = false; // the target is played with a free cursor
};

// Takes the game from map to map, out of the menu and back, into saves and out of them.
class GameFlowController {
public:
    explicit GameFlowController(MapUnitTable units);
    ~GameFlowController();

    FlowState GetState() const { return state; }
    void SetState(FlowState newState) { state = newState; }
    bool IsPlaying() const;
    int32_t GetCurrentUnit() const { return position.currentUnit; }
    int32_t GetCurrentMapIndex() const { return position.currentMapIndex; }
    const std::string& GetCurrentMapName() const { return position.currentMapName; }
    PlayerEntity* GetPlayer() const { return player.get(); }
    void SetPlayer(std::unique_ptr<PlayerEntity> newPlayer);
    // Name of the newest save of a slot, empty when there is none.
    std::string FindNewestSave(int32_t slot) const;
    const MapUnitTable& Units() const { return units; }

    // Requests answer at once and are carried out over the next frames. While one is under way, others are refused.
    // `request` is a map's name, with `$` and a spawn point behind it if need be; `!` before it leaves companions
    // behind.
    bool GoToMap(std::string_view request);
    // An empty request starts at the first map.
    bool StartNewGame(std::string_view request = {});
    bool SaveToSlot(std::string_view saveName);
    bool LoadFromSlot(std::string_view saveName);

    // One step of the running sequence; once a frame while no game is played.
    void RunStep();

private:
    FlowPosition position;
    FlowState state = FlowState::FrontEnd;
    MapUnitTable units;
    std::unique_ptr<PlayerEntity> player;
};
