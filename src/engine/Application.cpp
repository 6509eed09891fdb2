/*
 * Keeps the program's data folder, focus and quit request in static state that Reset puts back to
 * its defaults.
 */
#include "engine/Application.h"

#include <cstdlib>
#include <utility>

namespace engine {

namespace {

constexpr const char* FolderName = "shooter"; // older than the name, and full of saves

// Relative paths in these variables don't count.
std::string FolderFromEnvironment(const char* variable) {
    const char* value = std::getenv(variable);
    // An unset variable gives null, and an empty one fails the test for the slash.
    return value && value[0] == '/' ? value : "";
}

} // namespace

void Application::SetPersistentDataPath(std::string path) {
    dataPath = std::move(path);
}

std::string Application::DefaultDataPath() {
    std::string folder = FolderFromEnvironment("XDG_DATA_HOME");
    if (folder.empty()) {
        std::string home = FolderFromEnvironment("HOME");
        // Without a usable HOME the data goes below /tmp.
        folder = (home.empty() ? "/tmp" : home) + "/.local/share";
    }
    return folder + "/" + FolderName;
}

void Application::Quit(int code) {
    quitting = true;
    exitCode = code;
}

void Application::SetFocused(bool now) {
    if (focused == now) return;
    // Set before the event, so that listeners already read the new state.
    focused = now;
    focusChanged(now);
}

void Application::Close() {
    // With no function set the run ends at once.
    if (!asksBeforeClosing || !asksBeforeClosing()) Quit();
}

void Application::Reset() {
    dataPath.clear();
    quitting = false;
    exitCode = 0;
    focused = true;
    // Listeners are dropped as well and must subscribe again.
    focusChanged.Clear();
    targetFrameRate = -1;
    asksBeforeClosing = {};
}

} // namespace engine
