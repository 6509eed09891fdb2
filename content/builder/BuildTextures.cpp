/*
 * Paints surfaces, effects and skies and saves them as pictures below a part's folder. Recipes and
 * skies are read from texts in `sources`, while effects are counted and painted by code. Each is
 * one piece for ContentPart::Bring: a text that stands for what it is made from, and a function
 * that saves its files into the folder it gets. Pieces are handled in parallel, so none may write
 * a file that another one writes.
 */
#include "builder/BuildTextures.h"

#include "assets/TexturePair.h"
#include "texturewriter/EffectPainter.h"
#include "texturewriter/SkyPainter.h"
#include "texturewriter/TexturePainter.h"
#include "texturewriter/TextureRecipe.h"
#include "toolkit/ContentPart.h"
#include "toolkit/Files.h"
#include "toolkit/Parallel.h"

#include <vector>

#include <fmt/format.h>

namespace fs = std::filesystem;

namespace {

void SaveTexture(const PaintedTexture& texture, const std::string& name, const fs::path& output) {
    const fs::path other = output / RichFolder / "textures";
    SaveFile(texture.plain, output / "textures" / (name + ".png"));
    SaveFile(texture.colours, other / (name + ".png"));
    // A surface without glow has a picture of width 0 here, and gets no file for it.
    if (texture.glow.width != 0) SaveFile(texture.glow, other / (name + "_glow.png"));
    if (texture.isLiquid) {
        SaveFile(texture.normals, output / "textures" / (name + "_warp.png"));
        SaveFile(texture.normals, other / (name + "_warp.png"));
    }
    const bool bendsLight = texture.isLiquid || name.starts_with("glass/");
    if (bendsLight) SaveFile(texture.normals, other / (name + "_distort.png"));
}

void BuildSky(const SkyMood& mood, bool isForRests, const fs::path& output) {
    // These names go with sky.faces by index, so they have to stand in the order in which PaintSky
    // fills the faces.
    constexpr const char* sides[] = {"north", "south", "west", "east", "up", "down"};
    PaintedSky sky = PaintSky(mood);
    SaveFile(sky.air, output / "sky" / (mood.name + "_air.png"));
    for (const std::string_view style : {std::string_view(), RichFolder}) {
        const std::string name = std::string(style) + "sky/" + mood.name + "_";
        for (size_t i = 0; i < sky.faces.size(); ++i)
            SaveFile(sky.faces[i], output / (name + sides[i] + ".png"));
        SaveFile(sky.panorama, output / (name + "all.png"));
        if (isForRests) SaveFile(sky.panorama, output / style / "sky/rest_all.png");
    }
}

} // namespace

void BuildTextures(const fs::path& sources, ContentPart& part) {
    const std::vector<TextureRecipe> recipes = ReadRecipes(sources / "surfaces.txt");
    ForEachInParallel(recipes.size(), [&](size_t i) {
        part.Bring(recipes[i].Inputs(),
                   [&](const fs::path& folder) { SaveTexture(PaintTexture(recipes[i]), recipes[i].name, folder); });
    });
    ForEachInParallel(EffectCount(), [&](size_t i) {
        // The number is enough: how an effect looks is in the painter's code, which the digest
        // that main gives to this part takes in.
        part.Bring(fmt::format("effect {}", i), [&](const fs::path& folder) {
            const PaintedEffect effect = PaintEffect(i);
            const std::string path = "textures/effects/" + std::string(effect.name) + ".png";
            SaveFile(effect.plain, folder / path);
            SaveFile(effect.colours, folder / RichFolder / path);
        });
    });
    const std::vector<SkyMood> skies = ReadSkies(sources / "skies.txt");
    ForEachInParallel(skies.size(), [&](size_t i) {
        // The first sky also becomes the picture for rests, so its place in the list is part of
        // the text: one that moves to the front has to be made again.
        part.Bring(fmt::format("{} {}", i, skies[i].inputs),
                   [&](const fs::path& folder) { BuildSky(skies[i], i == 0, folder); });
    });
}
