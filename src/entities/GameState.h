#pragma once

#include "engine/Event.h"
#include "entities/EntityRef.h"
#include "entities/LevelRecord.h"
#include "entities/MenuRequest.h"
#include "foundation/Service.h"

#include <algorithm>
#include <cstdint>
#include <functional>
#include <string_view>

inline constexpr float StepSeconds = 0.016666668f; // of game time in each step

enum class FlowState : int32_t {
    MainMenu = 0,
    Playing = 1,
    MapRequest = 2, // a way to another map is under way
    SaveLoad = 4,
};

// The frozen picture behind menus.
enum class PausePicture {
    None,
    Asked, // the world's next drawing takes it
    Taken,
};

class PlayerCharacter;
struct EffectEvent;
struct HudEvent;

// What belongs to the game in progress but to no map.
struct GameProgress {
    int32_t mapFlags = 0;          // set and asked by maps; saved
    bool levelExitPending = false; // an exit was used: the next step does nothing but end the level
};

// What everybody may ask of the whole game: read and written in its steps, in menus and by the picture.
struct GameState {
    static constexpr int32_t HardSkill = 3;    // from here on hits stagger nobody, and no part of the body is weaker
    static constexpr int32_t HighestSkill = 5; // at which the HUD helps with nothing

    // --- The game in progress
    GameProgress progress;
    int32_t skill = 2;
    PlayerCharacter* player = nullptr; // the game flow owns him
    Entity* currentEntity = nullptr;   // whom the step runs at the moment; a mover that starts itself starts at once
    FlowState flow = FlowState::MainMenu;
    int32_t saveSlot = 0;           // 1 to 3
    bool showsEndCredits = false;   // the game has been finished
    float gameSpeed = 1;            // time scale outside menus
    bool debugMenusEnabled = false; // before the menus are built; nothing in the game sets it

    // --- Player input
    bool runActive = false;
    bool crouchActive = false;
    CharacterRef lookedAtCharacter; // who is ready to be spoken to; the use button talks to him
    bool reloadRequested = false;   // the dead player pressed a button; the next step looks for a save

    // --- What the simulation tells the rooms above it. They hear it at once.
    engine::Event<const EffectEvent&> effects;
    engine::Event<const HudEvent&> hudEvents;
    engine::Event<std::string_view> mapRequests; // see GameFlowController::GoToMap
    engine::Event<const MenuRequest&> menuRequests;
    // Where a point of the world is seen on the screen; the picture answers.
    std::function<Vector2(Vector3)> placeOnScreen = [](Vector3) { return Vector2{}; };

    // --- What the HUD and the menus are doing
    bool inventoryIsOpen = false;
    bool playsOwnMusic = false; // that of the music page, which goes on from map to map
    PausePicture pausePicture = PausePicture::None;

    void SetSkill(int32_t newSkill) { skill = std::clamp(newSkill, 0, HighestSkill); }
};

inline GameState& Game() {
    return The<GameState>();
}

// The local player's entity, none in the main menu.
inline PlayerCharacter* Player() {
    return Game().player;
}

// A level runs, with the player in it.
inline bool IsPlaying() {
    return Game().flow == FlowState::Playing && Player() && HasLevel();
}

inline void ShowEffect(const EffectEvent& event) {
    Game().effects(event);
}
inline void ShowInHud(const HudEvent& event) {
    Game().hudEvents(event);
}
inline void RequestMap(std::string_view request) {
    Game().mapRequests(request);
}
inline void AskMenus(const MenuRequest& request) {
    Game().menuRequests(request);
}
