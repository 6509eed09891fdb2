/*
 * Draws the ammunition at the lower right and the armour figure at the lower left. The ammunition
 * counts are set from outside, but the weapon in hand is read from the player when drawing, and it
 * decides from which counts on the numbers warn. So the counts given must belong to that weapon.
 * The armour needs no player, only the three values set last.
 */
#include "hud/elements/HudScreen.h"

#include "assets/HudSpriteRegistry.h"
#include "combat/items/ItemTable.h"
#include "entities/GameState.h"
#include "entities/PlayerClient.h"
#include "hud/elements/HudNumber.h"
#include "hud/HudController.h"
#include "hud/UiStyle.h"
#include "player/PlayerEntity.h"

#include <algorithm>
#include <iterator>

using engine::Painter;
using engine::Rect;
using engine::TextAlign;

namespace {

constexpr int32_t FuelIcon = 114; // burns straight from the tank: no magazine

// From when on a count warns, and from when on urgently.
struct Warning {
    // Far below usual counts, so that a weapon without a row in the table gives no warning.
    int32_t low = -999, critical = -999;
};
struct WeaponWarnings {
    int32_t weapon;
    Warning loaded, carried;
};
// For each weapon the limits of what is loaded, then of what is carried: weapon 43 warns from 4
// loaded rounds and urgently from 2, but from 10 and 5 carried ones.
constexpr WeaponWarnings Warnings[] = {
    {43, {4, 2}, {10, 5}},   {44, {4, 2}, {10, 5}}, {45, {4, 2}, {16, 8}}, {46, {10, 5}, {50, 25}},
    {47, {10, 5}, {30, 15}}, {48, {2, 1}, {6, 3}},  {49, {2, 1}, {10, 5}}, {50, {20, 10}, {20, 10}},
};

// Both limits belong to the warning. With 10 and 5, a count of 11 has the usual colour, 10 to 6
// blink slowly, and 5 or less blink fast.
Color ColourOf(int32_t count, Warning warning) {
    if (count > warning.low) return UiStyle::Readout;
    return UiBlinkClock::WithAlpha(Color::Red,
                                   count > warning.critical ? UiBlinkClock::SlowBlink() : UiBlinkClock::FastBlink());
}

WeaponWarnings WarningsOf(const PlayerEntity& player) {
    const ItemDef* weapon = player.Client().persistent.weapon;
    // Empty hands are looked up as 0, which no row has, and so get the limits that don't warn.
    const auto* row = std::ranges::find(Warnings, weapon ? weapon->index : 0, &WeaponWarnings::weapon);
    return row == std::end(Warnings) ? WeaponWarnings{} : *row;
}

} // namespace

void HudScreen::Draw(Painter& painter, bool richStyle) const {
    const auto* player = static_cast<const PlayerEntity*>(Player());
    if (currentIcon == 0 || !player) return;
    const WeaponWarnings limits = WarningsOf(*player);
    const Rect canvas = painter.Canvas();
    const float right = canvas.Right() - UiStyle::Margin, bottom = canvas.Bottom() - UiStyle::Margin;
    const Rect block{right - 330, bottom - 74, 330, 64};
    UiStyle::DrawReadoutPlate(painter, true);
    const auto number = [&](Rect place, float size, int32_t count, Warning warning, TextAlign align) {
        HudNumber{place, size, ColourOf(count, warning), align, 10}.Draw(painter, count, richStyle);
    };

    if (const engine::Sprite* icon = HudWidgets().sprites.Get(currentIcon, richStyle))
        painter.Draw(*icon, Painter::Fit(*icon, {block.x - 60, block.y, 100, 64}));
    DrawExtraCount(painter, *player, richStyle);
    // Without a magazine there is one number, the whole supply, and it is judged by the limits for
    // carried rounds.
    if (currentIcon == FuelIcon || ammoCount < 0)
        return number(block, UiStyle::NumberText, itemCount, limits.carried, TextAlign::Right);
    const float middle = right - 120;
    // The loaded rounds end 16 before the stroke and the carried ones begin 16 after it, so both
    // stay close to it however many digits they have.
    number({block.x, block.y, middle - 16 - block.x, block.height}, UiStyle::NumberText, ammoCount, limits.loaded,
           TextAlign::Right);
    painter.Line({middle + 5, block.y + 6}, {middle - 5, block.Bottom() - 6}, 3, UiStyle::Dim);
    number({middle + 16, block.y + 12, 96, block.height - 12}, UiStyle::LargeText, itemCount, limits.carried,
           TextAlign::Left);
}

// The second pistol wears out, and the rifle may have a drum.
void HudScreen::DrawExtraCount(Painter& painter, const PlayerEntity& player, bool richStyle) const {
    struct Extra {
        int32_t weapon, item, icon;
    };
    // Weapon 44 shows the count of item 44, its own index; weapon 47 shows that of item 51.
    constexpr Extra extras[] = {{44, 44, 133}, {47, 51, 118}};
    const PlayerPersistent& carried = player.Client().persistent;
    for (const Extra& extra : extras) {
        const int32_t count = carried.inventory[extra.item];
        // The weapon is tested before its index is read, as the hands may be empty.
        if (!carried.weapon || carried.weapon->index != extra.weapon || count <= 0) continue;
        const Rect canvas = painter.Canvas();
        const Rect place{canvas.Right() - UiStyle::Margin - 300, canvas.Bottom() - UiStyle::Margin - 156, 72, 40};
        if (const engine::Sprite* icon = HudWidgets().sprites.Get(extra.icon, richStyle))
            painter.Draw(*icon, Painter::Fit(*icon, place));
        HudNumber{place.Moved({84, 0}), UiStyle::Text, UiStyle::Readout}.Draw(painter, count, richStyle);
    }
}

void HudScreenRows::SetValues(int32_t head, int32_t body, int32_t legs) {
    values[0] = head;
    values[1] = body;
    values[2] = legs;
}

// A figure, over which lie the state of each part's armour and the armour itself.
void HudScreenRows::Draw(Painter& painter, bool richStyle) const {
    struct Pictures {
        int32_t light, heavy, levels[3];
    };
    constexpr int32_t figure = 1;
    // One row each for head, body and legs, in the order of SetValues. The levels run from the
    // weakest protection to the strongest.
    constexpr Pictures pictures[] = {{3, 2, {8, 5, 4}}, {10, 9, {15, 12, 11}}, {17, 16, {22, 19, 18}}};
    constexpr float size = 128, textHeight = 30;
    const Rect place{UiStyle::Margin + 230, painter.Canvas().Bottom() - UiStyle::Margin - size + 18, size, size};
    const auto draw = [&](int32_t number) {
        if (const engine::Sprite* sprite = HudWidgets().sprites.Get(number, richStyle)) painter.Draw(*sprite, place);
    };
    draw(figure);
    for (int row = 0; row < 3; ++row) {
        if (values[row] <= 0) continue;
        // A value of 1064 is heavy armour with 40 left: it gets the middle level, the heavy
        // picture and the number 40. Exactly 1024 is still drawn, as heavy armour with 0, while a
        // plain 0 is skipped above. Light armour must therefore stay below the flag.
        const bool isHeavy = values[row] >= HeavyFlag;
        const int32_t shown = isHeavy ? values[row] - HeavyFlag : values[row];
        draw(pictures[row].levels[shown <= 33 ? 0 : shown <= 66 ? 1 : 2]);
        draw(isHeavy ? pictures[row].heavy : pictures[row].light);
        if (richStyle) continue; // the pictures are fine enough to tell
        const Rect text{place.Right() - 8, place.y + 8 + static_cast<float>(row) * (textHeight + 6), 60, textHeight};
        HudNumber{text, UiStyle::SmallText, UiStyle::Readout}.Draw(painter, shown, richStyle);
    }
}
