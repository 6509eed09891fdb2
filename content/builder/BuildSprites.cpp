#include "builder/BuildSprites.h"

#include "builder/SaveFile.h"
#include "combat/items/ItemTable.h"
#include "entities/ItemIndex.h"
#include "modelwriter/ModelPicture.h"
#include "modelwriter/ModelWriter.h"
#include "texturewriter/HudPainter.h"

#include <algorithm>
#include <set>
#include <stdexcept>

namespace fs = std::filesystem;

namespace {

void Save(const engine::Picture& picture, int number, const fs::path& output) {
    SaveFile(picture, output / (std::to_string(number) + ".png"));
}

const ModelSource* ModelOf(const ItemDef& item, const std::vector<ModelSource>& models) {
    const std::string number = std::to_string(item.index);
    for (const std::string& name :
         {"models/items/item" + number + "/main", "models/weapons/weapon" + number + "/pickup",
          std::string("models/items/keys/key")}) {
        const auto found = std::ranges::find(models, name, &ModelSource::name);
        if (found != models.end()) return &*found;
    }
    return nullptr;
}

// The player, as the inventory shows him: the poses of a standing man side by side, and the same for each piece of
// armour that he can wear.
void DrawPortrait(const std::vector<ModelSource>& models, const ModelPicture::Skins& skins, const fs::path& output) {
    const auto find = [&](const std::string& name) {
        const auto found = std::ranges::find(models, "models/characters/" + name, &ModelSource::name);
        if (found == models.end()) throw std::runtime_error("the portrait needs " + name);
        return &*found;
    };
    const auto draw = [&](const std::string& file, const std::vector<const ModelSource*>& seen,
                          const std::vector<const ModelSource*>& wearer) {
        constexpr int poses = 8, framesBetween = 6, height = 640, width = height / 2;
        engine::Picture all{poses * width, height,
                            std::vector<uint8_t>(static_cast<size_t>(poses) * width * height * 4)};
        for (int pose = 0; pose < poses; ++pose) {
            const ModelPicture view{
                .size = height, .yaw = 25, .pitch = 5, .frame = pose * framesBetween, .fittedFrame = 0};
            const engine::Picture one = view.Draw(seen, skins, wearer);
            for (int row = 0; row < height; ++row)
                std::copy_n(&one.texels[(static_cast<size_t>(row) * height + width / 2) * 4], width * 4,
                            &all.texels[(static_cast<size_t>(row) * all.width + pose * width) * 4]);
        }
        SaveFile(all, output / "ui" / (file + ".png"));
    };
    const std::vector<const ModelSource*> body{find("thug/head"), find("thug/torso"), find("thug/legs")};
    draw("portrait", body, {});
    for (int item = ItemIndex::LeatherCap; item <= ItemIndex::SteelGreaves; ++item)
        draw("portrait_item" + std::to_string(item), {find("armour/item" + std::to_string(item))}, body);
}

} // namespace

void BuildSprites(const std::vector<ModelSource>& models, const ModelPicture::Skins& skins, const fs::path& output) {
    constexpr int firstDigit = 55, lastDigit = 65; // both styles read the same ones
    const fs::path plain = output / "sprite", other = output / "style1" / "sprite";
    for (size_t i = 0; i < HudSpriteCount(); ++i) {
        const PaintedSprite sprite = PaintHudSprite(i);
        const bool isDigit = sprite.number >= firstDigit && sprite.number <= lastDigit;
        Save(isDigit ? sprite.picture : MakeCoarse(sprite.picture), sprite.number, plain);
        Save(sprite.picture, sprite.number, other);
    }
    DrawPortrait(models, skins, output);
    std::set<int> drawn{0};
    for (const ItemDef& item : ItemTable::items)
        for (const int icon : {item.ListIcon(), item.ammoIconId}) {
            if (!drawn.insert(icon).second) continue;
            const ModelSource* model = ModelOf(item, models);
            if (!model) throw std::runtime_error("item " + std::to_string(item.index) + " has no model");
            const bool liesFlat = item.behaviour == ItemBehaviour::Weapon;
            const ModelPicture view = liesFlat ? ModelPicture{.yaw = -75, .pitch = 70} : ModelPicture{};
            const engine::Picture picture = view.Draw({model}, skins);
            Save(MakeCoarse(picture), icon, plain);
            Save(picture, icon, other);
        }
}
