#pragma once

#include "entities/MapKeys.h"

#include <cstdint>
#include <string_view>
#include <vector>

// On which skills a thing is left out, whatever its kind.
namespace SkillOption {
inline constexpr int32_t NotOnPeaceful = 0x100;
inline constexpr int32_t NotOnEasy = 0x200;
inline constexpr int32_t NotFromNormal = 0x400; // nor on any harder one
inline constexpr int32_t All = 0x1F00;
} // namespace SkillOption

// Levels choose by words what things of a kind can be, and their blocks hold the sum of those options. False if the
// kind has no such word.
bool AddOption(std::vector<MapKeys::Pair>& keys, int32_t kind, std::string_view word);
