/*
 * Lists the carried weapons in a ring and has the player wield the one that is chosen. Opening the
 * panel slows time and builds the rows afresh, so counts and keys are those of that moment;
 * closing it puts back the time scale that was found. A row's id is the item's index, or
 * `HolsterRow`, and `OnChoose` turns it into a command.
 */
#include "hud/WeaponWheelPanel.h"

#include "combat/items/ItemTable.h"
#include "engine/Time.h"
#include "engine/ui/Painter.h"
#include "entities/PlayerRecord.h"
#include "hud/HudController.h"
#include "hud/UiStyle.h"
#include "hud/UiTexts.h"
#include "player/PlayerCommands.h"
#include "player/PlayerEntity.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>
#include <numbers>

using engine::Time;

// Item indices are places in the inventory, so a negative id can't be a weapon's.
static constexpr int32_t HolsterRow = -1;

// Pockets and magazine, in colours that warn.
static std::string DescribeRounds(const ItemDef& weapon, const PlayerBelongings& carried) {
    const ItemDef* rounds = weapon.Ammunition();
    if (!rounds) return "";
    // With `low` at 25, a count of 26 has the usual colour, 25 the accent and 0 red.
    const auto coloured = [](int32_t count, int32_t low) {
        const Colour colour = count <= 0 ? Colour::Red : count <= low ? UiStyle::Accent : UiStyle::Readout;
        return fmt::format("{}{}</color>", UiStyle::ColourTag(colour), count);
    };
    const int32_t reserve = carried.inventory[rounds->index];
    if (weapon.magazineSize == 0) return coloured(reserve, 25);
    // With `low` at 0 the magazine goes straight from the usual colour to red; the reserve has the
    // accent at its last round.
    return coloured(carried.magazine[weapon.magazineSlot], 0) + " / " + coloured(reserve, 1);
}

void WeaponWheelPanel::OnActivate() {
    constexpr float slowMotion = 0.25f;
    savedTimeScale = Time::TimeScale();
    Time::SetTimeScale(slowMotion);
    const PlayerBelongings& carried = Player()->Record().carried;
    rows = {{HolsterRow, UiText("ACTION_HOLSTER")}};
    for (const ItemDef& weapon : ItemTable::items) {
        if (!weapon.IsWeapon() || !carried.Has(weapon.index)) continue;
        // While another weapon is requested, the one still held doesn't count as in hand.
        const bool isInHand = carried.weapon == &weapon && !carried.requestedWeapon;
        rows.push_back({weapon.index, WeaponTextWithKey(weapon), DescribeRounds(weapon, carried), !isInHand,
                        weapon.name, isInHand});
    }
}

void WeaponWheelPanel::OnDeactivate() {
    Time::SetTimeScale(savedTimeScale);
}

void WeaponWheelPanel::LetGo() {
    if (IsWaiting()) ChooseHighlighted();
}

// Clockwise, the first one at the top.
Vector2 WeaponWheelPanel::PlaceOf(size_t row) const {
    // Of four rows, the second is at a quarter turn, which gives (1, 0), the right. The holster
    // row is there from `OnActivate` on, so the divisor isn't zero.
    const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(row) / static_cast<float>(rows.size());
    return {std::sin(angle), -std::cos(angle)};
}

RadialPanel::Shape WeaponWheelPanel::ShapeIn(engine::Rect canvas) const {
    const Vector2 centre = canvas.Centre();
    // On a narrow canvas the ring shrinks, so that half a plate still fits beside its outermost
    // point.
    return {.centre = centre,
            .radii = {std::min(530.0f, centre.x - PlateWidth / 2), std::min(350.0f, centre.y - 90)},
            .plateHeight = 132,
            .dimming = 0.4f};
}

void WeaponWheelPanel::DrawOnPlate(engine::Painter& painter, const Row& row, engine::Rect plate, Colour colour) const {
    constexpr float pictureSize = 170; // with the room around the weapon
    if (row.picture.empty()) return painter.Draw(row.text, plate, UiStyle::Centred(UiStyle::SmallText, colour));
    if (const engine::Sprite* picture = PanelPicture(row.picture))
        painter.Draw(*picture, engine::Rect::Around({plate.Centre().x, plate.y + 38}, pictureSize, pictureSize));
    painter.Draw(row.text, plate.Part(0, 0.5f, 1, 0.75f), UiStyle::Centred(UiStyle::SmallText, colour));
    painter.Draw(row.detail, plate.Part(0, 0.74f, 1, 0.96f), UiStyle::Centred(UiStyle::SmallText, UiStyle::Plain));
}

void WeaponWheelPanel::OnChoose(int32_t id) {
    if (id == HolsterRow) Commands().HolsterOrDraw(*LocalPlayer());
    else Commands().Wield(*LocalPlayer(), *ItemTable::Find(id));
}
