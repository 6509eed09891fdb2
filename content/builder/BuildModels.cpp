#include "builder/BuildModels.h"

#include "builder/BuildSprites.h"
#include "modelwriter/Materials.h"
#include "modelwriter/ModelReader.h"
#include "texturewriter/Noise.h"
#include "texturewriter/Parallel.h"
#include "texturewriter/TextureRecipe.h"

#include <fstream>
#include <stdexcept>

namespace fs = std::filesystem;

namespace {

void Save(const engine::Picture& picture, const fs::path& path) {
    fs::create_directories(path.parent_path());
    if (!picture.Save(path.string(), true)) throw std::runtime_error(path.string() + " can't be written");
}

void Save(const Materials::Pictures& pictures, const fs::path& output, const std::string& name) {
    Save(pictures.retro, output / (name + ".png"));
    Save(pictures.colours, output / "style1" / (name + ".png"));
}

// Blood on that share of a picture.
void Stain(engine::Picture& picture, float share) {
    constexpr int Red[] = {96, 12, 10}, Spots = 24, Seed = 7;
    for (int y = 0; y < picture.height; ++y)
        for (int x = 0; x < picture.width; ++x) {
            const float u = static_cast<float>(x) / static_cast<float>(picture.width);
            const float v = static_cast<float>(y) / static_cast<float>(picture.height);
            if (SmoothNoise(u, v, Spots, Seed) >= share) continue;
            for (int channel = 0; channel < 3; ++channel) {
                uint8_t& texel = picture.texels[(static_cast<size_t>(y) * picture.width + x) * 4 + channel];
                texel = static_cast<uint8_t>((texel + 3 * Red[channel]) / 4);
            }
        }
}

// What people wear, whole, hurt and torn. Recipes are named `people/outfit/material`; they take the place of the
// material of that name, and an outfit takes what it doesn't say from the plain one, which comes first.
void BuildClothes(const fs::path& file, const Materials& materials, const fs::path& output) {
    constexpr int Size = 256;
    const std::vector<TextureRecipe> recipes = ReadRecipes(file);
    const std::vector<PaintedTexture> painted = PaintAll(recipes);
    std::map<std::string, Materials::Fields> clothes; // by people and outfit
    for (size_t i = 0; i < recipes.size(); ++i) {
        const fs::path name = recipes[i].name, outfit = name.parent_path();
        const auto replaced = materials.Numbers().find(name.filename());
        if (replaced == materials.Numbers().end())
            throw std::runtime_error("there is no material for " + name.string());
        const auto plain = clothes.find(outfit.parent_path() / "plain");
        const auto worn = clothes.try_emplace(outfit, plain == clothes.end() ? materials.AllFields() : plain->second);
        worn.first->second[replaced->second] = &painted[i];
    }
    std::vector<std::pair<std::string, Materials::Fields>> outfits(clothes.begin(), clothes.end());
    ForEachInParallel(outfits.size(), [&](size_t i) {
        const std::string people = outfits[i].first.substr(0, 1), outfit = outfits[i].first.substr(2);
        for (const auto& [ending, share] : {std::pair{"", 0.0f}, {"_hurt", 0.35f}, {"_torn", 0.5f}}) {
            Materials::Pictures stained = Materials::Arrange(outfits[i].second, Size);
            Stain(stained.colours, share);
            Stain(stained.retro, share);
            for (const char* body : {"head", "legs", "torso", "body"})
                Save(stained, output, "models/characters/" + people + "_" + body + "_" + outfit + ending);
        }
    });
}

void WriteFile(const fs::path& path, const std::vector<std::byte>& bytes) {
    fs::create_directories(path.parent_path());
    std::ofstream out(path, std::ios::binary);
    out.write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
    if (!out.flush()) throw std::runtime_error(path.string() + " can't be written");
}

} // namespace

void BuildModels(const fs::path& sources, const fs::path& output) {
    constexpr int Size = 512;
    const Materials materials(sources / "materials.txt");
    const Materials::Pictures pictures = Materials::Arrange(materials.AllFields(), Size);
    Save(pictures, output, "models/materials");
    BuildClothes(sources / "clothes.txt", materials, output);

    const Figures figures = ReadAllFigures(sources);
    const std::vector<ModelSource> models = ReadAllModels(sources, materials.Numbers(), figures);
    ForEachInParallel(models.size(),
                      [&](size_t i) { WriteFile(output / (models[i].name + ".bytes"), WriteModel(models[i])); });
    BuildSprites(models, pictures.colours, output);
}
