#pragma once

#include "foundation/Vector.h"

#include <filesystem>
#include <map>
#include <string>
#include <vector>

// How one surface picture is painted: a pattern and what it is made of. Written as a line of text:
//
//     stone/brick  blocks  columns=4 rows=8 shift=0.5 colour=#8a5a44 gapcolour=#55504a dirt=0.4
//     stone/dark   like stone/brick  colour=#4a4038        the same but for what is said anew
class TextureRecipe {
public:
    std::string name;
    std::string pattern;
    std::string file;
    int line = 0;

    // The value of a key, or what it is without one. A value that can't be read is a SourceError.
    float Number(const std::string& key, float standard) const;
    Color Colour(const std::string& key, Color standard) const;
    bool Has(const std::string& key) const { return values.contains(key); }

    std::map<std::string, std::string> values;
};

// Empty lines and lines that begin with # are passed over.
std::vector<TextureRecipe> ReadRecipes(const std::filesystem::path& file);
