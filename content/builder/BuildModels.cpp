#include "builder/BuildModels.h"

#include "assets/TexturePair.h"
#include "builder/BuildSprites.h"
#include "files/ContentPart.h"
#include "files/SaveFile.h"
#include "foundation/TextHash.h"
#include "modelwriter/ModelReader.h"
#include "modelwriter/Outfits.h"
#include "texturewriter/Noise.h"
#include "texturewriter/Parallel.h"
#include "texturewriter/Shading.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>

namespace fs = std::filesystem;

namespace {

void Save(const Materials::Pictures& pictures, const fs::path& output, const std::string& name) {
    SaveFile(pictures.plain, output / (name + ".png"));
    SaveFile(pictures.colours, output / RichFolder / (name + ".png"));
}

// How badly somebody is hurt, and where he bleeds: no two outfits alike.
struct Wounds {
    float share; // of his clothes that blood covers
    int cuts;    // on his forehead
    uint32_t seed;
};

float BloodOnClothes(const Wounds& wounds, float u, float v) {
    constexpr int spots = 14, octaves = 4;
    return Smooth(wounds.share, wounds.share - 0.05f, CloudNoise(u, v, spots, octaves, wounds.seed));
}

// From one side of his forehead it runs past the eye and over the cheek, thinner and thinner.
float BloodOnFace(const Wounds& wounds, float u, float v) {
    constexpr float middle = 0.5f;
    const float side = wounds.seed % 2 == 0 ? 1.0f : -1.0f;
    float wet = 0;
    for (int i = 0; i < wounds.cuts; ++i) {
        const auto chance = [&](int what) { return CellNoise(i, what, wounds.seed); };
        const float aside = 0.09f + 0.12f * static_cast<float>(i) + 0.04f * chance(0);
        const float down = v - 0.2f - 0.08f * chance(1), length = 0.2f + 0.28f * chance(2);
        const float bend = 0.12f * (CloudNoise(0.3f * chance(3), v, 6, 3, wounds.seed) - 0.5f);
        const float off = (u - middle) * side - aside - bend;
        const float width = 0.03f * (1 - 0.75f * down / length);
        const float run = Smooth(width, 0.4f * width, std::fabs(off)) * Smooth(length, length - 0.03f, down);
        wet = std::max({wet, run * Smooth(-0.01f, 0.01f, down), Oval(off + 0.4f * down, down, 0.055f, 0.025f, 0.6f)});
    }
    return wet * Smooth(0.2f, 0.45f, CloudNoise(u, v, 40, 2, wounds.seed));
}

void Stain(engine::Picture& picture, const Wounds& wounds) {
    constexpr Colour blood{0.3f, 0.03f, 0.03f, 1};
    constexpr float face = 0.5f; // the first field of the picture, which is as wide and high
    for (int y = 0; y < picture.height; ++y)
        for (int x = 0; x < picture.width; ++x) {
            const float u = static_cast<float>(x) / static_cast<float>(picture.width);
            const float v = static_cast<float>(y) / static_cast<float>(picture.height);
            const bool isFace = u < face && v < face;
            const float wet = isFace ? BloodOnFace(wounds, u / face, v / face) : BloodOnClothes(wounds, u, v);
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
            const uint32_t seed = TextHash(names[i]);
            for (const auto& [ending, wounds] :
                 {std::pair{"", Wounds{0, 0, seed}}, {"_hurt", {0.37f, 1, seed}}, {"_torn", {0.44f, 2, seed}}}) {
                Materials::Pictures stained = outfits.Picture(names[i]);
                Stain(stained.colours, wounds);
                Stain(stained.plain, wounds);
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
