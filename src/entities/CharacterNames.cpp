/*
 * Leads from person numbers to display names and keys, and from names back to numbers. Names and
 * the Person enum expand the same People.inc, so a person's number is also the index into Names
 * and Keys.
 */
#include "entities/CharacterNames.h"

#include "foundation/Numbers.h"

#include <algorithm>
#include <array>
#include <string>

namespace {

constexpr std::array<std::string_view, Person::Count> Names{
#define PERSON(name, shown) shown,
#include "entities/People.inc"
};

std::string MakeKey(std::string_view name) {
    std::string key = ToLower(name);
    std::erase(key, ' ');
    return key;
}

// Built once at the first call and kept, so the views that Key returns stay valid.
const std::array<std::string, Names.size()>& Keys() {
    static const auto keys = [] {
        std::array<std::string, Names.size()> made;
        std::ranges::transform(Names, made.begin(), MakeKey);
        return made;
    }();
    return keys;
}

} // namespace

std::string_view CharacterNames::DisplayName(int32_t person) {
    return person >= 0 && person < Person::Count ? Names[person] : Names[Person::Stranger];
}

// Needs a number from 0 to Count - 1; the fallback to Stranger is DisplayName's alone.
std::string_view CharacterNames::Key(int32_t person) {
    return Keys()[person];
}

int32_t CharacterNames::Find(std::string_view name) {
    auto found = std::ranges::find(Keys(), MakeKey(name));
    return found == Keys().end() ? 0 : static_cast<int32_t>(found - Keys().begin());
}
