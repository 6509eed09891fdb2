#include "builder/BuildModels.h"

#include "assets/TexturePair.h"
#include "builder/BuildSprites.h"
#include "files/ContentPart.h"
#include "files/SaveFile.h"
#include "modelwriter/ModelReader.h"
#include "modelwriter/Outfits.h"
#include "texturewriter/Noise.h"
#include "texturewriter/Parallel.h"
#include "texturewriter/Shading.h"

#include <fmt/format.h>

namespace fs = std::filesystem;

namespace {

void Save(const Materials::Pictures& pictures, const fs::path& output, const std::string& name) {
    SaveFile(pictures.plain, output / (name + ".png"));
    SaveFile(pictures.colours, output / RichFolder / (name + ".png"));
}

// Spots of blood; the higher the level, the more of them run together.
void Stain(engine::Picture& picture, float level) {
    constexpr Colour blood{0.3f, 0.03f, 0.03f, 1};
    constexpr int spots = 14, octaves = 4, seed = 7;
    for (int y = 0; y < picture.height; ++y)
        for (int x = 0; x < picture.width; ++x) {
            const float u = static_cast<float>(x) / static_cast<float>(picture.width);
            const float v = static_cast<float>(y) / static_cast<float>(picture.height);
            const float wet = Smooth(level, level - 0.05f, CloudNoise(u, v, spots, octaves, seed));
            uint8_t* texel = picture.At(x, y);
            const float channels[] = {blood.r, blood.g, blood.b};
            for (int i = 0; i < 3; ++i)
                texel[i] = static_cast<uint8_t>(FloatMath::Lerp(texel[i], channels[i] * 255, 0.85f * wet));
        }
}

// What people wear, whole, hurt and torn.
void BuildClothes(const Outfits& outfits, ContentPart& part) {
    const std::vector<std::string> names = outfits.Names();
    ForEachInParallel(names.size(), [&](size_t i) {
        part.Bring(names[i] + outfits.InputsOf(names[i]), [&](const fs::path& folder) {
            for (const auto& [ending, share] : {std::pair{"", 0.0f}, {"_hurt", 0.37f}, {"_torn", 0.44f}}) {
                Materials::Pictures stained = outfits.Picture(names[i]);
                Stain(stained.colours, share);
                Stain(stained.plain, share);
                Save(stained, folder, fmt::format("models/characters/{}{}", names[i], ending));
            }
        });
    });
}

} // namespace

void BuildModels(const fs::path& sources, ContentPart& part) {
    const std::vector<Materials> materials = ReadAllMaterials(sources);
    for (const Materials& picture : materials)
        part.Bring(picture.Skin() + picture.InputsOf(),
                   [&](const fs::path& folder) { Save(picture.Arrange(), folder, picture.Skin()); });
    BuildClothes(Outfits(sources / "clothes.txt", materials), part);

    const Figures figures = ReadAllFigures(sources);
    const std::vector<ModelSource> models = ReadAllModels(sources, materials, figures);
    ForEachInParallel(models.size(), [&](size_t i) {
        part.Bring(models[i].name + models[i].Inputs(), [&](const fs::path& folder) {
            SavePacked(WriteModel(models[i]), folder / (models[i].name + ".bytes"));
        });
    });
    BuildSprites(models, materials, part);
}
