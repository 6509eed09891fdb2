/*
 * Steps through a list of texts by index, wrapping round at both ends. Submit, Click and Step all
 * lead to SetIndex, which goes through SetIndexWithoutNotify and then tells onChanged. Items have
 * to be there before an index is set, since an index given to an empty list is dropped.
 */
#include "menus/widgets/ChoiceSelector.h"

#include "engine/ui/Painter.h"
#include "hud/UiTexts.h"

#include <array>

// Wraps by one end only, not by a remainder: with 3 items, 3 and 7 both give 0, and -1 and -5 both
// give 2.
void ChoiceSelector::SetIndexWithoutNotify(int32_t newIndex) {
    const auto count = static_cast<int32_t>(items.size());
    if (count > 0) index = newIndex >= count ? 0 : newIndex < 0 ? count - 1 : newIndex;
}

// Calls onChanged even if the index stays the same, as it does with a single item.
void ChoiceSelector::SetIndex(int32_t newIndex) {
    if (items.empty()) return;
    SetIndexWithoutNotify(newIndex);
    if (onChanged) onChanged(index);
}

// Only the strip of the left arrow goes back; a click on the text counts as forward.
void ChoiceSelector::Click(Vector2 pointer) {
    SetIndex(pointer.x < place.x + ArrowWidth ? index - 1 : index + 1);
}

bool ChoiceSelector::Step(int direction) {
    SetIndex(index + direction);
    return true;
}

static void DrawArrow(engine::Painter& painter, Vector2 centre, float direction, Colour colour) {
    constexpr float width = 5, height = 8;
    painter.FillPolygon(std::array{centre + Vector2{-width * direction, -height},
                                   centre + Vector2{width * direction, 0},
                                   centre + Vector2{-width * direction, height}},
                        colour);
}

void ChoiceSelector::Draw(engine::Painter& painter, Colour tint) const {
    if (items.empty()) return;
    engine::TextStyle style = textStyle;
    style.colour = tint;
    style.align = engine::TextAlign::Centre;
    painter.Draw(UiText(items[index]), place, style);
    DrawArrow(painter, {place.x + ArrowWidth / 2, place.Centre().y}, -1, tint);
    DrawArrow(painter, {place.Right() - ArrowWidth / 2, place.Centre().y}, 1, tint);
}
