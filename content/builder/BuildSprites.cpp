/*
 * Makes the pictures for the display, the inventory and the items. Studio keeps what the drawn
 * ones share: the models to look up, the inputs of all materials, and the arranged materials
 * themselves, which are made once and only when needed. BuildSprites first paints the display,
 * then draws the portraits and at last one picture for each item. Sprites are saved in a coarse
 * and a rich style, portraits in one only.
 */
#include "builder/BuildSprites.h"

#include "assets/TexturePair.h"
#include "combat/items/ItemTable.h"
#include "modelwriter/Materials.h"
#include "modelwriter/ModelPicture.h"
#include "modelwriter/ModelWriter.h"
#include "texturewriter/HudPainter.h"
#include "toolkit/ContentPart.h"
#include "toolkit/Files.h"
#include "toolkit/Parallel.h"

#include <algorithm>
#include <functional>
#include <future>
#include <stdexcept>

#include <fmt/format.h>

namespace fs = std::filesystem;

namespace {

void Save(const engine::Picture& picture, const std::string& name, const fs::path& folder) {
    SaveFile(picture, folder / (name + ".png"));
}

using Models = std::vector<const ModelSource*>;

// Draws models for pictures that last as long as the models in them, and what all models are made of, stay the same.
class Studio {
public:
    // Keeps references to the models, the materials and the part, so all three must outlive the
    // studio.
    Studio(const std::vector<ModelSource>& models, const std::vector<Materials>& materials, ContentPart& part)
        : models(models), part(part) {
        for (const Materials& picture : materials)
            materialInputs += picture.Inputs();
        // Deferred work runs inside the first get() and not before, so a build in which nothing
        // has to be drawn never arranges the materials. Later calls share the same result.
        skins = std::async(std::launch::deferred, [&] {
                    ModelPicture::Skins arranged;
                    for (const Materials& picture : materials)
                        arranged.emplace(picture.Skin(), picture.Arrange().colours);
                    return arranged;
                }).share();
    }

    // Answers a pointer into the list of models and never null, since an unknown name throws.
    const ModelSource* Find(const std::string& name) const {
        const auto found = std::ranges::find(models, "models/" + name, &ModelSource::name);
        if (found == models.end()) throw std::runtime_error("a picture needs the model " + name);
        return &*found;
    }
    // `draw` is only called for what nobody has drawn yet.
    void Bring(const std::string& name, const Models& seen,
               const std::function<void(const ModelPicture::Skins&, const fs::path& folder)>& draw) const {
        // The inputs of all materials go into each key, even if the models use few of them, so a
        // change to one material renews every picture drawn here.
        std::string inputs = name + materialInputs;
        for (const ModelSource* model : seen)
            inputs += model->Inputs();
        part.Bring(inputs, [&](const fs::path& folder) { draw(skins.get(), folder); });
    }

private:
    const std::vector<ModelSource>& models;
    ContentPart& part;
    std::string materialInputs;
    std::shared_future<ModelPicture::Skins> skins;
};

// The player, as the inventory shows him: the poses of a standing man side by side, and the same for each piece of
// armour that he can wear.
void DrawPortrait(const Studio& studio) {
    const auto find = [&](const std::string& name) { return studio.Find("characters/" + name); };
    // `seen` and `wearer` reach the drawing apart, but the key needs both: armour has to be drawn
    // anew when the body under it changes.
    const auto draw = [&](const std::string& name, const Models& seen, const Models& wearer) {
        Models all = seen;
        all.insert(all.end(), wearer.begin(), wearer.end());
        studio.Bring(name, all, [&](const ModelPicture::Skins& skins, const fs::path& folder) {
            // Eight poses of 320 by 640 make a strip of 2560 by 640.
            constexpr int poses = 8, framesBetween = 6, height = 640, width = height / 2;
            engine::Picture picture = engine::Picture::Empty(poses * width, height);
            ForEachInParallel(poses, [&](size_t i) {
                const int pose = static_cast<int>(i);
                // The poses are frames 0, 6, 12 and so on up to 42, so the models need at least 43
                // frames to show eight different ones.
                const ModelPicture view{
                    .size = height, .yaw = 25, .pitch = 5, .frame = pose * framesBetween, .fittedFrame = 0};
                const engine::Picture one = view.Draw(seen, skins, wearer);
                // The view is a square of 640, of which only the middle half is kept: columns 160
                // to 479, four bytes each, go to column 320 * pose. The strips don't overlap, so
                // the threads can fill one picture together.
                for (int row = 0; row < height; ++row)
                    std::copy_n(one.At(width / 2, row), width * 4, picture.At(pose * width, row));
            });
            Save(picture, name, folder / "ui");
        });
    };
    const Models body{find("thug/head"), find("thug/torso"), find("thug/legs")};
    // The bare body is what is seen here and has no wearer. For armour below, the piece is seen
    // and the body becomes its wearer.
    draw("portrait", body, {});
    for (const ItemDef& item : ItemTable::items)
        if (item.IsArmour())
            draw(fmt::format("portrait_{}", item.name), {find(fmt::format("armour/{}", item.name))}, body);
}

} // namespace

void BuildSprites(const std::vector<ModelSource>& models, const std::vector<Materials>& materials, ContentPart& part) {
    const auto save = [](const engine::Picture& plain, const engine::Picture& rich, const std::string& name,
                         const fs::path& folder) {
        Save(plain, name, folder / "sprite");
        Save(rich, name, folder / RichFolder / "sprite");
    };
    // The painter takes nothing from models or materials, so a fixed word is its whole input.
    part.Bring("hud", [&](const fs::path& folder) {
        PaintHudPictures([&](const std::string& name, const engine::Picture& picture) {
            const bool isDigit = name.starts_with("digit") || name == "minus"; // both styles read the same ones
            save(isDigit ? picture : MakeCoarse(picture), picture, name, folder);
        });
    });
    const Studio studio(models, materials, part);
    DrawPortrait(studio);
    for (const ItemDef& item : ItemTable::items) {
        const std::string name(item.name);
        // Find puts "models/" in front, so a weapon is sought as models/weapons/<name>/pickup. An
        // item without a model stops the build.
        const ModelSource* model = studio.Find(item.IsWeapon() ? "weapons/" + name + "/pickup" : "items/" + name);
        const ModelPicture view = item.IsWeapon() ? ModelPicture{.yaw = -75, .pitch = 70} : ModelPicture{};
        studio.Bring(name, {model}, [&](const ModelPicture::Skins& skins, const fs::path& folder) {
            // Drawn once, and the coarse style is made from the rich one, so both show the same
            // view.
            const engine::Picture picture = view.Draw({model}, skins);
            save(MakeCoarse(picture), picture, name, folder);
        });
    }
}
