/*
 * Takes a picture of the game without its HUD, spread over several frames: hide, wait a frame so
 * that one is drawn without the HUD, capture, wait again, show. Files are numbered upwards in a
 * folder that is made when needed.
 */
#include "app/Screenshot.h"

#include "engine/Application.h"
#include "engine/ScreenCapture.h"
#include "foundation/Log.h"
#include "hud/HudController.h"

#include <filesystem>
#include <fmt/format.h>

// The first name that is still free.
static std::string NextScreenshotPath(const std::filesystem::path& folder) {
    constexpr int nameCount = 10000;
    std::filesystem::create_directories(folder);
    for (int index = 0; index < nameCount; ++index) {
        const std::filesystem::path path = folder / fmt::format("shot{:04}.png", index);
        if (!std::filesystem::exists(path)) return path;
    }
    // Reached only when shot0000.png to shot9999.png are all taken.
    return folder / "shot.png";
}

engine::Routine TakeScreenshot() {
    const bool wasHidden = Hud().IsHidden();
    Hud().SetHidden(true);
    co_await engine::NextFrame{};
    try {
        engine::ScreenCapture::CaptureScreenshot(
            NextScreenshotPath(std::filesystem::path(engine::Application::PersistentDataPath()) / "screenshots"));
    } catch (const std::filesystem::filesystem_error& error) {
        // Caught here so that the routine goes on and brings the HUD back even when the folder
        // can't be made.
        LogError("no screenshot: {}", error.what());
    }
    co_await engine::NextFrame{};
    if (!wasHidden) Hud().SetHidden(false);
}
