#include "builder/BuildTextures.h"

#include "texturewriter/EffectPainter.h"
#include "texturewriter/Parallel.h"
#include "texturewriter/SkyPainter.h"
#include "texturewriter/TexturePainter.h"
#include "texturewriter/TextureRecipe.h"

#include <stdexcept>
#include <vector>

namespace {

void Save(const engine::Picture& picture, const std::filesystem::path& path) {
    std::filesystem::create_directories(path.parent_path());
    if (!picture.Save(path.string(), true)) throw std::runtime_error(path.string() + " can't be written");
}

void SaveTexture(const PaintedTexture& texture, const std::string& name, const std::filesystem::path& output) {
    const std::filesystem::path other = output / "style1" / "textures";
    Save(texture.retro, output / "textures" / (name + ".png"));
    Save(texture.colours, other / (name + ".png"));
    Save(texture.normals, other / (name + "_normal.png"));
    if (texture.glow.width != 0) Save(texture.glow, other / (name + "_glow.png"));
    if (texture.isLiquid) {
        Save(texture.normals, output / "textures" / (name + "_warp.png"));
        Save(texture.normals, other / (name + "_warp.png"));
        Save(texture.normals, other / (name + "_distort.png"));
    }
}

void BuildSky(const SkyMood& mood, const std::filesystem::path& output) {
    constexpr const char* sides[] = {"north", "south", "west", "east", "up", "down"};
    PaintedSky sky = PaintSky(mood);
    for (const char* style : {"", "style1/"}) {
        const std::string name = std::string(style) + "sky/" + mood.name + "_";
        for (size_t i = 0; i < sky.faces.size(); ++i)
            Save(sky.faces[i], output / (name + sides[i] + ".png"));
        Save(sky.panorama, output / (name + "all.png"));
        if (&mood == SkyMoods) Save(sky.panorama, output / style / "sky/rest_all.png");
    }
}

} // namespace

void BuildTextures(const std::filesystem::path& sources, const std::filesystem::path& output) {
    std::vector<TextureRecipe> recipes = ReadRecipes(sources / "surfaces.txt");
    ForEachInParallel(recipes.size(),
                      [&](size_t i) { SaveTexture(PaintTexture(recipes[i]), recipes[i].name, output); });
    ForEachInParallel(EffectCount(), [&](size_t i) {
        const PaintedEffect effect = PaintEffect(i);
        const std::string path = "textures/effects/" + std::string(effect.name) + ".png";
        Save(effect.retro, output / path);
        Save(effect.colours, output / "style1" / path);
    });
    ForEachInParallel(std::size(SkyMoods), [&](size_t i) { BuildSky(SkyMoods[i], output); });
}
