#pragma once

#include "modelwriter/Materials.h"

#include <filesystem>
#include <map>
#include <span>
#include <string>
#include <vector>

// What people wear. Recipes are named `people/outfit/material`; they take the place of the material of that name, and
// an outfit takes what it doesn't say from the plain one, which comes first.
class Outfits {
public:
    // The materials must outlive it.
    Outfits(const std::filesystem::path& file, std::span<const Materials> materials);

    std::vector<std::string> Names() const; // `people/outfit`
    Materials::Pictures Picture(const std::string& name) const;
    std::string Inputs(const std::string& name) const; // all that the picture depends on

private:
    struct Outfit {
        const Materials* materials = nullptr;
        Materials::Fields fields;
    };

    std::map<std::string, Outfit> outfits;
};
