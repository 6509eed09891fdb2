#pragma once

#include "engine/Window.h"

#include <vector>

namespace engine {

enum class FullScreenMode { ExclusiveFullScreen, FullScreenWindow, MaximizedWindow, Windowed };

// The picture's size and how it is shown. A headless run keeps what it is told and has a fixed list of resolutions.
class Screen {
public:
    // False in a headless run, where only screenshots show a frame.
    static bool IsShown() { return window; }

    static int Width() { return width; }
    static int Height() { return height; }
    // The size of the window, or in full screen that of the picture, which keeps the screen's shape.
    static void SetResolution(int width, int height, FullScreenMode mode);
    static std::vector<Resolution> Resolutions();
    // What the desktop uses now.
    static Resolution CurrentResolution();

    static void SetVerticalSync(int frames);

    static void ShowCursor(bool visible, bool locked);
    static bool CursorVisible() { return cursorVisible; }
    static bool CursorLocked() { return cursorLocked; }

private:
    friend class Host;
    static void Reset(Window* window, class Display* display);
    static void Resized(int windowWidth, int windowHeight);

    static inline Window* window = nullptr;
    static inline Display* display = nullptr;
    static inline int width = 1280, height = 720;
    static inline int chosenWidth = 0, chosenHeight = 0; // in full screen the picture has no more pixels than that
    static inline FullScreenMode mode = FullScreenMode::Windowed;
    static inline bool cursorVisible = true, cursorLocked = false;
};

} // namespace engine
