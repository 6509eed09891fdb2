/*
 * Packs the painted surfaces of a recipe file into one square picture and remembers where each
 * lies. The constructor settles the places at once but puts the painting off; Arrange paints and
 * copies the results into place, once for each visual style. Inputs describes the same picture as
 * text without painting it. In both, fields that the caller passes in go before those of the file.
 */
#include "modelwriter/Materials.h"

#include "texturewriter/TextureRecipe.h"
#include "toolkit/Parallel.h"

#include <algorithm>
#include <functional>
#include <ranges>

namespace {

constexpr int FieldSize = 128;

// Finds room for one after another.
class FieldPlaces {
public:
    explicit FieldPlaces(int across) : across(across), isTaken(static_cast<size_t>(across) * across) {}

    // Its column and row; false when there is no room left.
    bool Take(int span, int& column, int& row) {
        // Tries the squares row by row and takes the first that is wholly free. A span wider than
        // the picture skips the loops and ends in false. With 4 across and a span of 2 taken at
        // the corner, the next of span 2 lands in column 2, row 0.
        for (row = 0; row + span <= across; ++row)
            for (column = 0; column + span <= across; ++column) {
                const auto field = [&](int i) { return (row + i / span) * across + column + i % span; };
                const auto all = std::views::iota(0, span * span);
                if (std::ranges::any_of(all, [&](int i) { return isTaken[field(i)]; })) continue;
                for (const int i : all)
                    isTaken[field(i)] = true;
                return true;
            }
        return false;
    }

private:
    int across;
    std::vector<bool> isTaken;
};

// Puts a painted surface into its field: each point is the middle colour of what it covers.
void Place(const engine::Picture& surface, const ModelShape::Material& field, engine::Picture& picture) {
    const auto pixels = [&](float share) { return static_cast<int>(share * static_cast<float>(picture.width) + 0.5f); };
    const int left = pixels(field.left), top = pixels(field.top), size = pixels(field.size);
    // A surface 512 wide in a field of 128 gives steps of 4, so 16 of its pixels make one; in one
    // smaller than its field, pixels repeat. The width stands for the height too, so surfaces have
    // to be square.
    const int step = std::max(surface.width / size, 1);
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x)
            for (int channel = 0; channel < 4; ++channel) {
                const int column = x * surface.width / size, row = y * surface.width / size;
                int sum = 0;
                for (int i = 0; i < step * step; ++i)
                    sum += surface.At(column + i % step, row + i / step)[channel];
                picture.At(left + x, top + y)[channel] = static_cast<uint8_t>(sum / (step * step));
            }
}

} // namespace

LatePainting PaintLater(const TextureRecipe& recipe) {
    // Deferred work runs in the thread that first waits for it, and once however many copies share
    // the result.
    return std::async(std::launch::deferred, PaintTexture, recipe).share();
}

Materials::Materials(std::string skin, const std::filesystem::path& file, int fieldsAcross)
    : skin(std::move(skin)), size(FieldSize * fieldsAcross) {
    std::vector<TextureRecipe> recipes = ReadRecipes(file);
    const auto spanOf = [](const TextureRecipe& recipe) { return recipe.Number("span", 1); };
    std::ranges::stable_sort(recipes, std::greater(), spanOf); // or the large ones might find no room
    FieldPlaces free(fieldsAcross);
    const float field = 1.0f / static_cast<float>(fieldsAcross);
    for (const TextureRecipe& recipe : recipes) {
        const float span = spanOf(recipe);
        int column = 0, row = 0;
        if (!free.Take(static_cast<int>(span), column, row)) recipe.Fail("the picture has no room for this");
        ModelShape::Material& place = places[recipe.name];
        place = {static_cast<float>(column) * field, static_cast<float>(row) * field, span * field};
        place.reach = recipe.Number("reach", place.reach);
        fields[recipe.name] = {PaintLater(recipe), recipe.Inputs()};
    }
}

Materials::Pictures Materials::Arrange(const Fields& others) const {
    Fields all = others;
    // Insert keeps what is there already, so a field of the others hides the file's own of that
    // name.
    all.insert(fields.begin(), fields.end());
    std::vector<LatePainting> paintings;
    for (const auto& [name, field] : all)
        paintings.push_back(field.painting);
    // Waiting is what starts the painting, so this spreads it out; get() in the loop below would
    // paint one after another.
    ForEachInParallel(paintings.size(), [&](size_t i) { paintings[i].wait(); });

    const engine::Picture empty = engine::Picture::Empty(size, size);
    Pictures pictures{empty, empty};
    for (const auto& [name, place] : places) {
        const PaintedTexture& texture = all.at(name).painting.get();
        Place(texture.colours, place, pictures.colours);
        Place(texture.plain, place, pictures.plain);
    }
    return pictures;
}

std::string Materials::Inputs(const Fields& others) const {
    Fields all = others;
    all.insert(fields.begin(), fields.end());
    std::string inputs = std::to_string(size);
    for (const auto& [name, field] : all)
        inputs += '\n' + name + ' ' + field.recipe;
    return inputs;
}
