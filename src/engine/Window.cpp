#include "engine/Window.h"

#include "engine/Application.h"

#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <SDL.h>
#include <stdexcept>
#include <string_view>

namespace engine {

static std::runtime_error NoWindow() {
    return std::runtime_error(std::string("No window can be opened: ") + SDL_GetError());
}

void Window::ShowError(const std::string& text) {
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, Application::Name, text.c_str(), nullptr);
}

std::unique_ptr<Window> Window::Open(int width, int height) {
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) throw NoWindow();
    const std::string_view driver = SDL_GetCurrentVideoDriver(); // without a display it would play where nobody looks
    if ((driver == "offscreen" || driver == "dummy") && !std::getenv("SDL_VIDEODRIVER")) {
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        throw std::runtime_error("No window can be opened: there is no display.");
    }
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 4);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 5);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
    SDL_Window* window = SDL_CreateWindow(Application::Name, SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width,
                                          height, SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (!window) {
        const std::runtime_error reason = NoWindow();
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        throw reason;
    }
    SDL_SetWindowMinimumSize(window, 320, 200); // one that is closed smaller would be found as small again
    SDL_ShowCursor(SDL_DISABLE);
    SDL_StopTextInput(); // else input methods keep the letters that one walks with
    return std::unique_ptr<Window>(new Window(window));
}

Window::~Window() {
    if (!placeFile.empty()) WritePlace();
    SDL_DestroyWindow(window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

int Window::Width() const {
    int width = 0;
    SDL_GL_GetDrawableSize(window, &width, nullptr);
    return width;
}

int Window::Height() const {
    int height = 0;
    SDL_GL_GetDrawableSize(window, nullptr, &height);
    return height;
}

bool Window::HasFocus() const {
    return SDL_GetWindowFlags(window) & SDL_WINDOW_INPUT_FOCUS;
}

bool Window::IsMinimised() const {
    return SDL_GetWindowFlags(window) & SDL_WINDOW_MINIMIZED;
}

Vector2 Window::ToShare(int x, int y) const {
    int width = 1, height = 1;
    SDL_GetWindowSize(window, &width, &height);
    return {static_cast<float>(x) / width, 1 - static_cast<float>(y) / height};
}

void Window::KeepPlaceIn(const std::string& file) {
    placeFile = file;
    Place left;
    if (!(std::ifstream(file) >> left.x >> left.y >> left.width >> left.height >> left.chosenWidth >>
          left.chosenHeight))
        return;
    const SDL_Point titleBar{left.x + left.width / 2, left.y};
    SDL_PumpEvents(); // tells of the window's frame: else it would stand lower at each start
    for (int display = 0; display < SDL_GetNumVideoDisplays(); ++display) {
        SDL_Rect bounds;
        if (SDL_GetDisplayBounds(display, &bounds) != 0 || !SDL_PointInRect(&titleBar, &bounds)) continue;
        place = left; // else that monitor is gone
        SDL_SetWindowPosition(window, left.x, left.y);
    }
}

void Window::WritePlace() {
    SDL_Rect monitor;
    if (!(SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN_DESKTOP)) {
        SDL_GetWindowPosition(window, &place.x, &place.y);
        SDL_GetWindowSize(window, &place.width, &place.height);
    } else if (SDL_GetDisplayBounds(SDL_GetWindowDisplayIndex(window), &monitor) == 0) {
        place.x = monitor.x + (monitor.w - place.width) / 2;
        place.y = monitor.y + (monitor.h - place.height) / 2;
    }
    std::ofstream(placeFile) << place.x << ' ' << place.y << ' ' << place.width << ' ' << place.height << ' '
                             << place.chosenWidth << ' ' << place.chosenHeight << '\n';
}

// This one may be smaller than the last one was.
void Window::KeepOnScreen() {
    int top = 0, left = 0, bottom = 0, right = 0;
    SDL_Rect room;
    SDL_GetWindowBordersSize(window, &top, &left, &bottom, &right);
    if (SDL_GetDisplayUsableBounds(SDL_GetWindowDisplayIndex(window), &room) != 0) return;
    place.width = std::min(place.width, room.w - left - right);
    place.height = std::min(place.height, room.h - top - bottom);
    int x = 0, y = 0;
    SDL_GetWindowPosition(window, &x, &y);
    const int lastX = room.x + room.w - right - place.width, lastY = room.y + room.h - bottom - place.height;
    const int seenX = std::min(x, lastX), seenY = std::clamp(y, std::min(room.y + top, lastY), lastY);
    if (x != seenX || y != seenY) SDL_SetWindowPosition(window, seenX, seenY);
}

void Window::SetSize(int width, int height, bool fullScreen) {
    if (!fullScreen) SDL_SetWindowFullscreen(window, 0);
    if (width != place.chosenWidth || height != place.chosenHeight) place = {0, 0, width, height, width, height};
    KeepOnScreen();
    SDL_SetWindowSize(window, place.width, place.height);
    if (fullScreen) SDL_SetWindowFullscreen(window, SDL_WINDOW_FULLSCREEN_DESKTOP);
}

std::vector<Resolution> Window::Resolutions() const {
    std::vector<Resolution> list;
    int display = SDL_GetWindowDisplayIndex(window);
    for (int i = 0; i < SDL_GetNumDisplayModes(display); ++i) {
        SDL_DisplayMode mode;
        if (SDL_GetDisplayMode(display, i, &mode) == 0) list.push_back({mode.w, mode.h, mode.refresh_rate});
    }
    // smallest first, as the menus list them
    std::ranges::reverse(list);
    return list;
}

Resolution Window::DesktopResolution() const {
    SDL_DisplayMode mode;
    if (SDL_GetDesktopDisplayMode(SDL_GetWindowDisplayIndex(window), &mode) != 0) return {Width(), Height(), 60};
    return {mode.w, mode.h, mode.refresh_rate};
}

void Window::LockCursor(bool locked) {
    SDL_SetRelativeMouseMode(locked ? SDL_TRUE : SDL_FALSE);
}

} // namespace engine
