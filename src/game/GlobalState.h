#pragma once

#include "entities/EntityRef.h"

#include <cstdint>
#include <memory>

class InputManager;
class SaveFileManager;
class SettingsManager;
struct ProfileRecord;
struct SystemsRoot;

// The state of the whole run. See Global() in Services.h.
struct GlobalState {
    GlobalState();
    ~GlobalState();
    GlobalState(const GlobalState&) = delete;
    GlobalState& operator=(const GlobalState&) = delete;

    // The one there is; whoever runs the game makes it.
    static inline GlobalState* current = nullptr;

    // --- What the services stand in
    std::unique_ptr<SaveFileManager> saveFileManager;
    std::unique_ptr<SettingsManager> settings;
    std::unique_ptr<InputManager> input;
    std::unique_ptr<SystemsRoot> systemsRoot;
    std::unique_ptr<ProfileRecord> profile;

    // --- The game in progress
    int32_t saveSlot = 0;           // 1 to 3
    bool sequenceOption = true;     // chosen with the new game; scripted sequences read it
    bool flowTextPageOpen = false;  // the end of the game is being told
    bool debugMenusEnabled = false; // before the menus are built; nothing in the game sets it

    // --- Fixed steps
    float frameAccumulator = 0; // seconds that no step has used yet
    bool indoorUpdatePending = false;
    float gameSpeed = 1; // time scale outside menus

    // --- Player input
    bool runActive = false;
    bool crouchActive = false;
    EntityRef lookedAtCharacter; // who is ready to be spoken to; the use button talks to him
    EntityRef aimAssistTarget;
    bool reloadRequested = false; // the dead player pressed a button; the next step looks for a save

    // --- The frozen picture behind menus. The world's next drawing makes it when it is asked for.
    bool pauseCaptureRequested = false;
    bool pausedFrameCaptured = false;
    int32_t pauseBlurStep = 0;
    float pauseBlurTimer = 0;

    // --- Screenshots and start-up
    bool screenshotPending = false;
    int32_t screenshotDelay = 0; // pictures until it is taken
    bool startupPending = false;
    int32_t startupCountdown = 0; // frames
};
