#pragma once

#include <cstdint>

// What the player can set out to do, a bit each. Bit 4 has the text "objective_4".
namespace Objective {
enum : uint64_t {
    BringLedger = 1 << 0,
    FindDrawing = 1 << 1,
    EnterStrongroom = 1 << 2,
    FindLedgerRoomKey = 1 << 3,
    FindSignet = 1 << 4,
    FindCrank = 1 << 5,
    SpeakWithAbbot = 1 << 6,
    EnterBellHouse = 1 << 7,
    FindVaultKey = 1 << 8,
    OpenReadingRoom = 1 << 9,
    BringPassport = 1 << 10,
    ExplainBells = 1 << 11,
    SearchStore = 1 << 12,
    BringTelegram = 1 << 13,
    FindWorksKey = 1 << 14,
    ReplaceFuse = 1 << 15,
    FindTelegram = 1 << 16,
    RemoveMechanic = 1 << 17,
    SpeakWithDalia = 1 << 18,
    TellDaliaOfScout = 1 << 19,
    FindRaiderLeader = 1 << 20,
    FindScout = 1 << 21,
    ReturnValveHandle = 1 << 22,
    ReplaceCoil = 1 << 23,
    RemoveGuardsQuietly = 1 << 24,
    FindBrassKey = 1 << 25,
    ReachLastHall = 1 << 26,
    All = 2 * ReachLastHall - 1, // up to the last one
};
} // namespace Objective
