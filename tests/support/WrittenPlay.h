#pragma once

#include <cstdint>
#include <functional>
#include <string>

// Plays a level of the shipped game as a file says, one order a line; tests/walks/README.md lists the words. Answers
// what went wrong, with the line, or nothing. Each line is printed with the player's place and health when `tells`;
// `begins` is called when the level has loaded.
std::string RunWrittenPlay(const std::string& path, uint32_t seed, bool tells = false,
                           const std::function<void()>& begins = {});
