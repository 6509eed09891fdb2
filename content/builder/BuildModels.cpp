#include "builder/BuildModels.h"

#include "builder/BuildSprites.h"
#include "builder/Parallel.h"
#include "modelwriter/ModelReader.h"
#include "texturewriter/Noise.h"
#include "texturewriter/TexturePainter.h"
#include "texturewriter/TextureRecipe.h"

#include <algorithm>
#include <fstream>
#include <stdexcept>

namespace fs = std::filesystem;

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

void Save(const engine::Picture& picture, const fs::path& path) {
    fs::create_directories(path.parent_path());
    if (!picture.Save(path.string(), true)) throw std::runtime_error(path.string() + " can't be written");
}

// A picture in both visual styles.
struct PaintedMaterials {
    engine::Picture colours, retro;
};

std::vector<PaintedTexture> PaintAll(const std::vector<TextureRecipe>& recipes) {
    std::vector<PaintedTexture> painted(recipes.size());
    ForEachInParallel(recipes.size(), [&](size_t i) { painted[i] = PaintTexture(recipes[i]); });
    return painted;
}

PaintedMaterials Arrange(const std::vector<const PaintedTexture*>& fields, int size) {
    if (fields.size() > FieldsPerRow * FieldsPerRow) throw std::runtime_error("there are too many materials");
    const engine::Picture empty{size, size, std::vector<uint8_t>(static_cast<size_t>(size) * size * 4)};
    PaintedMaterials materials{empty, empty};
    for (size_t i = 0; i < fields.size(); ++i) {
        Place(fields[i]->colours, static_cast<int>(i), materials.colours);
        Place(fields[i]->retro, static_cast<int>(i), materials.retro);
    }
    return materials;
}

void Save(const PaintedMaterials& materials, const fs::path& output, const std::string& name) {
    Save(materials.retro, output / (name + ".png"));
    Save(materials.colours, output / "style1" / (name + ".png"));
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

// What people wear, whole, hurt and torn. Each letter stands for kinds of people; their clothes take the place of the
// materials of the same name.
void BuildClothes(const fs::path& file, const std::map<std::string, int>& materials,
                  const std::vector<const PaintedTexture*>& fields, const fs::path& output) {
    constexpr int Size = 256;
    const std::vector<TextureRecipe> recipes = ReadRecipes(file);
    const std::vector<PaintedTexture> painted = PaintAll(recipes);
    std::map<char, std::vector<const PaintedTexture*>> clothes;
    for (size_t i = 0; i < recipes.size(); ++i) {
        const std::string& name = recipes[i].name;
        const auto replaced = materials.find(name.substr(2));
        if (replaced == materials.end()) throw std::runtime_error("there is no material for " + name);
        clothes.try_emplace(name.front(), fields).first->second[replaced->second] = &painted[i];
    }
    for (const auto& [people, worn] : clothes)
        for (const auto& [ending, share] : {std::pair{"", 0.0f}, {"_hurt", 0.35f}, {"_torn", 0.5f}}) {
            PaintedMaterials stained = Arrange(worn, Size);
            Stain(stained.colours, share);
            Stain(stained.retro, share);
            for (const char* body : {"head", "legs", "torso", "body"})
                Save(stained, output, std::string("models/characters/") + people + "_" + body + "_plain" + ending);
        }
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
    const std::vector<TextureRecipe> recipes = ReadRecipes(sources / "materials.txt");
    const std::vector<PaintedTexture> textures = PaintAll(recipes);
    std::map<std::string, int> materials; // by name: which field of the picture
    std::vector<const PaintedTexture*> fields;
    for (size_t i = 0; i < recipes.size(); ++i) {
        materials.emplace(recipes[i].name, static_cast<int>(i));
        fields.push_back(&textures[i]);
    }
    const PaintedMaterials painted = Arrange(fields, Size);
    Save(painted, output, "models/materials");
    BuildClothes(sources / "clothes.txt", materials, fields, output);

    const Figures figures = ReadFigures(sources / "figures.txt");
    std::vector<ModelSource> models;
    for (const char* file : {"weapons", "items", "props", "characters"}) // in this order: who carries weapons uses them
        ReadModels(sources / (std::string(file) + ".models"), materials, figures, models);
    ForEachInParallel(models.size(),
                      [&](size_t i) { WriteFile(output / (models[i].name + ".bytes"), WriteModel(models[i])); });
    BuildSprites(models, painted.colours, output);
}
