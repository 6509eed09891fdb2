#include "builder/BuildModels.h"

#include "assets/TexturePair.h"
#include "builder/BuildSprites.h"
#include "builder/SaveFile.h"
#include "modelwriter/ModelReader.h"
#include "modelwriter/Outfits.h"
#include "texturewriter/Noise.h"
#include "texturewriter/Parallel.h"
#include "texturewriter/Shading.h"

#include <set>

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
void BuildClothes(const Outfits& outfits, const fs::path& output) {
    const std::vector<std::string> names = outfits.Names();
    ForEachInParallel(names.size(), [&](size_t i) {
        for (const auto& [ending, share] : {std::pair{"", 0.0f}, {"_hurt", 0.37f}, {"_torn", 0.44f}}) {
            Materials::Pictures stained = outfits.Picture(names[i]);
            Stain(stained.colours, share);
            Stain(stained.plain, share);
            Save(stained, output, fmt::format("models/characters/{}{}", names[i], ending));
        }
    });
}

// What no source makes any more would still be found by its name.
void RemoveForgotten(const std::vector<ModelSource>& models, const fs::path& output) {
    if (!fs::exists(output / "models")) return;
    std::set<fs::path> made;
    for (const ModelSource& model : models)
        made.insert(output / (model.name + ".bytes"));
    std::vector<fs::path> forgotten;
    for (const fs::directory_entry& file : fs::recursive_directory_iterator(output / "models"))
        if (file.path().extension() == ".bytes" && !made.contains(file.path())) forgotten.push_back(file.path());
    for (const fs::path& file : forgotten)
        fs::remove(file);
}

} // namespace

void BuildModels(const fs::path& sources, const fs::path& output) {
    const std::vector<Materials> pictures = ReadAllMaterials(sources);
    ModelPicture::Skins skins;
    for (const Materials& picture : pictures) {
        const Materials::Pictures arranged = picture.Arrange();
        Save(arranged, output, picture.Skin());
        skins.emplace(picture.Skin(), arranged.colours);
    }
    BuildClothes(Outfits(sources / "clothes.txt", pictures), output);

    const Figures figures = ReadAllFigures(sources);
    const std::vector<ModelSource> models = ReadAllModels(sources, pictures, figures);
    RemoveForgotten(models, output);
    ForEachInParallel(models.size(),
                      [&](size_t i) { SavePacked(WriteModel(models[i]), output / (models[i].name + ".bytes")); });
    BuildSprites(models, skins, output);
}
