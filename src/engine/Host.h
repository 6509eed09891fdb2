#pragma once

#include "engine/LaunchOptions.h"

#include <memory>

namespace engine {

class Display;
class SdlInput;
class Window;
class WrittenInput;

// Everything the game runs in, from its making to its end. One at a time; a test makes one for itself.
class Host {
public:
    explicit Host(LaunchOptions options = {.headless = true});
    ~Host();
    Host(const Host&) = delete;
    Host& operator=(const Host&) = delete;

    const LaunchOptions& Options() const { return options; }
    Window* GetWindow() const { return window.get(); }
    void SetDisplay(std::unique_ptr<Display> display);
    // Written device events from now on, in place of those that the options name.
    void SetInput(WrittenInput input);

    // One frame that begins `seconds` after the last: devices, updates, routines, cameras.
    void Frame(double seconds);
    // Frames until somebody quits or the asked number is done. Headless ones last 1/60 s each, however long they take.
    void Run();

private:
    bool IsMinimised() const;
    void PumpEvents();
    void RenderCameras();
    void FollowSoundDevice();

    LaunchOptions options;
    std::unique_ptr<Window> window;
    std::unique_ptr<SdlInput> devices;
    std::unique_ptr<WrittenInput> writtenInput;
    std::unique_ptr<Display> display;
    bool hasSoundDevice = false; // or had one: another may come
    float nextSoundCheck = 0;
};

} // namespace engine
