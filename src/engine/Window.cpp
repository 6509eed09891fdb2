#include "engine/Window.h"

#include <algorithm>
#include <SDL.h>
#include <stdexcept>

namespace engine {

static std::runtime_error NoWindow() {
    return std::runtime_error(std::string("No window can be opened: ") + SDL_GetError());
}

void Window::ShowError(const std::string& text) {
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, "Amber", text.c_str(), nullptr);
}

std::unique_ptr<Window> Window::Open(const std::string& title, int width, int height) {
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) throw NoWindow();
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 4);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 5);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
    SDL_Window* window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                                          SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (!window) {
        const std::runtime_error reason = NoWindow();
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        throw reason;
    }
    SDL_ShowCursor(SDL_DISABLE);
    return std::unique_ptr<Window>(new Window(window));
}

Window::~Window() {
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

void Window::SetTitle(const std::string& title) {
    SDL_SetWindowTitle(window, title.c_str());
}

void Window::SetSize(int width, int height, bool fullScreen) {
    if (!fullScreen) SDL_SetWindowFullscreen(window, 0);
    SDL_SetWindowSize(window, width, height);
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
