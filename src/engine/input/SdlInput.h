#pragma once

union SDL_Event;

namespace engine {

class Window;

// Brings what SDL reports of keyboard, mouse and gamepads to the devices.
class SdlInput {
public:
    explicit SdlInput(const Window& window);
    ~SdlInput();
    SdlInput(const SdlInput&) = delete;
    SdlInput& operator=(const SdlInput&) = delete;

    void Handle(const SDL_Event& event);

private:
    void NameKeys();

    const Window& window;
};

} // namespace engine
