#pragma once

#include "app/GameServices.h"
#include "engine/Behaviour.h"
#include "entities/GameState.h"
#include "game/flow/MapUnitTable.h"
#include "menus/PlayerInput.h"

#include <optional>
#include <string>
#include <vector>

// The game as the engine sees it: one behaviour that drives everything else, frame by frame.
class MainController : public engine::Behaviour {
public:
    // A map's name starts the game there instead of in the menu. With a seed, chance is the same in every run.
    explicit MainController(MapUnitTable units, std::string firstMap = {}, std::optional<uint64_t> randomSeed = {})
        : services(std::move(units)), firstMap(std::move(firstMap)), randomSeed(randomSeed) {}

    // What each step of the run has cost, in seconds.
    const std::vector<float>& StepCosts() const { return stepCosts; }

protected:
    void Awake() override;
    void Update() override;
    void LateUpdate() override;
    void AfterCameraRender(engine::Camera& camera) override;

private:
    void CountDownToStart();
    void UpdatePause();
    void HandlePanelKeys();
    void BlurPausedFrame();
    void AdvanceFlow();
    int RunSteps(float seconds);
    void RunStep();
    void HandlePictureKeys();
    void UpdatePlayer(float seconds, int steps);
    float ShownFraction() const;
    void SkipSequence(PlayerEntity& player);
    void TakeScreenshot();

    GameServices services;
    GameState& state = *services.state;
    int32_t startupCountdown = 0; // frames
    bool startupPending = false;
    float frameAccumulator = 0; // seconds that no step has used yet
    bool indoorUpdatePending = false;
    bool screenshotPending = false;
    int32_t screenshotDelay = 0; // pictures until it is taken
    std::string firstMap;
    std::optional<uint64_t> randomSeed;
    PlayerInput playerInput;
    engine::Camera* gameCamera = nullptr;
    std::vector<float> stepCosts;
};
