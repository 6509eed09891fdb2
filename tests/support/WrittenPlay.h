#pragma once

#include <cstdint>
#include <functional>
#include <string>

struct PlaySettings {
    uint32_t seed = 1;                 // of all chance
    int reloads = 20;                  // so often he goes on from his last save when he dies or gets nowhere
    bool tells = false;                // prints each line with his place and health
    bool loadsOften = false;           // he saves and loads the game after each line
    std::function<void()> begins = {}; // called when the level has loaded
};

// Plays the shipped game as a file says, one order a line; tests/walks/README.md lists the words. Answers what went
// wrong, with the line, or nothing. A careful player tells at the end where he has died.
std::string RunWrittenPlay(const std::string& path, const PlaySettings& settings = {});
