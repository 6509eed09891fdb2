#pragma once

#include "levelreader/LevelArguments.h"

#include <algorithm>
#include <span>
#include <string_view>

// A word that a statement can begin with, and who reads the rest.
template <class Reader> struct LevelForm {
    std::string_view word;
    void (Reader::*read)(const LevelStatement&, LevelArguments&);
};

// False when none of the forms has this word.
template <class Reader>
bool ReadForm(Reader& reader, std::span<const LevelForm<Reader>> forms, const LevelStatement& statement,
              LevelArguments& arguments) {
    const auto form = std::ranges::find(forms, arguments.Form(), &LevelForm<Reader>::word);
    if (form == forms.end()) return false;
    (reader.*form->read)(statement, arguments);
    return true;
}
