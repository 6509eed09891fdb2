#pragma once

#include "foundation/Vector.h"

#include <memory>
#include <string>
#include <vector>

struct SDL_Window;

namespace engine {

struct Resolution {
    int width = 0, height = 0, refreshRate = 60;
    friend bool operator==(const Resolution&, const Resolution&) = default;
};

// The game's window on the desktop, ready for an OpenGL 4.5 core context. A headless run has none.
class Window {
public:
    // Throws std::runtime_error, with a text for the user, when there is no display.
    static std::unique_ptr<Window> Open(int width, int height);
    // In a box of its own, for whoever started the program without a terminal.
    static void ShowError(const std::string& text);
    ~Window();
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;

    SDL_Window* Native() const { return window; }

    // In pixels of its picture.
    int Width() const;
    int Height() const;
    bool HasFocus() const;
    bool IsMinimised() const;
    // How far a place in the window, as the desktop counts it, lies from its lower left corner: 1 is the other side.
    Vector2 ToShare(int x, int y) const;

    // Puts it where the file says that it was left, and writes down at its end where it is then.
    void KeepPlaceIn(const std::string& file);
    // A window that was drawn larger or smaller by hand keeps that until another size is chosen.
    void SetSize(int width, int height, bool fullScreen);
    std::vector<Resolution> Resolutions() const;
    Resolution DesktopResolution() const;
    // The desktop's own cursor is hidden over the window: the UI draws one.
    void LockCursor(bool locked);

private:
    explicit Window(SDL_Window* window) : window(window) {}
    void WritePlace();
    void KeepOnScreen();

    struct Place {
        int x = 0, y = 0, width = 0, height = 0;
        int chosenWidth = 0, chosenHeight = 0; // in the options
    };

    SDL_Window* window;
    std::string placeFile;
    Place place;
};

} // namespace engine
