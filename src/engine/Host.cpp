/*
 * Sets up the engine's services, drives a program frame by frame and resets the services at the
 * end. Run repeats Frame, which advances the time, gathers input, lets the program and its
 * routines act, then updates sound and draws. Window, display and written input may each be
 * absent, and the steps that need them are left out.
 */
#include "engine/Host.h"

#include "engine/Application.h"
#include "engine/audio/AudioRuntime.h"
#include "engine/audio/OpenAlOutput.h"
#include "engine/Display.h"
#include "engine/input/InputSystem.h"
#include "engine/input/SdlInput.h"
#include "engine/input/WrittenInput.h"
#include "engine/Localization.h"
#include "engine/Program.h"
#include "engine/Resources.h"
#include "engine/Routine.h"
#include "engine/Screen.h"
#include "engine/ScreenCapture.h"
#include "engine/Time.h"
#include "engine/Window.h"
#include "foundation/Log.h"

#include <algorithm>
#include <chrono>
#include <malloc.h>
#include <SDL.h>
#include <thread>

namespace engine {

namespace {

// The game's files lie beside the program.
std::string DefaultContentFolder() {
    char* folder = SDL_GetBasePath();
    // SDL's path ends with a separator. Without a path the folder is relative to the working
    // directory.
    std::string content = std::string(folder ? folder : "") + "content";
    SDL_free(folder);
    return content;
}

} // namespace

// Or the room of pictures and models that were unpacked once would stay with the threads that did it.
static void GiveBackLargeBlocks() {
    // In glibc, setting the threshold also ends its automatic growth, so blocks of 1 MiB and more
    // keep going straight back to the system when freed. With one arena, all threads share the
    // same free memory.
    constexpr int large = 1 << 20;
    mallopt(M_MMAP_THRESHOLD, large);
    mallopt(M_ARENA_MAX, 1);
}

Host::Host(LaunchOptions launch) : options(std::move(launch)) {
    GiveBackLargeBlocks();
    Time::Reset();
    Application::Reset();
    Application::SetPersistentDataPath(options.data.empty() ? Application::DefaultDataPath() : options.data);
    Resources::SetContentFolder(options.content.empty() ? DefaultContentFolder() : options.content);
    if (!options.input.empty()) writtenInput = std::make_unique<WrittenInput>(WrittenInput::ReadFile(options.input));
    SDL_SetHint(SDL_HINT_QUIT_ON_LAST_WINDOW_CLOSE, "0"); // the game may ask first
    if (!options.headless) window = Window::Open(1280, 720);
    if (window) devices = std::make_unique<SdlInput>(*window);
    Screen::Reset(window.get(), nullptr);
    AudioRuntime::Reset(options.headless ? nullptr : OpenAlOutput::Open());
    // Remembered from the start: a run that began without a device never looks for one later.
    hasSoundDevice = AudioRuntime::HasOutput();
}

Host::~Host() {
    Routines().StopAll();
    AudioRuntime::Reset(nullptr);
    InputSystem::Reset();
    Resources::Reset();
    Localization::Reset();
    // The members are destroyed after this body, so Screen is given null before window and display
    // go.
    Screen::Reset(nullptr, nullptr);
}

void Host::SetDisplay(std::unique_ptr<Display> newDisplay) {
    display = std::move(newDisplay);
    Screen::Reset(window.get(), display.get());
}

void Host::SetInput(WrittenInput input) {
    writtenInput = std::make_unique<WrittenInput>(std::move(input));
}

void Host::Frame(double seconds) {
    Time::Advance(seconds);
    InputSystem::BeginFrame();
    if (window) PumpEvents();
    if (writtenInput) writtenInput->Play(Time::FrameCount());
    Tell(&Program::Update);
    Routines().Step(false);
    Tell(&Program::LateUpdate);
    if (hasSoundDevice) FollowSoundDevice();
    AudioRuntime::Update(Time::UnscaledDeltaTime());
    if (!IsMinimised()) DrawFrame();
    // This second step comes even when nothing was drawn, so routines also get it in headless and
    // minimised runs.
    Routines().Step(true);
}

void Host::Tell(void (Program::*message)()) {
    if (!program) return;
    try {
        (program->*message)();
    } catch (const std::exception& error) {
        LogError("{}", error.what());
    }
}

// Who pulls out his headphones hears the game from whatever is left.
void Host::FollowSoundDevice() {
    constexpr float interval = 1;
    if (Time::UnscaledNow() < nextSoundCheck) return;
    // hasSoundDevice stays true, so when no device can be opened the next try follows a second
    // later.
    nextSoundCheck = Time::UnscaledNow() + interval;
    if (AudioRuntime::HasOutput()) return;
    AudioRuntime::SetOutput(nullptr); // the library knows one at a time
    AudioRuntime::SetOutput(OpenAlOutput::Open());
}

bool Host::IsMinimised() const {
    return window && window->IsMinimised();
}

void Host::PumpEvents() {
    SDL_Event event;
    while (SDL_PollEvent(&event)) {
        if (event.type == SDL_QUIT) Application::Quit(); // by a signal, or with the desktop
        // With the hint set in the constructor, closing the last window brings no SDL_QUIT, so it
        // ends in Close and not in Quit.
        if (event.type == SDL_WINDOWEVENT && event.window.event == SDL_WINDOWEVENT_CLOSE) Application::Close();
        if (event.type == SDL_WINDOWEVENT && event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED)
            Screen::Resized(window->Width(), window->Height());
        devices->Handle(event);
    }
    bool wasFocused = Application::IsFocused();
    Application::SetFocused(window->HasFocus());
    // Keys let go while another window has the focus send no event here and would seem held.
    // Comparing before and after releases them once for each loss of focus.
    if (wasFocused && !Application::IsFocused()) InputSystem::ReleaseAll();
}

void Host::DrawFrame() {
    // Taken out before any return, so a request that can't be met isn't repeated in the next
    // frame. While the window is minimised this isn't reached, and the request waits.
    const std::string screenshot = std::exchange(ScreenCapture::pending, {});
    if (!window && screenshot.empty()) return; // nobody sees this frame
    if (!display) return LogWarning("{}: no picture, nothing is drawn in this run", screenshot);
    display->BeginFrame();
    Tell(&Program::Draw);
    display->DrawOverlay();
    if (!screenshot.empty()) display->SavePicture(screenshot);
    display->Present();
}

void Host::Run(Program& newProgram) {
    SetProgram(newProgram);
    using Clock = std::chrono::steady_clock;
    constexpr int evenRate = 60, minimisedRate = 20;
    const bool isEven = options.headless || writtenInput; // so that written input always leads the same way
    Clock::time_point last = Clock::now();
    while (!program->IsDone() && !Application::IsQuitting() &&
           (options.frames == 0 || Time::FrameCount() < options.frames)) {
        Clock::time_point start = Clock::now();
        // By the real clock the first frame lasts almost 0 seconds, as `last` was read just
        // before.
        Frame(isEven ? 1.0 / evenRate : std::chrono::duration<double>(start - last).count());
        last = start;
        const int rate = IsMinimised() ? minimisedRate : isEven ? evenRate : Application::targetFrameRate;
        // The sleep counts from the start of the frame: at a rate of 60, one that took 10 ms
        // sleeps about 6.7 ms more, and one that took 20 ms not at all. A rate of 0 or below means
        // no sleep.
        if (!options.headless && rate > 0)
            std::this_thread::sleep_until(start + std::chrono::nanoseconds(std::chrono::seconds(1)) / rate);
    }
}

} // namespace engine
