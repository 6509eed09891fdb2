/*
 * Draws the world after a camera has rendered, and saves screenshots. AfterCameraRender moves a
 * pending screenshot along first, even outside play, and then presents either the captured pause
 * frame or the running world. TakeScreenshot keeps its place between calls in screenshotPending
 * and screenshotDelay.
 */
#include "app/MainController.h"
#include "engine/Application.h"
#include "engine/Screen.h"
#include "engine/ScreenCapture.h"
#include "entities/GameState.h"
#include "foundation/Log.h"
#include "hud/HudController.h"
#include "player/PlayerEntity.h"
#include "render/post/BlurEffect.h"
#include "render/WorldRenderer.h"

#include <filesystem>
#include <fmt/format.h>

void MainController::AfterCameraRender(engine::Camera& camera) {
    if (&camera != gameCamera) return;
    if (screenshotPending) TakeScreenshot();
    if (Game().flow != FlowState::Playing) return;
    if (!engine::Screen::IsShown() && !engine::ScreenCapture::IsPending()) return; // nobody sees this frame
    if (state.pausedFrameCaptured) Blur().PresentPausedFrame();
    else if (IsPlaying()) Renderer().Render(*Player(), camera, ShownFraction());
}

// The first name that is still free.
static std::string NextScreenshotPath(const std::filesystem::path& folder) {
    constexpr int nameCount = 10000;
    std::filesystem::create_directories(folder);
    for (int index = 0; index < nameCount; ++index) {
        const std::filesystem::path path = folder / fmt::format("shot{:04}.png", index);
        if (!std::filesystem::exists(path)) return path;
    }
    // Reached once shot0000 to shot9999 are all taken; this name is returned even if it exists.
    return folder / "shot.png";
}

// Over three frames, since the HUD is drawn after the world: without HUD, taken, HUD back.
void MainController::TakeScreenshot() {
    // With a delay of 2, the first call hides the HUD and leaves 1, the second reaches 0 and
    // captures, and the third finds 0, shows the HUD and clears the pending flag.
    HudWidgets().SetHidden(screenshotDelay > 0);
    screenshotPending = screenshotDelay > 0;
    if (!screenshotPending || --screenshotDelay > 0) return;
    try {
        engine::ScreenCapture::CaptureScreenshot(
            NextScreenshotPath(std::filesystem::path(engine::Application::PersistentDataPath()) / "screenshots"));
    } catch (const std::filesystem::filesystem_error& error) {
        // The pending flag is still set here, so the next call brings the HUD back even after a
        // failure.
        LogError("no screenshot: {}", error.what());
    }
}
