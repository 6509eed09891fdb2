#pragma once

#include "app/GameServices.h"
#include "engine/Program.h"
#include "engine/Routine.h"
#include "entities/GameState.h"
#include "game/flow/MapGroupTable.h"
#include "menus/PlayerInput.h"

#include <string>
#include <vector>

// The game as the engine sees it: it drives everything else, frame by frame.
class MainController : public engine::Program {
public:
    // A map's name starts the game there instead of in the menu. Throws std::runtime_error when there is no such map.
    explicit MainController(MapGroupTable groups, std::string firstMap = {});

    // What each step of the run has cost, in seconds.
    const std::vector<float>& StepCosts() const { return stepCosts; }

    void Update() override;
    void LateUpdate() override;
    void Draw() override;

private:
    // How far it has got, pass by pass.
    struct PauseBlur {
        int32_t passes = 0;
        float untilNext = 0; // seconds
    };

    void Begin();
    void UpdatePause();
    void HandlePanelKeys();
    void BlurPausePicture();
    void AdvanceFlow();
    int RunSteps(float seconds);
    void RunShownStep();
    void RunStep();
    void HandlePictureKeys();
    void UpdatePlayer(float seconds, int steps);
    void SkipFilm();
    float ShownFraction() const;

    GameServices services;
    GameState& state = *services.state;
    int framesToBegin = 10;     // window and targets find their size in them
    float frameAccumulator = 0; // seconds that no step has used yet
    bool pictureIsCovered = false;
    bool indoorUpdatePending = false;
    PauseBlur pauseBlur;
    engine::RoutineHandle screenshot;
    const std::string firstMap;
    PlayerInput playerInput;
    std::vector<float> stepCosts;
};
