/*
 * Draws the player's state over the game, anew in each frame and without keeping anything between
 * frames. DrawPlayerReadouts calls one function for each group, and each works out its own place
 * from the canvas and the margin. The groups at the lower left are stacked by fixed distances from
 * the bottom edge: health at 80, money at 156, carried things at 220. Whoever moves or enlarges
 * one has to check its neighbours. Pictures are looked up by name, and one that isn't found is
 * left out while the rest is still drawn.
 */
#include "hud/elements/PlayerReadouts.h"

#include "combat/items/ItemTable.h"
#include "entities/Character.h"
#include "entities/CompanionRecord.h"
#include "entities/ItemIndex.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "hud/Blink.h"
#include "hud/elements/HudNumber.h"
#include "hud/HudController.h"
#include "hud/UiStyle.h"
#include "player/PlayerEntity.h"
#include "world/CharacterRelations.h"
#include "world/EntitySearch.h"

#include <algorithm>
#include <fmt/format.h>

using engine::Painter;
using engine::Rect;
using engine::TextAlign;

namespace {

void DrawHealth(Painter& painter, const PlayerEntity& player) {
    constexpr float arm = 18, halfWidth = 6;
    // Cut to a whole number and never below 0, however far the last hit went: 0.6 shows as 0, and
    // so does -20.
    const int32_t health = std::max(static_cast<int32_t>(player.health), 0);
    const Colour colour = UiStyle::WarningColour(health, 39);
    const Rect place{UiStyle::Margin, painter.Canvas().Bottom() - UiStyle::Margin - 80, 200, 64};
    UiStyle::DrawReadoutPlate(painter, false);
    const Vector2 cross{place.x + arm, place.Centre().y};
    painter.Fill(Rect::Around(cross, 2 * arm, 2 * halfWidth), colour);
    painter.Fill(Rect::Around(cross, 2 * halfWidth, 2 * arm), colour);
    // The number starts at 52: the cross is 36 wide, and 16 are left free.
    HudNumber{
        {place.x + 52, place.y, place.width - 52, place.height}, UiStyle::NumberText, colour, TextAlign::Left, -10}
        .Draw(painter, health);
    // how much of it is left, under the number
    const float part = player.maxHealth > 0 ? Clamp01(player.health / player.maxHealth) : 0;
    const Rect line{place.x, place.Bottom() + 10, place.width, 6};
    painter.Fill(line, UiStyle::Plate);
    painter.Fill(line.Part(0, 0, part, 1), colour);
}

// Bubbles, as long as he holds his breath.
void DrawAir(Painter& painter, const PlayerEntity& player) {
    constexpr int bubbles = 8;
    constexpr float size = 20, gap = 8, place = 0.6f; // of the canvas's height
    if (player.liquid.level != LiquidLevel::Under || !player.IsAlive()) return;
    // Counted in bubbles: with 40% of the air left this is 3.2. Once airUntil has passed the
    // difference is negative, and the clamp keeps it at 0, which turns the empty bubbles red and
    // blinking.
    const float left = Clamp01((player.vitals.airUntil - Level().levelTime) / Vitals::AirSupply) * bubbles;
    const Rect canvas = painter.Canvas();
    const Colour empty = left > 0 ? UiStyle::Plate : Colour::Red.WithAlpha(Blink::Fast());
    // The middle of the first bubble; the row is centred, so it lies seven half steps of 28 to the
    // left, which is 98.
    Vector2 centre{canvas.Centre().x - (size + gap) * (bubbles - 1) / 2, canvas.height * place};
    for (int i = 0; i < bubbles; ++i) {
        // Each bubble takes its share of what is left: at 3.2 the first three are full, the fourth
        // has a fifth of its size, and the others show only their empty ground.
        const float filled = Clamp01(left - static_cast<float>(i));
        painter.FillRounded(Rect::Around(centre, size, size), size / 2, empty);
        painter.FillRounded(Rect::Around(centre, size * filled, size * filled), size * filled / 2, UiStyle::Air);
        centre.x += size + gap;
    }
}

// A figure, over which lie the state of each part's armour and the armour itself.
void DrawArmour(Painter& painter, const PlayerEntity& player) {
    struct Row {
        const char* part;
        int32_t light; // the heavy piece is the item after it
    };
    constexpr Row rows[] = {
        {"head", ItemIndex::LeatherCap}, {"torso", ItemIndex::PaddedVest}, {"legs", ItemIndex::PaddedGreaves}};
    constexpr float size = 128, textHeight = 30;
    const Rect place{UiStyle::Margin + 230, painter.Canvas().Bottom() - UiStyle::Margin - size + 18, size, size};
    const auto draw = [&](const std::string& name) {
        if (const engine::Sprite* picture = HudPicture(name)) painter.Draw(*picture, place);
    };
    draw("body");
    Rect text{place.Right() - 8, place.y + 8, 60, textHeight};
    for (const auto& [part, light] : rows) {
        const auto& inventory = player.Record().carried.inventory;
        // The heavy piece counts as soon as there is one, even if a light one is carried too. This
        // relies on the item indices: each heavy piece must stay directly after its light one.
        const int32_t heavy = inventory[light + 1], left = heavy != 0 ? heavy : inventory[light];
        if (left > 0) {
            // The state lies under the armour's own picture, so this order matters. Up to 33 it is
            // poor, from 34 to 66 worn, above that good.
            draw(fmt::format("{}_{}", part, left <= 33 ? "poor" : left <= 66 ? "worn" : "good"));
            draw(fmt::format("{}_{}", part, heavy != 0 ? "heavy" : "light"));
            if (!Hud().IsRich()) // its pictures are fine enough to tell
                HudNumber{text, UiStyle::SmallText, UiStyle::Readout}.Draw(painter, left);
        }
        // Moves on for a part without armour too, so that each number stays beside its own part of
        // the figure.
        text.y += textHeight + 6;
    }
}

void DrawMoney(Painter& painter, const PlayerEntity& player) {
    const float top = painter.Canvas().Bottom() - UiStyle::Margin - 156;
    const Colour colour = Hud().IsRich() ? UiStyle::Readout : UiStyle::PlainReadout;
    if (const engine::Sprite* coin = HudPicture("coin")) painter.Draw(*coin, {UiStyle::Margin, top, 36, 36});
    HudNumber{{UiStyle::Margin + 50, top, 160, 36}, 36, colour, TextAlign::Left, -10}.Draw(
        painter, player.Record().carried.money);
}

void DrawCarriedThings(Painter& painter, const PlayerEntity& player) {
    constexpr float cell = 56;
    Rect place{UiStyle::Margin, painter.Canvas().Bottom() - UiStyle::Margin - 220, cell - 8, cell - 8};
    for (const ItemDef& item : ItemTable::items) {
        // The row follows the order of the item table and closes up over things he doesn't carry.
        if (!item.isOnHud || !player.Record().carried.Has(item.index)) continue;
        if (const engine::Sprite* picture = HudPicture(item.name))
            painter.Draw(*picture, Painter::Fit(*picture, place));
        // Even without a picture a carried thing takes up its cell.
        place.x += cell;
    }
}

// A weapon or an upgrade of it that wears out: how often it can still be used.
void DrawUsesLeft(Painter& painter, const PlayerBelongings& carried) {
    for (const ItemDef& item : ItemTable::items) {
        const int32_t count = carried.inventory[item.index];
        // Either the weapon in hand itself or an item that names it as its weapon. carried.weapon
        // must not be null here; DrawAmmunition has made sure of that before it calls.
        const bool belongsToWeapon = &item == carried.weapon || item.weapon == carried.weapon->index;
        if (!item.WearsOut() || !belongsToWeapon || count <= 0) continue;
        const Rect canvas = painter.Canvas();
        const Rect place{canvas.Right() - UiStyle::Margin - 300, canvas.Bottom() - UiStyle::Margin - 156, 72, 40};
        if (const engine::Sprite* picture = HudPicture(item.name))
            painter.Draw(*picture, Painter::Fit(*picture, place));
        HudNumber{place.Moved({84, 0}), UiStyle::Text, UiStyle::Readout}.Draw(painter, count);
    }
}

// Rounds in the weapon, and what is left of them in the player's pockets.
void DrawAmmunition(Painter& painter, const PlayerEntity& player) {
    const PlayerBelongings& carried = player.Record().carried;
    const ItemDef* weapon = carried.weapon;
    const ItemDef* rounds = weapon ? weapon->Ammunition() : nullptr;
    // Nothing is drawn for a weapon that takes no ammunition, for a holstered one, or in an inn.
    if (!rounds || carried.holsteredWeapon || Level().isInn) return;
    const Rect canvas = painter.Canvas();
    const float right = canvas.Right() - UiStyle::Margin, bottom = canvas.Bottom() - UiStyle::Margin;
    const Rect block{right - 330, bottom - 74, 330, 64};
    UiStyle::DrawReadoutPlate(painter, true);
    const auto number = [&](Rect place, float size, int32_t count, int32_t low, TextAlign align) {
        HudNumber{place, size, UiStyle::WarningColour(count, low), align, 10}.Draw(painter, count);
    };

    if (const engine::Sprite* picture = HudPicture(rounds->name))
        painter.Draw(*picture, Painter::Fit(*picture, {block.x - 60, block.y, 100, 64}));
    DrawUsesLeft(painter, carried);
    const int32_t reserve = carried.inventory[rounds->index];
    // Without a magazine the weapon has no count of its own, so the reserve alone gets the large
    // number and the whole block.
    if (weapon->magazineSize == 0)
        return number(block, UiStyle::NumberText, reserve, weapon->lowReserve, TextAlign::Right);
    const float middle = right - 120;
    // The magazine ends 16 before the slash and the reserve begins 16 after it, so both keep close
    // to it however many digits they have.
    number({block.x, block.y, middle - 16 - block.x, block.height}, UiStyle::NumberText,
           carried.magazine[weapon->magazineSlot], weapon->lowMagazine, TextAlign::Right);
    painter.Line({middle + 5, block.y + 6}, {middle - 5, block.Bottom() - 6}, 3, UiStyle::Dim);
    number({middle + 16, block.y + 12, 96, block.height - 12}, UiStyle::LargeText, reserve, weapon->lowReserve,
           TextAlign::Left);
}

// Their health, and what they are doing.
void DrawCompanions(Painter& painter) {
    constexpr int32_t steps = 10;
    constexpr float stepHealth = 20, size = 84;
    const Rect canvas = painter.Canvas();
    Rect place{canvas.Centre().x - size, canvas.Bottom() - UiStyle::Margin - size, size, size};
    // Room for the largest party; whoever would come after that is not drawn.
    const float end = place.x + LargestParty * size;
    const auto draw = [&](const std::string& name, Colour colour) {
        if (const engine::Sprite* picture = HudPicture(name)) painter.Draw(*picture, place, colour);
    };
    for (const Entity* entity : ActiveEntities()) {
        const Character* companion = entity->AsCharacter();
        if (place.x >= end) break;
        if (!companion || !companion->IsAlive() || !IsCompanion(*companion)) continue;
        const bool isWell = companion->health >= companion->maxHealth;
        // There are pictures from 0 to 10, one for every 20 of health: 130 of 150 gives 6. A
        // companion in full health gets 10 whatever his maximum, as 150 of 150 would otherwise
        // give only 7.
        draw(fmt::format("companion{}",
                         isWell ? steps : std::min(static_cast<int32_t>(companion->health / stepHealth), steps)),
             Colour::White);
        const Colour alarm = Hud().IsRich() ? Colour::Red : Colour::White;
        // The most urgent state wins: a living enemy blinks, an order to go somewhere shows the
        // same sign steadily, and waiting comes last.
        if (companion->enemy && companion->enemy->IsAlive()) draw("companion_fights", alarm.WithAlpha(Blink::Slow()));
        else if (companion->orders.IsSent()) draw("companion_fights", alarm);
        else if (companion->orders.isToWait) draw("companion_waits", Hud().IsRich() ? UiStyle::Waiting : Colour::White);
        // Reached only for companions that were drawn, so the others leave no gaps.
        place.x += size;
    }
}

} // namespace

void DrawPlayerReadouts(Painter& painter, const PlayerEntity& player) {
    // At home the whole group is left out.
    if (Level().isHome) return;
    DrawHealth(painter, player);
    DrawArmour(painter, player);
    DrawMoney(painter, player);
    DrawCarriedThings(painter, player);
    DrawAmmunition(painter, player);
    DrawCompanions(painter);
    DrawAir(painter, player);
}
