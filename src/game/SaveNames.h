#pragma once

#include <string_view>

// The saves that the game makes in each slot.
namespace SaveNames {
inline constexpr std::string_view Quick = "quick";
inline constexpr std::string_view MapChange = "change"; // after each change of maps
inline constexpr std::string_view GroupEntry = "entry"; // where a group of maps was entered
inline constexpr std::string_view All[] = {Quick, MapChange, GroupEntry};
} // namespace SaveNames
