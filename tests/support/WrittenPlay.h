#pragma once

#include <cstdint>
#include <string>

// Plays a level of the shipped game as a file says, one order a line; tests/walks/README.md lists the words. Answers
// what went wrong, with the line, or nothing. Each line is printed with the player's place and health when `tells`.
std::string RunWrittenPlay(const std::string& path, uint32_t seed, bool tells = false);
