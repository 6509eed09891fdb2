#pragma once

#include <cstdint>

// What the player can achieve over all games, a bit each. Achievements.cpp names them for the file.
namespace Achievement {
enum : uint64_t {
    FirstHire = 1 << 0,
    LowestSkill = 1 << 1, // the game finished; five higher ones follow
    NeverDied = 1 << 7,
    AllKeepsakes = 1 << 8,
    AllObjectives = 1 << 9,
    CrakesKnife = 1 << 10,
    KilledByNetmakers = 1 << 11,
    HandedInSignet = 1 << 12,
    FoundPassport = 1 << 13,
    HeardBells = 1 << 14,
    BothOpenersLost = 1 << 15,
    DeliveredPassport = 1 << 16,
    SawFilmOfCopper = 1 << 17,
    MetRaiderLeader = 1 << 18,
    SawFilmOfDune = 1 << 19,
    BefriendedScout = 1 << 20,
    SawFilmOfEmber = 1 << 21,
    FreedPrisoners = 1 << 22,
    GuardsDiedQuietly = 1 << 23,
    FoundHiddenPlace = 1 << 24,
    ReachedLastHall = 1 << 25,
};
} // namespace Achievement
