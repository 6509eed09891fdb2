#include "assets/map/EntityTextTokenizer.h"
#include "assets/map/MapData.h"
#include "assets/map/MapReader.h"
#include "assets/ModelCache.h"
#include "assets/TextureManager.h"
#include "combat/items/ItemTable.h"
#include "engine/Routine.h"
#include "entities/BodySize.h"
#include "entities/Character.h"
#include "entities/EntityTable.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "entities/MapKeys.h"
#include "entities/MenuRequest.h"
#include "entities/PlayerRecord.h"
#include "foundation/Log.h"
#include "game/flow/GameFlowController.h"
#include "game/flow/PlayerPlacement.h"
#include "game/LevelContents.h"
#include "game/LevelInstance.h"
#include "game/RenderSnapshots.h"
#include "game/SaveNames.h"
#include "game/saves/SaveGameRoot.h"
#include "hud/HudController.h"
#include "objects/movers/DoorMover.h"
#include "objects/triggers/ItemTriggers.h"
#include "player/PlayerEntity.h"
#include "render/effects/EffectsManager.h"
#include "render/WorldRenderer.h"
#include "story/objectives/ObjectiveTracker.h"
#include "story/StoryProgress.h"
#include "world/CharacterRelations.h"
#include "world/collision/CollisionWorld.h"
#include "world/collision/MapVisibility.h"
#include "world/EntitySearch.h"
#include "world/EntityWorld.h"
#include "world/lights/Lighting.h"
#include "world/navigation/NavigationGraph.h"
#include "world/Senses.h"
#include "world/sound/SoundSystem.h"

#include <algorithm>
#include <exception>
#include <set>

using Flows = GameFlowController;

const FlowWay Flows::ToMap{&Flows::ChangeMap};
const FlowWay Flows::ToGroup{&Flows::LeaveGroup,   &Flows::Do<&Flows::UnloadGroup>, &Flows::LoadMaps,
                             &Flows::PopulateMaps, &Flows::ActivateTarget,          &Flows::Do<&Flows::EnterMap>,
                             &Flows::FinishTravel};
const FlowWay Flows::IntoSave{&Flows::Do<&Flows::BeginLoad>,
                              &Flows::Do<&Flows::RestorePlayer>,
                              &Flows::RestoreMaps,
                              &Flows::ActivateTarget,
                              &Flows::Do<&Flows::PrecachePlayerModels>,
                              &Flows::Do<&Flows::PutPlayerBack>,
                              &Flows::FinishLoad};
const FlowWay Flows::IntoSaveOfOther{&Flows::Do<&Flows::BeginLoad>,
                                     &Flows::Do<&Flows::UnloadGroup>,
                                     &Flows::Do<&Flows::RestorePlayer>,
                                     &Flows::LoadMaps,
                                     &Flows::RestoreMaps,
                                     &Flows::ActivateTarget,
                                     &Flows::Do<&Flows::PrecachePlayerModels>,
                                     &Flows::Do<&Flows::PutPlayerBack>,
                                     &Flows::FinishLoad};

void GameFlowController::RunStep() {
    if (!position.way) return;
    try {
        const StepResult result = (this->*position.way->at(position.step))();
        if (result == StepResult::Next) ++position.step;
    } catch (const std::exception& error) {
        LogError("step {} on the way to {} failed: {}", position.step, position.target.name, error.what());
        GiveUp();
    }
}

StepResult GameFlowController::ChangeMap() {
    CarryCompanions();
    Sound().StopAll();
    if (ActivateTarget() == StepResult::Ended) return StepResult::Ended;
    BringCompanions();
    Arrive();
    if (position.current.group != MapGroupTable::EpilogueGroup)
        engine::Routines().Start(SaveAfterArrival({std::string(SaveNames::MapChange)}), this);
    return StepResult::Ended;
}

StepResult GameFlowController::LeaveGroup() {
    Sound().StopAll();
    if (position.target.group == MapGroupTable::CreditsGroup) {
        ReturnToMainMenu(UiPage::Credits);
        Game().showsEndCredits = true;
        return StepResult::Ended;
    }
    if (position.current.index != FlowPosition::NotBegun) CarryCompanions();

    PlayerBelongings& carried = player->Record().carried;
    for (const ItemDef& item : ItemTable::items)
        if (item.StaysInChapter()) carried.inventory[item.index] = 0;
    player->storyFlags = 0;
    Objectives().ClearMasks();
    return StepResult::Next;
}

// Takes all entities out of the loaded maps, each by the services that its own map is attached to. There are none yet
// in one that is still being read, and nothing can be attached to it.
void GameFlowController::ClearMaps() {
    if (player && HasLevel()) Collision().UnlinkEntity(*player);
    for (auto& level : position.levels) {
        if (!level || !level->mapData->isLoaded) continue;
        AttachLevel(level.get());
        level->contents->entities->Clear();
    }
}

void GameFlowController::UnloadGroup() {
    for (const engine::RoutineHandle& load : loaderHandles)
        load.Stop();
    loaderHandles.clear();
    ClearMaps();

    Models().Clear();
    Textures().ClearRegistries();
    Renderer().ForgetEntities();
    Collision().ResetVisibilityCache();
    AttachLevel(nullptr);
    position.levels.clear();
    position.unread.clear();
}

// Reads all maps of the group side by side, beginning one a frame, and waits for them.
StepResult GameFlowController::LoadMaps() {
    position.current.group = position.target.group;
    const std::vector<MapEntry>& maps = groups.Group(position.current.group).maps;
    position.levels.resize(maps.size());
    if (const size_t index = loaderHandles.size(); index < maps.size()) {
        engine::RoutineHandle& load = loaderHandles.emplace_back();
        if (maps[index].IsMap()) {
            auto& level = position.levels[index];
            level = std::make_unique<LevelInstance>(maps[index], static_cast<int32_t>(index));
            load = engine::Routines().Start(
                MapReader::StartLoading(maps[index].name, maps[index].checksum, *level->mapData), this);
        }
        return StepResult::Repeat;
    }
    if (std::ranges::any_of(loaderHandles, &engine::RoutineHandle::IsRunning)) return StepResult::Repeat;
    loaderHandles.clear();
    for (auto& level : position.levels)
        if (level && !level->mapData->isLoaded) level.reset(); // the reader has said why; going there ends the game
    return StepResult::Next;
}

// So that the picture never stands still for long.
template <class Work> StepResult GameFlowController::ForOneLevelAFrame(const Work& work) {
    while (position.levelsDone < position.levels.size()) {
        LevelInstance* level = position.levels[position.levelsDone++].get();
        if (!level) continue;
        work(*level);
        return StepResult::Repeat;
    }
    position.levelsDone = 0;
    return StepResult::Next;
}

StepResult GameFlowController::PopulateMaps() {
    return ForOneLevelAFrame([this](LevelInstance& level) { PopulateMap(level); });
}

void GameFlowController::PopulateMap(LevelInstance& level) {
    AttachLevel(&level);
    Collision().Visibility().FloodAllAreas();
    try {
        World().SpawnMapEntities(level.mapData->entityText);
    } catch (const std::exception& error) {
        LogWarning("{}: not all entities could be made: {}", level.mapName, error.what());
    }
    level.contents->navNodes = Navigation().Load(level.mapName);
}

StepResult GameFlowController::ActivateTarget() {
    if (ActivateLoadedLevel()) return StepResult::Next;
    if (groups.Group(position.target.group).maps[position.target.index].IsMap()) {
        LogError("{} could not be loaded", position.target.name);
        GiveUp();
    } else {
        AbortLoad(); // so the last scene ends
    }
    return StepResult::Ended;
}

void GameFlowController::EnterMap() {
    PrecachePlayerModels();
    BringCompanions();
    Level().journalSignBrightness = 0;
}

StepResult GameFlowController::FinishTravel() {
    Arrive();
    engine::Routines().Start(SaveAfterArrival({std::string(SaveNames::GroupEntry), std::string(SaveNames::MapChange)}),
                             this);
    return StepResult::Ended;
}

void GameFlowController::Arrive() {
    Renderer().PrepareLevel(*player);
    position.way = nullptr;
    for (Entity* entity : ActiveEntities())
        ShowInPlace(*entity);
    Game().flow = FlowState::Playing;
    ShowLevelStart();
}

void GameFlowController::BeginLoad() {
    Sound().StopAll();
    Progress().Reset();
}

// A fresh player takes over from the one whose game was left.
void GameFlowController::RestorePlayer() {
    ClearMaps();
    SetPlayer(std::make_unique<PlayerEntity>());
    RestorePlayerFromSave(loadingSave->player);
}

StepResult GameFlowController::RestoreMaps() {
    loadingSave->levels.resize(position.levels.size()); // the game may have got more maps since
    return ForOneLevelAFrame([this](LevelInstance& level) { RestoreMap(level, loadingSave->levels[level.mapIndex]); });
}

static bool IsBuiltAnew(const LevelSnapshot& record, const LevelInstance& level) {
    return record.mapChecksum != level.mapData->checksum;
}

// What an entity takes from the map by number.
static bool NamesPartOfMap(const MapKeys& keys) {
    return keys.Text("model").starts_with('*') || !keys.Text("portal").empty() || !keys.Text("style").empty();
}

// Records tell all of their entities but such parts. So a map that was built anew since the save goes on as it was left
// if everything that names one still stands in its text, else it begins anew.
static bool IsOfThisMap(const LevelSnapshot& record, const LevelInstance& level) {
    if (record.groups.empty()) return false;
    if (!IsBuiltAnew(record, level)) return true;
    std::set<KeyValuePairs> blocks;
    EntityTextTokenizer text(level.mapData->entityText);
    for (KeyValuePairs block; text.ReadBlock(block);)
        blocks.insert(block);
    return std::ranges::all_of(record.groups, [&](const SaveRecordGroup& group) {
        return !group.mapKeys || !NamesPartOfMap(*group.mapKeys) ||
               blocks.contains(KeyValuePairs(group.mapKeys->begin(), group.mapKeys->end()));
    });
}

// In a map that begins anew, what he had used up there is missing again. If it came from another map, it lies nowhere.
static void GiveBackUsed(PlayerCharacter& player, const LevelSnapshot& record) {
    for (const SaveRecordGroup& group : record.groups) {
        const int32_t part = ItemGate::TakenBy(group), key = DoorMover::KeyUsedOn(group);
        const ItemDef* used = ItemTable::Find(part != 0 ? part : key);
        if (!used) continue;
        const bool liesHere = EntitySearch([=](const Entity& each) { return each.kindName == used->name; }).First();
        int32_t& carried = player.Record().carried.inventory[used->index];
        if (!liesHere) carried = std::max(carried, 1);
    }
}

void GameFlowController::RestoreMap(LevelInstance& level, const LevelSnapshot& record) {
    // What these hold is made anew with the entities.
    level.effectState = std::make_unique<LevelEffectState>();
    Lighting::ClearLamps(*level.lights);
    // Where nobody has been yet nothing is lost, and all that is new comes in.
    const bool isUnseen = record.record.stepCount == 0 && level.mapIndex != position.target.index;
    if ((isUnseen && IsBuiltAnew(record, level)) || !IsOfThisMap(record, level)) {
        PopulateMap(level);
        return GiveBackUsed(*player, record);
    }

    AttachLevel(&level);
    record.RestoreRecord(level.contents->record);
    Collision().Visibility().FloodAllAreas();
    Relations().Clear();
    if (!level.contents->navNodes) level.contents->navNodes = Navigation().Load(level.mapName);
    Navigation().SetNodes(level.contents->navNodes.get());
    level.contents->entities->SetPlayer(player.get());
    World().RestoreFromSave(record.groups);
    World().LinkTeams();
    record.RestoreRelations(*level.contents->relations);
    record.RestoreLightStyles(*level.lights);
    Navigation().RelinkNodes();
}

// In a map that was built anew a wall may reach a little into the place where he stood, or a crate stands there: then
// he gets onto it.
static void StepOutOfWall(PlayerEntity& player) {
    const Vector3 crouched{player.boundsMax.x, player.boundsMax.y, CrouchedHeight};
    for (const float step : {0, 2, 4, 8, 16, 24, 32})
        for (const Vector3 way : {Vector3{step, 0, 0}, {-step, 0, 0}, {0, step, 0}, {0, -step, 0}, {0, 0, 3 * step}})
            if (IsBoxFree(player.position + way, player.boundsMin, crouched, &player, ContentMask::DeadPlayer)) {
                player.position += way;
                return;
            }
}

void GameFlowController::PutPlayerBack() {
    Progress().MarkJournalLine(loadingSave->player.journalFlag);
    const LevelInstance& level = *position.levels[position.current.index];
    const LevelSnapshot& record = loadingSave->levels[level.mapIndex];
    if (!IsOfThisMap(record, level)) return PutPlayerAtStart();
    Entities().SetPlayer(player.get());
    if (IsBuiltAnew(record, level)) StepOutOfWall(*player);
    Relations().Register(*player);
    Collision().LinkEntity(*player);
    RestorePlayerLinks(loadingSave->player);
    // With enough breath to come up, or a game saved while he drowned would be a dying man's.
    player->vitals.airUntil =
        Level().levelTime + std::clamp(loadingSave->player.airLeft, Vitals::AirSupply / 2, Vitals::AirSupply);
    // Saves don't tell how he stood: the first command straightens him up where there is room.
    player->Record().viewState.moveState.flags |= PlayerMoveFlag::Crouched;
    player->BeginView();
    // His first step looks for his ground anew, or what sinks under him would leave him behind.
    player->StandOn(*World().GetWorldEntity());
    player->standingOnLinkCount = -1;
}

void GameFlowController::PutPlayerAtStart() {
    LogWarning("{} was built anew since the game was saved: the player begins at its start", Level().mapName);
    EnterLevel({}, *player, {});
}

StepResult GameFlowController::FinishLoad() {
    Hud().cover.Hide();
    Arrive();
    gameBeforeLoad.reset();
    const auto map = static_cast<size_t>(position.current.index);
    if (!IsOfThisMap(loadingSave->levels[map], *position.levels[map])) TellPlayer("MAP_CHANGED");
    if (std::exchange(hasGivenUp, false)) TellPlayer(LoadFailedText);
    for (const auto& level : position.levels)
        if (level) loadingSave->levels[level->mapIndex] = {};
    position.unread = std::move(loadingSave->levels);
    loadingSave.reset();
    return StepResult::Ended;
}

void GameFlowController::CarryCompanions() {
    const auto companions = LeaveLevel(*player, !position.requestWithoutCompanions && !position.leadsToShop);
    companionRecords = {};
    for (size_t i = 0; i < companions.size(); ++i) {
        if (!companions[i]) continue;
        companionRecords[i] = CompanionRecord(*companions[i]);
        World().Free(*companions[i]); // else those who fought it would go on fighting
    }
}

void GameFlowController::BringCompanions() {
    Party<std::unique_ptr<Entity>> companions;
    for (size_t i = 0; i < companions.size(); ++i) {
        if (companionRecords[i].kindId != 0) companions[i] = MakeCompanion(companionRecords[i]);
    }
    EnterLevel(position.spawnPointName, *player, std::move(companions));
}
