#pragma once

#include "engine/ui/ColourBlock.h"
#include "engine/ui/TextLayout.h"
#include "foundation/Vector.h"

#include <cstdint>
#include <string>

namespace engine {
class Painter;
struct Rect;
} // namespace engine

// What the HUD and the menus have in common, so that they look like one thing. Sizes are units of the canvas, which is
// 1080 high.
namespace UiStyle {

inline constexpr float Margin = 48; // to the edges of the screen
inline constexpr float SmallText = 25, Text = 31, LargeText = 44, TitleText = 72, NumberText = 84;

inline constexpr Colour Readout{0.5176471f, 0.6745098f, 0.6039216f, 1}; // numbers that are as they should be
inline constexpr Colour PlainReadout{0.49803922f, 0.7254902f, 0.4627451f, 1};
inline constexpr Colour Plain{0.7f, 0.7f, 0.7f, 1};
inline constexpr Colour Dim{0.425f, 0.425f, 0.425f, 1};
inline constexpr Colour Accent = Lerp(Colour::Yellow, Colour::Red, 0.5f);
inline constexpr Colour News = Lerp(Accent, Colour::White, 0.65f); // a text that is new
inline constexpr Colour Warning = Lerp(Colour::Red, Colour::White, 0.35f);
inline constexpr Colour Done = Lerp(Readout, Colour::White, 0.25f);
inline constexpr Colour Waiting{0.2901961f, 0.05490196f, 0.9411765f, 1};
inline constexpr Colour Air{0.62f, 0.85f, 0.95f, 0.9f};
inline constexpr Colour Plate{0, 0, 0, 0.45f}; // behind what must be read over anything

// Of everything in the menus that can be used.
inline constexpr engine::ColourBlock ControlColours{.normal = {0.8f, 0.78f, 0.75f, 1},
                                                    .pressed = Colour::Yellow,
                                                    .selected = {1, 0.84f, 0.6f, 1},
                                                    .disabled = {0.38f, 0.37f, 0.35f, 1},
                                                    .fadeDuration = 0.05f};

// Of a number that warns when no more than `low` is left: blinking red, faster from half of it on.
Colour WarningColour(int32_t count, int32_t low);
// The tag that begins a span of this colour in a text.
std::string ColourTag(Colour colour);

// All pages of the menus stand in a column on the left, with the picture beside it.
engine::Rect ColumnOf(engine::Rect canvas);
// Behind the control that is selected.
void DrawSelected(engine::Painter& painter, engine::Rect place);
// At both ends of a row of tabs: the gamepad's buttons that go through it. Nothing for keyboard and mouse.
void DrawTabSigns(engine::Painter& painter, engine::Rect tabs);
// Behind the readouts in the lower corners, so that they can be read over bright floors.
void DrawReadoutPlate(engine::Painter& painter, bool isOnRight);
// Behind what lies over a page or over the game.
void DrawPanel(engine::Painter& painter, engine::Rect place);

// Texts in the middle of a plate.
inline engine::TextStyle Centred(float size, Colour colour) {
    return {.size = size, .colour = colour, .align = engine::TextAlign::Centre};
}
// Texts over the running game.
inline engine::TextStyle OverGame(float size, Colour colour, engine::TextAlign align = engine::TextAlign::Left,
                                  engine::FontWeight weight = engine::FontWeight::Regular) {
    return {.size = size, .colour = colour, .align = align, .weight = weight, .hasShadow = true};
}

} // namespace UiStyle
