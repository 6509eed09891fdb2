/*
 * Shows the player's moving figure with his armour, and beside and below it the numbers for
 * armour, health and money. Load collects the pictures as layers, from the bare figure upwards,
 * and Draw lays them over each other in that order. The numbers are read afresh in each Draw but
 * the layers are not, so Load has to run again when what he wears has changed.
 */
#include "hud/elements/Portrait.h"

#include "combat/items/ItemTable.h"
#include "engine/drawing/Sprite.h"
#include "engine/drawing/Texture2D.h"
#include "engine/Resources.h"
#include "engine/Time.h"
#include "engine/ui/Painter.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/ItemIndex.h"
#include "entities/PlayerRecord.h"
#include "hud/UiStyle.h"
#include "hud/UiTexts.h"

#include <fmt/format.h>
#include <utility>

using engine::FontWeight;
using engine::Painter;
using engine::Rect;
using engine::TextAlign;

// He himself, and over him what he wears: of two pieces for the same part the stronger one.
void Portrait::Load() {
    struct Part {
        int32_t strong, light;
    };
    // Also the order of drawing: greaves lie under the vest, and the helmet comes last.
    constexpr Part parts[] = {{ItemIndex::SteelGreaves, ItemIndex::PaddedGreaves},
                              {ItemIndex::SteelVest, ItemIndex::PaddedVest},
                              {ItemIndex::SteelHelmet, ItemIndex::LeatherCap}};
    const auto add = [this](const std::string& name) {
        // A picture that isn't found is left out, so layers never holds a null pointer.
        if (auto picture = engine::Resources::Load<engine::Texture2D>("ui/" + name)) layers.push_back(picture);
    };
    const auto& carried = Player()->Record().carried.inventory;
    const auto before = std::exchange(layers, {}); // held to the end: what he still wears isn't read again
    add("portrait");
    for (const Part& part : parts) {
        // The strong piece counts if there is anything left of it. With a steel vest at 0 and a
        // padded one at 40 the padded one is added; with both at 0 the next line adds nothing.
        const int32_t worn = carried[part.strong] > 0 ? part.strong : part.light;
        if (carried[worn] > 0) add(fmt::format("portrait_{}", ItemTable::Find(worn)->name));
    }
}

// One pose passes into the next.
static void DrawFigure(Painter& painter, Rect place, const std::shared_ptr<engine::Texture2D>& picture) {
    constexpr int poses = 8;
    constexpr float posesInASecond = 1.65f;
    // All layers are drawn from the same clock, which keeps the armour in step with the body.
    const float time = engine::Time::UnscaledNow() * posesInASecond;
    const auto draw = [&](int pose, float alpha) {
        engine::Sprite sprite = Painter::Whole(picture);
        // The poses stand side by side in one picture, each an eighth of its width; the remainder
        // leads from the last back to the first.
        sprite.size.x /= poses;
        sprite.position.x = sprite.size.x * static_cast<float>(pose % poses);
        painter.Draw(sprite, place, {1, 1, 1, alpha});
    };
    const int pose = static_cast<int>(time);
    draw(pose, 1);
    // Drawn over the full pose, so the figure doesn't turn transparent in between. After 5 s time
    // is 8.25: pose 0 is solid and pose 1 lies over it at a quarter.
    draw(pose + 1, time - static_cast<float>(pose));
}

// With the state of the armour where it is worn.
void Portrait::Draw(Painter& painter, Rect place) const {
    constexpr float numberWidth = 90;
    const PlayerCharacter& player = *Player();
    const PlayerRecord& record = player.Record();
    const Rect body = place.Part(0, 0, 1, 0.84f);
    for (const auto& picture : layers)
        DrawFigure(painter, Rect::Around({body.Centre().x - 30, body.Centre().y}, body.height / 2, body.height),
                   picture);
    const auto value = [&](const std::string& text, const char* key, Rect cell) {
        painter.Draw(text, cell.Part(0, 0, 1, 0.62f),
                     {.size = UiStyle::LargeText,
                      .colour = UiStyle::Readout,
                      .align = TextAlign::Centre,
                      .weight = FontWeight::Bold});
        painter.Draw(UiText(key), cell.Part(0, 0.62f, 1, 1), UiStyle::Centred(UiStyle::SmallText, UiStyle::Plain));
    };
    const Rect number{body.Right() - numberWidth, body.y, numberWidth, 76};
    // The shifts are parts of the body's height, which puts the numbers beside head, torso and
    // legs at any size.
    value(std::to_string(record.HeadArmourTotal()), "ARMOUR_HEAD", number.Moved({0, body.height * 0.03f}));
    value(std::to_string(record.TorsoArmourTotal()), "ARMOUR_BODY", number.Moved({0, body.height * 0.32f}));
    value(std::to_string(record.LegArmourTotal()), "ARMOUR_LEGS", number.Moved({0, body.height * 0.7f}));
    value(fmt::format("{}/{:.0f}", static_cast<int32_t>(player.health), player.maxHealth), "HEALTH",
          place.Part(0, 0.88f, 0.5f, 1));
    value(std::to_string(record.carried.money), "MONEY", place.Part(0.5f, 0.88f, 1, 1));
}
