/*
 * Gathers recipes into outfits, each a set of fields laid over the materials of one body, and
 * hands them out by name as pictures or as inputs.
 */
#include "modelwriter/Outfits.h"

#include "texturewriter/TextureRecipe.h"

#include <algorithm>

namespace fs = std::filesystem;

Outfits::Outfits(const fs::path& file, std::span<const Materials> materials) {
    for (const TextureRecipe& recipe : ReadRecipes(file)) {
        const fs::path name = recipe.name, outfit = name.parent_path();
        const std::string material = name.filename();
        const auto owner = std::ranges::find_if(
            materials, [&](const Materials& picture) { return picture.Places().contains(material); });
        if (owner == materials.end()) recipe.Fail("no body has " + material);
        // A new outfit starts as a copy of its sibling "plain", which must therefore come earlier
        // in the file; a/red/shirt then replaces only the shirt of a/plain.
        const auto plain = outfits.find(outfit.parent_path() / "plain");
        Outfit& worn = outfits.try_emplace(outfit, plain == outfits.end() ? Outfit{} : plain->second).first->second;
        // Points into the caller's span, whose elements must outlive this object.
        worn.materials = &*owner;
        worn.fields[material] = {PaintLater(recipe), recipe.Inputs()};
    }
}

std::vector<std::string> Outfits::Names() const {
    std::vector<std::string> names;
    for (const auto& [name, outfit] : outfits)
        names.push_back(name);
    return names;
}

Materials::Pictures Outfits::Picture(const std::string& name) const {
    const Outfit& outfit = outfits.at(name);
    return outfit.materials->Arrange(outfit.fields);
}

std::string Outfits::Inputs(const std::string& name) const {
    const Outfit& outfit = outfits.at(name);
    return outfit.materials->Inputs(outfit.fields);
}
