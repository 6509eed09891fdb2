#pragma once

#include "sourcetext/SourceLine.h"

#include <filesystem>
#include <string>
#include <vector>

// How one surface picture is painted: a pattern and what it is made of. Written as a line of text:
//
//     stone/brick  blocks  columns=4 rows=8 shift=0.5 colour=#8a5a44 gapcolour=#55504a dirt=0.4
//     stone/dark   like stone/brick  colour=#4a4038        the same but for what is said anew
class TextureRecipe {
public:
    // `earlier` are those that it may be like.
    TextureRecipe(SourceLine line, const std::vector<TextureRecipe>& earlier);

    std::string name;
    std::string pattern;

    // The value of a key, or what it is without one. A value that can't be read is a SourceError.
    float Number(const std::string& key, float standard) const { return line.Value(key, standard); }
    Colour ColourOf(const std::string& key, Colour standard) const;
    bool Has(const std::string& key) const { return !line.Text(key).empty(); }
    std::string Inputs() const { return pattern + ' ' + line.Written(); } // all that it depends on
    [[noreturn]] void Fail(const std::string& what) const { line.Fail(what); }

private:
    SourceLine line;
};

std::vector<TextureRecipe> ReadRecipes(const std::filesystem::path& file);
