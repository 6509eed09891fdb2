#include "modelwriter/Materials.h"

#include "texturewriter/Parallel.h"
#include "texturewriter/TextureRecipe.h"

#include <stdexcept>

namespace {

constexpr int FieldsPerRow = 4;

// Puts a painted surface into its field at half its size.
void Place(const engine::Picture& surface, int field, engine::Picture& picture) {
    const int size = picture.width / FieldsPerRow, step = surface.width / size;
    const int left = field % FieldsPerRow * size, top = field / FieldsPerRow * size;
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x)
            for (int channel = 0; channel < 4; ++channel) {
                int sum = 0;
                for (int i = 0; i < step * step; ++i)
                    sum += surface.texels[((y * step + i / step) * surface.width + x * step + i % step) * 4 + channel];
                picture.texels[((top + y) * picture.width + left + x) * 4 + channel] =
                    static_cast<uint8_t>(sum / (step * step));
            }
}

} // namespace

std::vector<PaintedTexture> PaintAll(const std::vector<TextureRecipe>& recipes) {
    std::vector<PaintedTexture> painted(recipes.size());
    ForEachInParallel(recipes.size(), [&](size_t i) { painted[i] = PaintTexture(recipes[i]); });
    return painted;
}

Materials::Materials(const std::filesystem::path& file) {
    const std::vector<TextureRecipe> recipes = ReadRecipes(file);
    if (recipes.size() > FieldsPerRow * FieldsPerRow) throw std::runtime_error("there are too many materials");
    for (size_t i = 0; i < recipes.size(); ++i)
        numbers.emplace(recipes[i].name, static_cast<int>(i));
    painted = PaintAll(recipes);
}

Materials::Fields Materials::AllFields() const {
    Fields fields;
    for (const PaintedTexture& texture : painted)
        fields.push_back(&texture);
    return fields;
}

Materials::Pictures Materials::Arrange(const Fields& fields, int size) {
    const engine::Picture empty{size, size, std::vector<uint8_t>(static_cast<size_t>(size) * size * 4)};
    Pictures pictures{empty, empty};
    for (size_t i = 0; i < fields.size(); ++i) {
        Place(fields[i]->colours, static_cast<int>(i), pictures.colours);
        Place(fields[i]->retro, static_cast<int>(i), pictures.retro);
    }
    return pictures;
}
