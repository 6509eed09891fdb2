#pragma once

#include <cstdint>
#include <string_view>

// Who is who in the story: Character::person.
namespace Person {
enum : int32_t {
#define PERSON(name, shown) name,
#include "entities/People.inc"
    Count,
};
} // namespace Person

namespace CharacterNames {

std::string_view DisplayName(int32_t person);
// The display name in lower case and without blanks, by which recordings are named, too.
std::string_view Key(int32_t person);
// 0, the nameless, for a name that nobody has. Case and blanks don't matter.
int32_t Find(std::string_view name);

} // namespace CharacterNames
