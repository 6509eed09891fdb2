/*
 * Draws the plate at the lower right of a trader's menu, from what the trader says is chosen. An
 * offer gets its picture, name and price, a category only its name, and if neither has anything to
 * say there is no plate at all.
 */
#include "hud/elements/OfferPlate.h"

#include "combat/items/ItemDef.h"
#include "engine/Screen.h"
#include "engine/ui/Painter.h"
#include "entities/Character.h"
#include "entities/PlayerRecord.h"
#include "hud/HudController.h"
#include "hud/UiStyle.h"
#include "hud/UiTexts.h"
#include "objects/trader/Trader.h"
#include "player/PlayerEntity.h"

#include <fmt/format.h>
#include <string>

using engine::Painter;
using engine::Rect;

static bool CanPay(int32_t price) {
    return LocalPlayer()->Record().carried.money >= price;
}

// The picture takes the left 34% of the place and the text starts at 38%. The offer must have an
// item, as it is dereferenced unchecked.
static void DrawGoods(Painter& painter, Rect place, const TraderOffer& offer, bool isInStore) {
    const ItemDef& item = *offer.Item();
    if (const engine::Sprite* picture = HudPicture(item.name))
        painter.Draw(*picture, Painter::Fit(*picture, place.Part(0, 0, 0.34f, 1)), {1, 1, 1, isInStore ? 1 : 0.4f});
    std::string name = ItemText(item);
    // Ammunition is sold in packs, so the name carries the rounds the player gets, not the
    // quantity of the offer.
    if (item.IsAmmunition()) name += fmt::format("  × {}", item.RoundsGiven(offer.quantity));
    const Rect text = place.Part(0.38f, 0, 1, 1);
    painter.Draw(name, text.Part(0, 0.1f, 1, 0.5f), {.size = UiStyle::Text, .weight = engine::FontWeight::Bold});
    // Being out of store goes before the price: such goods are dim even if the player couldn't pay
    // for them. Having exactly the price is enough.
    const Colour colour = !isInStore ? UiStyle::Dim : CanPay(offer.price) ? UiStyle::Readout : UiStyle::Warning;
    painter.Draw(isInStore ? fmt::format("{} {}", UiText("PRICE"), offer.price) : UiText("NOT_IN_STORE"),
                 text.Part(0, 0.5f, 1, 0.9f), {.size = UiStyle::Text, .colour = colour});
}

void DrawOfferPlate(Painter& painter, const Trader& trader) {
    constexpr float width = OfferPlateWidth, height = 150, padding = 20, aboveHelp = 16;
    const Rect canvas = painter.Canvas();
    const Rect plate{canvas.Right() - UiStyle::Margin - width, canvas.Bottom() - UiStyle::Margin - aboveHelp - height,
                     width, height};
    const TraderOffer* offer = trader.ChosenOffer();
    const std::string category = offer ? "" : UiText(fmt::format("TRADER_ROW_{}", trader.ChosenCategory()));
    // A category whose text comes back empty leaves the screen free instead of showing a bare
    // plate.
    if (!offer && category.empty()) return;
    UiStyle::DrawPanel(painter, plate);
    const Rect inside = plate.Grown(-padding, -padding);
    if (offer) DrawGoods(painter, inside, *offer, trader.HasChosenInStore());
    else painter.Draw(category, inside, {.size = UiStyle::LargeText, .align = engine::TextAlign::Centre});
}
