#pragma once

#include "engine/ui/TextLayout.h"
#include "ui/UiBlinkClock.h"

// What the HUD and the menus have in common, so that they look like one thing. Sizes are units of the canvas, which is
// 1080 high.
namespace UiStyle {

inline constexpr float Margin = 48; // to the edges of the screen
inline constexpr float SmallText = 22, Text = 28, LargeText = 40, TitleText = 64, NumberText = 76;

inline const Color& Readout = UiBlinkClock::palette[9]; // numbers that are as they should be
inline const Color& Plain = UiBlinkClock::palette[15];
inline const Color& Dim = UiBlinkClock::palette[25];
inline const Color& Accent = UiBlinkClock::palette[10];
inline constexpr Color Plate{0, 0, 0, 0.45f}; // behind what must be read over anything

// Of everything in the menus that can be used.
inline constexpr engine::ColorBlock ControlColours{.normal = {0.7f, 0.7f, 0.7f, 1},
                                                   .highlighted = Color::White,
                                                   .pressed = Color::Yellow,
                                                   .selected = {1, 0.4607843f, 0.007843138f, 1},
                                                   .disabled = {0.3f, 0.3f, 0.3f, 1},
                                                   .fadeDuration = 0.05f};

// Texts over the running game.
inline engine::TextStyle OverGame(float size, Color colour, engine::TextAlign align = engine::TextAlign::Left,
                                  engine::FontWeight weight = engine::FontWeight::Regular) {
    return {.size = size, .colour = colour, .align = align, .weight = weight, .hasShadow = true};
}

} // namespace UiStyle
