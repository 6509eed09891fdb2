/*
 * Makes one level of the loaded group the one that is played, and shows the player its beginning.
 * AttachLevel points the services at a level's parts; ActivateLoadedLevel does so for the target
 * map and sets up what depends on it. ShowLevelStart comes last, when the way there is over. Steps
 * that work through several maps attach each in turn, so the target has to be attached again after
 * them.
 */
#include "assets/map/BrushGrid.h"
#include "assets/map/MapData.h"
#include "assets/map/SurfaceBuilder.h"
#include "assets/ModelCache.h"
#include "assets/settings/DisplaySettings.h"
#include "combat/items/ItemTable.h"
#include "engine/Routine.h"
#include "engine/Screen.h"
#include "entities/GameState.h"
#include "entities/HudEvent.h"
#include "entities/PlayerRecord.h"
#include "game/flow/GameFlowController.h"
#include "game/LevelContents.h"
#include "game/LevelInstance.h"
#include "hud/HudController.h"
#include "input/InputManager.h"
#include "player/PlayerEntity.h"
#include "render/effects/EffectsManager.h"
#include "render/WorldRenderer.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"
#include "world/Hint.h"
#include "world/lights/Lighting.h"
#include "world/sound/SoundSystem.h"
#include "world/speech/VoiceLineBank.h"

// Hands the parts of a level to the services that work on one level at a time; none: takes them all away.
void GameFlowController::AttachLevel(LevelInstance* level) {
    // The levels belong to `position`, so UnloadGroup attaches none before it destroys them.
    MapData* map = level ? level->mapData.get() : nullptr;
    Lights().SetStyleTable(level ? level->lights.get() : nullptr);
    Effects().BindLevelState(level ? level->effectState.get() : nullptr);
    Models().SetMap(map);
    Renderer().SetMap(map);
    Collision().AttachMap(map);
    SetLevel(level ? level->contents.get() : nullptr);
}

static void EnablePlayActions(bool enabled) {
    for (PlayerAction action : InputManager::PlayOnlyActions()) {
        engine::InputAction& state = Input().GetActions().Get(action);
        if (enabled) state.Enable();
        else state.Disable();
    }
}

bool GameFlowController::ActivateLoadedLevel() {
    // Changed even if the level turns out to be missing; ActivateTarget then gives up or ends the
    // game.
    position.current = position.target;
    LevelInstance* level = position.levels.at(position.current.index).get();
    if (!level) return false;

    VoiceLines().ResetTimers(0);
    AttachLevel(level);
    for (const auto& other : position.levels)
        if (other && other.get() != level) other->mapData->brushGrid = nullptr; // made anew when one moves there
    // Built on the first visit and kept, so coming back within the group skips it.
    if (level->mapData->surfaceBatches.empty()) SurfaceBuilder::BuildLevel(*level->mapData);
    LevelRecord& record = level->contents->record;
    // Set on each activation, so what a shop switches off comes back in the next level that is
    // none.
    EnablePlayActions(!record.isShop);
    Renderer().ForgetEntities();
    Renderer().LoadLevelPictures(record);
    Effects().ResetTransient();
    Sound().NotifyLevelChanged();

    const float fieldOfView = DisplayOptions().fieldOfView;
    player->Record().viewState.fieldOfView = fieldOfView;
    Renderer().mainView.SetFieldOfView(fieldOfView);
    return true;
}

// The weapons in the player's hand, so that none is read from disk in the middle of a fight.
void GameFlowController::PrecachePlayerModels() {
    // Takes all weapons, carried or not. UnloadGroup empties the model cache, so a way into
    // another group needs this again.
    for (const ItemDef& item : ItemTable::items)
        if (item.IsWeapon()) Models().Load(item.WeaponModel("view"));
}

void GameFlowController::UpdateCursor() {
    const bool isPageOpen = Input().isMenuOpen() || Game().inventoryIsOpen;
    // With a gamepad the cursor stays hidden even over an open page.
    const bool free = isPageOpen && !Input().UsesGamepad();
    engine::Screen::ShowCursor(free, !free);
}

void GameFlowController::ShowLevelStart() {
    Hud().ClearTransientUi();
    engine::Routines().Start(Hud().ShowSoon(), this);
    // A shop frees the cursor even with a gamepad, and shows neither title nor tasks.
    if (Level().isShop) {
        engine::Screen::ShowCursor(true, false);
        return;
    }
    UpdateCursor();
    if (Game().skill == GameState::HighestSkill) return;
    const Entity* world = World().GetWorldEntity();
    // FinishLoad drops loadingSave after Arrive, so here it still marks a loaded game, which gets
    // no title.
    if (world && !loadingSave) Hud().ShowTitleText(world->message, 0.5f, 2, 1);
    // Who comes back to a level, or to his game, hears what he was at.
    const auto tasks = Hint::OpenTasks();
    if (!tasks.empty()) ShowInHud(News::Hint{tasks.front()});
}
