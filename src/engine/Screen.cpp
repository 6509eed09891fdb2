#include "engine/Screen.h"

#include "engine/Display.h"

#include <algorithm>
#include <cmath>

namespace engine {

void Screen::Reset(Window* newWindow, Display* newDisplay) {
    window = newWindow;
    display = newDisplay;
    width = window ? window->Width() : 1280;
    height = window ? window->Height() : 720;
    mode = FullScreenMode::Windowed;
    cursorVisible = true;
    cursorLocked = false;
}

void Screen::Resized(int windowWidth, int windowHeight) {
    float share = 1;
    if (window && mode != FullScreenMode::Windowed) {
        const Resolution desktop = window->DesktopResolution();
        share = std::min({share, static_cast<float>(chosenWidth) / static_cast<float>(desktop.width),
                          static_cast<float>(chosenHeight) / static_cast<float>(desktop.height)});
    }
    const auto part = [share](int length) { return static_cast<int>(std::lround(static_cast<float>(length) * share)); };
    const int newWidth = part(windowWidth), newHeight = part(windowHeight);
    if (newWidth == width && newHeight == height) return;
    width = newWidth;
    height = newHeight;
    if (display) display->Resize(width, height);
}

void Screen::SetResolution(int newWidth, int newHeight, FullScreenMode newMode) {
    mode = newMode;
    chosenWidth = newWidth;
    chosenHeight = newHeight;
    if (window) {
        window->SetSize(newWidth, newHeight, mode != FullScreenMode::Windowed);
        Resized(window->Width(), window->Height());
    } else {
        Resized(newWidth, newHeight);
    }
}

std::vector<Resolution> Screen::Resolutions() {
    if (window) return window->Resolutions();
    return {{1280, 720, 60}, {1600, 900, 60}, {1920, 1080, 60}, {2560, 1440, 60}, {3840, 2160, 60}};
}

Resolution Screen::CurrentResolution() {
    return window ? window->DesktopResolution() : Resolution{width, height, 60};
}

void Screen::SetVerticalSync(int frames) {
    if (display) display->SetVerticalSync(frames);
}

void Screen::ShowCursor(bool visible, bool locked) {
    cursorVisible = visible;
    cursorLocked = locked;
    if (window) window->LockCursor(locked);
}

} // namespace engine
