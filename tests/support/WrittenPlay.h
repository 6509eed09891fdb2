#pragma once

#include <cstdint>
#include <functional>
#include <string>

// Plays the shipped game as a file says, one order a line; tests/walks/README.md lists the words. Whoever dies or gets
// nowhere goes on from his last save, as often as `reloads` says. Answers what went wrong, with the line, or nothing.
// Each line is printed with the player's place and health when `tells`; `begins` is called when the level has loaded.
// When `loadsOften`, he saves and loads the game after each line. A careful player tells at the end where he has died.
std::string RunWrittenPlay(const std::string& path, uint32_t seed, int reloads, bool tells = false,
                           const std::function<void()>& begins = {}, bool loadsOften = false);
