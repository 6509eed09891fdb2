#include "app/MainController.h"

#include "app/Screenshot.h"
#include "assets/map/MapFormat.h"
#include "assets/settings/DisplaySettings.h"
#include "assets/settings/GeneralSettings.h"
#include "engine/Application.h"
#include "engine/audio/AudioRuntime.h"
#include "engine/input/InputSystem.h"
#include "engine/Screen.h"
#include "engine/Time.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/HudEvent.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "entities/ProfileRecord.h"
#include "game/flow/GameFlowController.h"
#include "game/GameStep.h"
#include "game/saves/ProfileFile.h"
#include "game/saves/SettingsManager.h"
#include "hud/Blink.h"
#include "hud/HudController.h"
#include "hud/InteractionPrompts.h"
#include "input/InputManager.h"
#include "input/PlayerAction.h"
#include "menus/UiRoot.h"
#include "player/PlayerCommands.h"
#include "player/PlayerEntity.h"
#include "render/effects/EffectsManager.h"
#include "render/post/BlurEffect.h"
#include "render/WorldRenderer.h"
#include "story/films/Film.h"
#include "story/objectives/Achievements.h"
#include "world/collision/CollisionWorld.h"
#include "world/lights/Lighting.h"
#include "world/physics/Pose.h"
#include "world/sound/SoundSystem.h"

#include <chrono>
#include <stdexcept>
#include <utility>

using engine::Time;

MainController::MainController(MapGroupTable groups, std::string map)
    : services(std::move(groups)), firstMap(std::move(map)) {
    if (!firstMap.empty() && !Flow().HasMapFor(firstMap)) throw std::runtime_error("There is no map " + firstMap + ".");
    engine::Application::targetFrameRate = -1;
    Settings().LoadAndApply();
    Profile() = LoadProfile();
    state.runActive = GeneralOptions().alwaysRun;
    Settings().ChooseHud();
    Ui().BuildPages();
    UnlockedAchievements().Load();
}

void MainController::Update() {
    if (framesToBegin > 0) {
        if (--framesToBegin == 0) Begin();
        return;
    }
    Ui().Update();
    Hud().UpdatePanels();
    UpdatePause();
    HandlePanelKeys();
    if (state.pausePicture == PausePicture::Taken) return BlurPausePicture();
    pauseBlur = {};

    int steps = 0;
    const bool wasCovered = std::exchange(pictureIsCovered, Hud().cover.IsShown()); // nothing happens to him unseen
    if (Game().flow != FlowState::Playing) AdvanceFlow();
    else if (IsPlaying() && !wasCovered) steps = RunSteps(Time::DeltaTime());
    if (!LocalPlayer()) return;
    HandlePictureKeys();
    UpdatePlayer(Time::DeltaTime(), steps);
    if (!IsPlaying()) return;
    Renderer().UpdateView(*Player(), ShownFraction());
    Sound().ListenWith(*Player());
}

// How far between the last two states of the world the picture stands: it runs a step behind, so that everything moves
// evenly at every frame rate.
float MainController::ShownFraction() const {
    return frameAccumulator / StepSeconds;
}

void MainController::Begin() {
    if (firstMap.empty()) Ui().titleScreen.Show();
    else Flow().StartNewGame(firstMap);
}

// An open menu stops the time and freezes the picture; its end lets both go on.
void MainController::UpdatePause() {
    const bool isFrozen = state.pausePicture != PausePicture::None;
    if (Ui().IsMenuOpen()) {
        if (!isFrozen) state.pausePicture = PausePicture::Asked;
        Time::SetTimeScale(0);
    } else if (isFrozen) {
        state.pausePicture = PausePicture::None;
        Time::SetTimeScale(state.gameSpeed);
    }
}

void MainController::BlurPausePicture() {
    constexpr int32_t passes = 11;
    constexpr float secondsBetween = 0.05f;
    if (pauseBlur.passes == passes) return;
    pauseBlur.untilNext -= Time::UnscaledDeltaTime();
    if (pauseBlur.untilNext > 0) return;
    pauseBlur.untilNext += secondsBetween;
    Blur().BlurOnUpdate(pauseBlur.passes++);
}

void MainController::AdvanceFlow() {
    Flow().RunStep();
    if (!IsPlaying()) return;
    // The first step ends the way here, the second is the level's own.
    RunStep();
    RunStep();
}

int MainController::RunSteps(float seconds) {
    int steps = 0;
    frameAccumulator += seconds;
    for (; frameAccumulator >= StepSeconds; ++steps) {
        frameAccumulator -= StepSeconds;
        RunShownStep();
        if (!IsPlaying()) return 0;
    }
    Effects().BuildMeshes((1 - ShownFraction()) * StepSeconds);
    Lights().Animate(seconds);
    return steps;
}

void MainController::RunShownStep() {
    Effects().BeginStep();
    Effects().Update(*Player(), StepSeconds);
    RunStep();
    indoorUpdatePending = true;
    if (!IsPlaying()) frameAccumulator = 0; // another map begins: what is left of the frame belongs to nobody
}

void MainController::RunStep() {
    using Clock = std::chrono::steady_clock;
    const Clock::time_point start = Clock::now();
    RunLevelStep();
    if (engine::Screen::IsShown()) return; // only headless runs end with their figures
    stepCosts.push_back(std::chrono::duration<float>(Clock::now() - start).count());
}

static bool Pressed(PlayerAction action) {
    return Input().Button(action).PressedThisFrame();
}

// Journal and carried items open and close by keys of their own.
void MainController::HandlePanelKeys() {
    const PlayerEntity* player = LocalPlayer();
    if (!IsPlaying() || !player->IsAlive()) return;
    const bool shift = engine::InputSystem::Keyboard().Find("leftShift")->IsPressed();
    const bool journal = Pressed(PlayerAction::Journal);
    const bool items = Pressed(PlayerAction::Inventory) && !shift;
    if (!items && !(journal && !Level().isShop)) return;
    if (Ui().IsMenuOpen() || IsFilmRunning()) return;

    InventoryScreen& screen = Hud().inventoryScreen;
    const InventoryPage page = journal ? InventoryPage::Journal : InventoryPage::Items;
    if (screen.IsOpen() && screen.IsPageShown(page)) return screen.SetOpen(false);
    Hud().ClosePanels();
    screen.SetOpen(true);
    screen.ClickTab(page);
}

void MainController::HandlePictureKeys() {
    if (Pressed(PlayerAction::Screenshot) && !screenshot.IsRunning())
        screenshot = engine::Routines().Start(TakeScreenshot());
    if (Pressed(PlayerAction::SwitchVisualStyle)) {
        SettingsManager& settings = Settings();
        const bool isRich = settings.applied.display.visualStyle == VisualStyle::Rich;
        settings.pending.display.visualStyle = isRich ? VisualStyle::Plain : VisualStyle::Rich;
        settings.ApplyDisplay();
        settings.Save(); // he may quit without going back from a page
    }
}

static Film* ShownFilm() {
    return static_cast<Film*>(LocalPlayer()->Record().film.Get());
}

// Whoever skips a film finds everything as if he had watched it: its time passes at once, unseen and unheard.
void MainController::SkipFilm() {
    constexpr int longest = 120 * 60; // steps: some pictures stay until they are skipped
    const Film* film = ShownFilm();
    if (!film || !film->CanBeSkipped() || !Hud().skipPrompt.IsFull()) return;
    for (int step = 0; step < longest && IsPlaying() && ShownFilm() == film; ++step) {
        engine::AudioRuntime::UpdateUnheard(StepSeconds);
        RunShownStep();
    }
    if (IsPlaying() && ShownFilm() == film) ShownFilm()->PlayToEnd();
    if (IsPlaying()) RunSteps(0); // the picture learns of it all at once
    ShowInHud(News::SubtitlesCut{});
}

void MainController::UpdatePlayer(float seconds, int steps) {
    if (IsPlaying()) SkipFilm();
    if (IsPlaying()) PlayerInput::ReadSaveKeys();
    if (!IsPlaying() || IsFilmRunning()) return Hud().SetCaptionText("");
    Commands().LookForListener(*LocalPlayer());
    UpdateInteractionPrompt();
    playerInput.BuildUserCommand(*LocalPlayer(), seconds, steps);
}

// Indoors sounds different. The eyes decide: is there a roof above them that isn't the sky?
void MainController::LateUpdate() {
    constexpr float roofHeight = 256;
    constexpr int32_t openSurfaces = SurfaceFlag::Sky | SurfaceFlag::Cloth | SurfaceFlag::Soil;
    Blink::Update();
    Hud().Update();
    if (!indoorUpdatePending || !IsPlaying()) return;
    const PlayerEntity& player = *LocalPlayer();
    if (IsFilmRunning()) return Sound().SetIndoors(false);
    const Vector3 eye = ViewpointOf(player);
    const TraceResult roof = Collision().Trace(eye, eye + Vector3{0, 0, roofHeight}, &player, ContentMask::Player);
    const bool isIndoors = roof.fraction < 1 && !(roof.surface->flags & openSurfaces);
    Sound().SetIndoors(isIndoors);
    indoorUpdatePending = false;
}

void MainController::Draw() {
    if (Game().flow != FlowState::Playing) return;
    if (state.pausePicture == PausePicture::Taken) Blur().PresentPausedFrame();
    else if (IsPlaying()) Renderer().Render(*Player(), ShownFraction());
}
