#pragma once

#include "engine/LaunchOptions.h"

#include <memory>

namespace engine {

class Display;
class Program;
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

    // The program that takes part in frames from now on. It has to outlive them.
    void SetProgram(Program& newProgram) { program = &newProgram; }
    // One frame that begins `seconds` after the last: devices, the program with its routines, sound, the picture.
    void Frame(double seconds);
    // Frames until the program is done, somebody quits or the asked number is reached. Headless ones last 1/60 s each,
    // however long they take.
    void Run(Program& newProgram);

private:
    bool IsMinimised() const;
    void PumpEvents();
    // An error ends only what the program was doing, not the run.
    void Tell(void (Program::*message)());
    void DrawFrame();
    void FollowSoundDevice();

    LaunchOptions options;
    std::unique_ptr<Window> window;
    std::unique_ptr<SdlInput> devices;
    std::unique_ptr<WrittenInput> writtenInput;
    std::unique_ptr<Display> display;
    Program* program = nullptr;
    bool hasSoundDevice = false; // or had one: another may come
    float nextSoundCheck = 0;
};

} // namespace engine
