#pragma once

#include <cstdint>
#include <string_view>

// Who is who in the story. A map gives a character his name; code knows him by his number.
namespace CharacterNames {

inline constexpr int32_t Count = 112;
inline constexpr int32_t Player = 101;

std::string_view DisplayName(int32_t number);
// The display name in lower case and without blanks, by which recordings are named, too.
std::string_view Key(int32_t number);
// 0, the nameless, for a name that nobody has. Case and blanks don't matter.
int32_t Find(std::string_view name);

} // namespace CharacterNames
