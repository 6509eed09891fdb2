#pragma once

#include <span>
#include <string>

namespace engine {

// What the program was asked to do when it was started.
struct LaunchOptions {
    bool headless = false; // no window and no sound device
    bool draw = false;     // headless, but with pictures for screenshots
    int frames = 0;        // ends after so many; 0: runs until somebody quits
    std::string input{};   // file of written device events
    std::string map{};     // starts there instead of in the menu
    std::string content{}; // folder of the game's files
    std::string data{};    // folder for saves and settings
    bool help = false;

    // Throws std::invalid_argument with a text for the user when an option is unknown or lacks its value.
    static LaunchOptions Parse(std::span<char* const> arguments);
    static const char* Usage();
};

} // namespace engine
