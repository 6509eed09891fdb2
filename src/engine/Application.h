#pragma once

#include "engine/Event.h"

#include <functional>
#include <string>

namespace engine {

// The program as the desktop sees it.
class Application {
public:
    static constexpr const char* Name = "Amber";

    // Where saves and settings go: as asked for at the start, else the user's data folder after the XDG rules.
    static const std::string& PersistentDataPath() { return dataPath; }
    static void SetPersistentDataPath(std::string path);
    // The user's data folder for this program.
    static std::string DefaultDataPath();

    // Ends the run after this frame.
    static void Quit(int exitCode = 0);
    static bool IsQuitting() { return quitting; }
    static int ExitCode() { return exitCode; }

    // The button of the window was pressed: ends the run, unless somebody has something to ask first and answers true.
    static void Close();
    static inline std::function<bool()> asksBeforeClosing;

    static bool IsFocused() { return focused; }
    static void SetFocused(bool focused);
    static inline Event<bool> focusChanged;

    // Frames a second at most; -1: as many as the display takes.
    static inline int targetFrameRate = -1;

    static void Reset();

private:
    static inline std::string dataPath;
    static inline bool quitting = false, focused = true;
    static inline int exitCode = 0;
};

} // namespace engine
