#include "modelwriter/Materials.h"

#include "mapcompiler/SourceError.h"
#include "texturewriter/Parallel.h"
#include "texturewriter/TextureRecipe.h"

namespace {

constexpr int Size = 512, FieldsPerRow = ModelShape::Material::FieldsPerRow;

// The first free fields, row after row.
ModelShape::Material TakeFields(uint32_t& taken, int span) {
    for (int row = 0; row + span <= FieldsPerRow; ++row)
        for (int column = 0; column + span <= FieldsPerRow; ++column) {
            uint32_t fields = 0;
            for (int i = 0; i < span * span; ++i)
                fields |= 1u << ((row + i / span) * FieldsPerRow + column + i % span);
            if (taken & fields) continue;
            taken |= fields;
            return {column, row, span};
        }
    return {0, 0, 0};
}

// Puts a painted surface into its field, smaller if need be.
void Place(const engine::Picture& surface, const ModelShape::Material& field, engine::Picture& picture) {
    const int unit = Size / FieldsPerRow, size = unit * field.span, step = surface.width / size;
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x)
            for (int channel = 0; channel < 4; ++channel) {
                int sum = 0;
                for (int i = 0; i < step * step; ++i)
                    sum += surface.texels[((y * step + i / step) * surface.width + x * step + i % step) * 4 + channel];
                picture.texels[((field.row * unit + y) * Size + field.column * unit + x) * 4 + channel] =
                    static_cast<uint8_t>(sum / (step * step));
            }
}

} // namespace

std::vector<PaintedTexture> PaintAll(const std::vector<TextureRecipe>& recipes) {
    std::vector<PaintedTexture> painted(recipes.size());
    ForEachInParallel(recipes.size(), [&](size_t i) { painted[i] = PaintTexture(recipes[i]); });
    return painted;
}

Materials::Materials(std::string skin, const std::filesystem::path& file) : skin(std::move(skin)) {
    const std::vector<TextureRecipe> recipes = ReadRecipes(file);
    std::vector<PaintedTexture> pictures = PaintAll(recipes);
    uint32_t taken = 0;
    for (size_t i = 0; i < recipes.size(); ++i) {
        const ModelShape::Material place = TakeFields(taken, static_cast<int>(recipes[i].Number("span", 1)));
        if (place.span == 0) throw SourceError(recipes[i].file, recipes[i].line, "the picture has no room for this");
        places.emplace(recipes[i].name, place);
        painted.emplace(recipes[i].name, std::move(pictures[i]));
    }
}

Materials::Pictures Materials::Arrange(const Fields& others) const {
    const engine::Picture empty{Size, Size, std::vector<uint8_t>(static_cast<size_t>(Size) * Size * 4)};
    Pictures pictures{empty, empty};
    for (const auto& [name, place] : places) {
        const auto other = others.find(name);
        const PaintedTexture& texture = other == others.end() ? painted.at(name) : *other->second;
        Place(texture.colours, place, pictures.colours);
        Place(texture.retro, place, pictures.retro);
    }
    return pictures;
}
