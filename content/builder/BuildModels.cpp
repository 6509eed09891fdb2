/*
 * Makes the pictures of materials, the clothes in three states, the packed models and at last the
 * sprites drawn from them. Materials are read first, because outfits, models and sprites are all
 * built from them, and figures come before the models that use them. Each product goes to
 * part.Bring as a text of its name and inputs, with a function that writes it into a given folder.
 */
#include "builder/BuildModels.h"

#include "assets/TexturePair.h"
#include "builder/BuildSprites.h"
#include "foundation/TextHash.h"
#include "modelwriter/ModelReader.h"
#include "modelwriter/Outfits.h"
#include "modelwriter/Wounds.h"
#include "toolkit/ContentPart.h"
#include "toolkit/Files.h"
#include "toolkit/Parallel.h"

#include <fmt/format.h>

namespace fs = std::filesystem;

namespace {

// Both styles of a picture share one name and differ only in the folder.
void Save(const Materials::Pictures& pictures, const fs::path& output, const std::string& name) {
    SaveFile(pictures.plain, output / (name + ".png"));
    SaveFile(pictures.colours, output / RichFolder / (name + ".png"));
}

// What people wear, whole, hurt and torn.
void BuildClothes(const Outfits& outfits, ContentPart& part) {
    const std::vector<std::string> names = outfits.Names();
    ForEachInParallel(names.size(), [&](size_t i) {
        part.Bring(names[i] + outfits.Inputs(names[i]), [&](const fs::path& folder) {
            // The seed hangs on the name alone, so neither the order of the threads nor the other
            // outfits change the wounds, and all three states share it.
            const uint32_t seed = TextHash(names[i]);
            for (const auto& [ending, wounds] :
                 {std::pair{"", Wounds{0, 0, seed}}, {"_hurt", {0.37f, 1, seed}}, {"_torn", {0.44f, 2, seed}}}) {
                // Stain changes a picture in place, so each state starts from a fresh one.
                // Otherwise the torn clothes would also bear the stains of the hurt ones.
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
        part.Bring(picture.Skin() + picture.Inputs(),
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
