/*
 * Turns a frame's input into selecting, dragging and submitting among the controls passed in.
 * Update() first forgets a selected or pressed control that is not in the list or can't be
 * selected. The pointer acts next and the keys last, so keys start from what the pointer has just
 * selected. A press is remembered across frames until the button is let go, and meanwhile moving
 * the pointer selects nothing else.
 */
#include "engine/ui/Selection.h"

#include "engine/ui/Control.h"
#include "engine/ui/UiInput.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

namespace engine {

bool Selection::CanSelect(const Control* control) {
    return control && control->isActive && control->isInteractable;
}

void Selection::Select(Control* control) {
    // Selecting the same control again makes no sound, and neither does clearing the selection
    // with null.
    if (control == selected) return;
    selected = control;
    if (selected && onSelect) onSelect();
}

// The nearest one whose middle lies in that direction; what lies aside counts double.
Control* Selection::FindNext(std::span<Control* const> controls, const Control& from, int x, int y) {
    Control* best = nullptr;
    float shortest = std::numeric_limits<float>::max();
    for (Control* control : controls) {
        if (control == &from || !CanSelect(control)) continue;
        const Vector2 way = control->place.Centre() - from.place.Centre();
        const float along = x != 0 ? way.x * static_cast<float>(x) : way.y * static_cast<float>(y);
        const float aside = std::abs(x != 0 ? way.y : way.x);
        // One that is 100 along and 20 aside counts as 140 and loses to one 120 straight ahead.
        // Going sideways, those more than 45 degrees off are left out; of equals the first stays.
        const float distance = along + 2 * aside;
        if (along < 1 || (x != 0 && aside > along) || distance >= shortest) continue;
        shortest = distance;
        best = control;
    }
    return best;
}

void Selection::Update(const UiInput& input, std::span<Control* const> controls, Control* fallback) {
    const auto isThere = [&](const Control* control) {
        return CanSelect(control) && std::ranges::find(controls, control) != controls.end();
    };
    if (!isThere(selected)) selected = nullptr;
    if (!isThere(pressed)) pressed = nullptr;
    UsePointer(input, controls);
    UseKeys(input, controls, fallback);
}

void Selection::UsePointer(const UiInput& input, std::span<Control* const> controls) {
    const auto found = std::ranges::find_if(controls, [&](const Control* control) {
        return input.hasPointer && CanSelect(control) && control->hitArea.Contains(input.pointer);
    });
    Control* hovered = found == controls.end() ? nullptr : *found;
    // A resting pointer must not take the selection back from the keys.
    if (input.pointerMoved && !pressed && hovered) Select(hovered);
    if (input.pointerPressed && hovered) {
        Select(hovered);
        pressed = hovered;
    }
    if (!pressed) return;
    if (input.pointerHeld) return pressed->Drag(input.pointer);
    // Cleared before the callbacks, so they find no press under way. Letting go anywhere but on
    // the pressed control cancels the click.
    Control* released = std::exchange(pressed, nullptr);
    if (released != hovered) return;
    if (onSubmit) onSubmit();
    released->Click(input.pointer);
}

void Selection::UseKeys(const UiInput& input, std::span<Control* const> controls, Control* fallback) {
    if (input.moveX == 0 && input.moveY == 0 && !input.submit) return;
    // The first key only shows where the selection is, even if it was submit.
    if (!selected) return Select(fallback);
    if (input.submit) {
        if (onSubmit) onSubmit();
        return selected->Submit();
    }
    // The control may use a sideways move itself; only if it declines does the selection move.
    if (input.moveX != 0 && selected->Step(input.moveX)) return;
    Control* next = input.moveY != 0 ? FindNext(controls, *selected, 0, input.moveY)
                                     : FindNext(controls, *selected, input.moveX, 0);
    // Walks the opposite way until nothing follows. Each step goes at least 1 unit on, so the walk
    // ends; a control alone in its column finds itself and stays selected.
    if (!next && input.moveY != 0) // after the last one comes the first
        for (Control* back = selected; back; back = FindNext(controls, *back, 0, -input.moveY))
            next = back;
    if (next) Select(next);
}

void Selection::Draw(Painter& painter, Control& control) const {
    control.Draw(painter, {.isSelected = &control == selected, .isPressed = &control == pressed});
}

} // namespace engine
