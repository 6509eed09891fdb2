#pragma once

#include <string_view>

// The saves that the game makes in each slot.
namespace SaveNames {
inline constexpr std::string_view Quick = "quick";
inline constexpr std::string_view MapChange = "change"; // after each change of maps
inline constexpr std::string_view UnitEntry = "entry";  // where a unit of maps was entered
inline constexpr std::string_view All[] = {Quick, MapChange, UnitEntry};
} // namespace SaveNames
