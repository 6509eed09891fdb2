/*
 * Turns lines of text into recipes, each of which may take its pattern and missing keys from one
 * above it. ReadRecipes works in file order and hands each new recipe those already read, so
 * "like" can't refer to a later line.
 */
#include "texturewriter/TextureRecipe.h"

#include <algorithm>
#include <charconv>

// Members are set up in the order of the header, which puts the line last: both words are read
// before the line is moved away.
TextureRecipe::TextureRecipe(SourceLine source, const std::vector<TextureRecipe>& earlier)
    : name(source.Word(0)), pattern(source.Word(1)), line(std::move(source)) {
    size_t words = 2;
    if (pattern == "like") {
        const auto other = std::ranges::find(earlier, line.Word(words++), &TextureRecipe::name);
        if (other == earlier.end()) line.Fail("no surface above this line is named " + line.Word(2));
        pattern = other->pattern;
        line.TakeMissing(other->line);
    }
    if (line.WordCount() > words) line.Fail(line.Word(words) + " isn't key=value");
    if (std::ranges::find(earlier, name, &TextureRecipe::name) != earlier.end()) // both write one picture
        line.Fail(name + " is there twice");
}

Colour TextureRecipe::ColourOf(const std::string& key, Colour standard) const {
    const std::string text = line.Text(key);
    if (text.empty()) return standard;
    uint32_t value = 0;
    auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), value, 16);
    if (text.size() != 7 || text[0] != '#' || error != std::errc() || end != text.data() + text.size())
        line.Fail(key + "=" + text + " isn't a colour like #8a5a44");
    // For #8a5a44 the shift by 16 leaves 0x8a, which is 138 / 255 or about 0.54 of red.
    auto channel = [&](int shift) { return static_cast<float>((value >> shift) & 0xFF) / 255; };
    return {channel(16), channel(8), channel(0), 1};
}

std::vector<TextureRecipe> ReadRecipes(const std::filesystem::path& file) {
    std::vector<TextureRecipe> recipes;
    for (SourceLine& line : SourceLine::ReadAll(file))
        recipes.push_back(TextureRecipe(std::move(line), recipes));
    return recipes;
}
