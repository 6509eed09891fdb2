#pragma once

#include "game/saves/SaveGameRoot.h"

#include <cstdint>
#include <future>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// The saves of the slots 1 to 3: a folder each, with two files for each save name.
namespace SaveFiles {

// Writes a save under each of the names while the game goes on; all else here waits for that. False, with the reason in
// the log and the old files untouched, when anything fails.
std::shared_future<bool> WriteBehind(int32_t slot, std::vector<std::string> names, SaveGameRoot save);
void WaitUntilWritten();
bool Write(int32_t slot, std::string_view saveName, SaveGameRoot save);
// None when there is no such save, or when it is damaged, which the log then tells.
std::optional<SaveGameRoot> Read(int32_t slot, std::string_view saveName);
// In the order in which they were made, whatever the clock said.
std::vector<std::string> ListNewestFirst(int32_t slot);
// Empty when the slot has no save that can be read.
std::string FindNewest(int32_t slot);
// Whether there is anything that a new game in the slot would destroy.
bool HasSaves(int32_t slot);
bool Exists(int32_t slot, std::string_view saveName);
// None when there is no such save, or when it can't be read.
std::optional<SaveSummary> ReadSummary(int32_t slot, std::string_view saveName);
// False, with the reason in the log, when something of it is left.
bool DeleteSlot(int32_t slot);

} // namespace SaveFiles
