#include "texturewriter/TextureRecipe.h"

#include "foundation/Numbers.h"
#include "sourcetext/SourceError.h"

#include <algorithm>
#include <charconv>
#include <fstream>
#include <sstream>

float TextureRecipe::Number(const std::string& key, float standard) const {
    auto found = values.find(key);
    if (found == values.end()) return standard;
    if (auto number = ParseFloat(found->second)) return *number;
    throw SourceError(file, line, key + "=" + found->second + " isn't a number");
}

Color TextureRecipe::Colour(const std::string& key, Color standard) const {
    auto found = values.find(key);
    if (found == values.end()) return standard;
    const std::string& text = found->second;
    uint32_t value = 0;
    auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), value, 16);
    if (text.size() != 7 || text[0] != '#' || error != std::errc() || end != text.data() + text.size())
        throw SourceError(file, line, key + "=" + text + " isn't a colour like #8a5a44");
    auto channel = [&](int shift) { return static_cast<float>((value >> shift) & 0xFF) / 255; };
    return {channel(16), channel(8), channel(0), 1};
}

namespace {

// Takes over what an earlier recipe says, for the keys of this one to change.
void BeginLike(const std::string& other, const std::vector<TextureRecipe>& earlier, TextureRecipe& recipe) {
    const auto found = std::ranges::find(earlier, other, &TextureRecipe::name);
    if (found == earlier.end())
        throw SourceError(recipe.file, recipe.line, "no surface above this line is named " + other);
    recipe.pattern = found->pattern;
    recipe.values = found->values;
}

} // namespace

std::vector<TextureRecipe> ReadRecipes(const std::filesystem::path& file) {
    std::ifstream in(file);
    if (!in) throw std::runtime_error(file.string() + " can't be read");
    std::vector<TextureRecipe> recipes;
    std::string text;
    for (int line = 1; std::getline(in, text); ++line) {
        std::istringstream words(text);
        TextureRecipe recipe;
        recipe.file = file.filename().string();
        recipe.line = line;
        if (!(words >> recipe.name) || recipe.name[0] == '#') continue;
        if (std::ranges::find(recipes, recipe.name, &TextureRecipe::name) != recipes.end()) // both write one picture
            throw SourceError(recipe.file, line, recipe.name + " is there twice");
        if (!(words >> recipe.pattern)) throw SourceError(recipe.file, line, recipe.name + " has no pattern");
        if (std::string other; recipe.pattern == "like" && words >> other) BeginLike(other, recipes, recipe);
        for (std::string word; words >> word;) {
            size_t equals = word.find('=');
            if (equals == std::string::npos) throw SourceError(recipe.file, line, word + " isn't key=value");
            recipe.values[word.substr(0, equals)] = word.substr(equals + 1);
        }
        recipes.push_back(std::move(recipe));
    }
    return recipes;
}
