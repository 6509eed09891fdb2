/*
 * Draws the menu controls and changes their values. The public Draw picks the colour for the
 * state, fades towards it and hands the mixed tint to the Draw of the derived class. Values of
 * toggles and sliders go through setters that call the listener only after a real change.
 */
#include "engine/ui/Control.h"

#include "engine/Time.h"
#include "engine/ui/Painter.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>

namespace engine {

void Control::Draw(Painter& painter, State state) {
    // The order decides when several states hold: disabled beats pressed, and pressed beats
    // selected.
    const Colour target = !isInteractable    ? colours.disabled
                          : state.isPressed  ? colours.pressed
                          : state.isSelected ? colours.selected
                                             : colours.normal;
    // A share of the way still left, not of the whole: with 0.1 seconds and frames of 0.02 it is
    // 0.2, so the tint has covered 0.2 after one frame and 0.36 after two. A duration of 0 jumps
    // at once.
    const float change = colours.fadeDuration > 0 ? Time::UnscaledDeltaTime() / colours.fadeDuration : 1;
    // The first drawing takes the target directly; otherwise the control would fade in from the
    // transparent starting tint.
    tint = isDrawn ? Lerp(tint, target, change) : target;
    isDrawn = true;
    Draw(painter, tint);
}

void Button::Draw(Painter& painter, Colour tint) const {
    TextStyle style = textStyle;
    style.colour = tint;
    painter.Draw(text, place, style);
}

void Toggle::SetIsOn(bool on) {
    if (on == isOn) return;
    isOn = on;
    if (onValueChanged) onValueChanged(isOn);
}

void Toggle::Draw(Painter& painter, Colour tint) const {
    constexpr float size = 26, thickness = 2, gap = 6;
    const Rect box{place.x, place.Centre().y - size / 2, size, size};
    painter.Outline(box, thickness, tint);
    if (isOn) painter.Fill(box.Grown(-gap, -gap), tint);
}

void Slider::SetValueWithoutNotify(float newValue) {
    // The limits must be set before the value: with the default range of 0 to 1, a 5 is stored as
    // 1.
    value = std::clamp(wholeNumbers ? std::round(newValue) : newValue, minValue, maxValue);
}

void Slider::SetValue(float newValue) {
    const float before = value;
    SetValueWithoutNotify(newValue);
    // Compares what was stored, so pushing on at the end of the range calls nobody.
    if (value != before && onValueChanged) onValueChanged(value);
}

bool Slider::Step(int direction) {
    constexpr float steps = 10;
    // A tenth of the range, 0.1 from 0 to 1, or 1 for whole numbers.
    SetValue(value + static_cast<float>(direction) * (wholeNumbers ? 1 : (maxValue - minValue) / steps));
    return true;
}

Rect Slider::Track() const {
    constexpr float width = 240, height = 4;
    return {place.x, place.Centre().y - height / 2, width, height};
}

void Slider::Drag(Vector2 pointer) {
    const Rect track = Track();
    // With a range of 0 to 10, a pointer 60 into the track of 240 gives 2.5, or 3 for whole
    // numbers. Beyond the track's ends the value stops at the limit.
    SetValue(Lerp(minValue, maxValue, (pointer.x - track.x) / track.width));
}

void Slider::Draw(Painter& painter, Colour tint) const {
    constexpr float knobWidth = 10, knobHeight = 24;
    // The same track as in Drag, which keeps the knob under the pointer.
    const Rect track = Track();
    const float part = (value - minValue) / (maxValue - minValue);
    painter.Fill(track, {tint.r, tint.g, tint.b, tint.a * 0.3f});
    painter.Fill(track.Part(0, 0, part, 1), tint);
    painter.Fill(Rect::Around({track.x + track.width * part, track.Centre().y}, knobWidth, knobHeight), tint);
    TextStyle style = textStyle;
    style.colour = tint;
    style.align = TextAlign::Left;
    painter.Draw(fmt::format("{:.{}f}", value, decimals), {track.Right() + 20, place.y, 80, place.height}, style);
}

} // namespace engine
