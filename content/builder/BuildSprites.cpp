#include "builder/BuildSprites.h"

#include "assets/TexturePair.h"
#include "builder/SaveFile.h"
#include "combat/items/ItemTable.h"
#include "modelwriter/ModelPicture.h"
#include "modelwriter/ModelWriter.h"
#include "texturewriter/HudPainter.h"
#include "texturewriter/Parallel.h"

#include <algorithm>
#include <fmt/format.h>
#include <stdexcept>

namespace fs = std::filesystem;

namespace {

void Save(const engine::Picture& picture, const std::string& name, const fs::path& folder) {
    SaveFile(picture, folder / (name + ".png"));
}

const ModelSource* Find(const std::vector<ModelSource>& models, const std::string& name) {
    const auto found = std::ranges::find(models, "models/" + name, &ModelSource::name);
    if (found == models.end()) throw std::runtime_error("a picture needs the model " + name);
    return &*found;
}

// The player, as the inventory shows him: the poses of a standing man side by side, and the same for each piece of
// armour that he can wear.
void DrawPortrait(const std::vector<ModelSource>& models, const ModelPicture::Skins& skins, const fs::path& output) {
    const auto find = [&](const std::string& name) { return Find(models, "characters/" + name); };
    const auto draw = [&](const std::string& file, const std::vector<const ModelSource*>& seen,
                          const std::vector<const ModelSource*>& wearer) {
        constexpr int poses = 8, framesBetween = 6, height = 640, width = height / 2;
        engine::Picture all = engine::Picture::Empty(poses * width, height);
        ForEachInParallel(poses, [&](size_t i) {
            const int pose = static_cast<int>(i);
            const ModelPicture view{
                .size = height, .yaw = 25, .pitch = 5, .frame = pose * framesBetween, .fittedFrame = 0};
            const engine::Picture one = view.Draw(seen, skins, wearer);
            for (int row = 0; row < height; ++row)
                std::copy_n(one.At(width / 2, row), width * 4, all.At(pose * width, row));
        });
        SaveFile(all, output / "ui" / (file + ".png"));
    };
    const std::vector<const ModelSource*> body{find("thug/head"), find("thug/torso"), find("thug/legs")};
    draw("portrait", body, {});
    for (const ItemDef& item : ItemTable::items)
        if (item.IsArmour())
            draw(fmt::format("portrait_{}", item.name), {find(fmt::format("armour/{}", item.name))}, body);
}

} // namespace

void BuildSprites(const std::vector<ModelSource>& models, const ModelPicture::Skins& skins, const fs::path& output) {
    const fs::path plain = output / "sprite", rich = output / RichFolder / "sprite";
    PaintHudPictures([&](const std::string& name, const engine::Picture& picture) {
        const bool isDigit = name.starts_with("digit") || name == "minus"; // both styles read the same ones
        Save(isDigit ? picture : MakeCoarse(picture), name, plain);
        Save(picture, name, rich);
    });
    DrawPortrait(models, skins, output);
    for (const ItemDef& item : ItemTable::items) {
        const std::string name(item.name);
        const ModelSource* model = Find(models, item.IsWeapon() ? "weapons/" + name + "/pickup" : "items/" + name);
        const ModelPicture view = item.IsWeapon() ? ModelPicture{.yaw = -75, .pitch = 70} : ModelPicture{};
        const engine::Picture picture = view.Draw({model}, skins);
        Save(MakeCoarse(picture), name, plain);
        Save(picture, name, rich);
    }
}
