#pragma once

#include "game/saves/SaveGameRoot.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// The saves of the slots 1 to 3: a folder each, with two files for each save name.
namespace SaveFiles {

// False, with the reason in the log and the old files untouched, when anything fails.
bool Write(int32_t slot, std::string_view saveName, SaveGameRoot save);
// None when there is no such save, or when it is damaged, which the log then tells.
std::optional<SaveGameRoot> Read(int32_t slot, std::string_view saveName);
bool Copy(int32_t slot, std::string_view from, std::string_view to);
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
