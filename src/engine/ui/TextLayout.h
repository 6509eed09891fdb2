#pragma once

#include "engine/ui/Font.h"

#include <string_view>
#include <vector>

namespace engine {

enum class TextAlign { Left, Centre, Right };

// Beside the letters on a sign, in parts of the text's size.
inline constexpr float SignMargin = 0.32f;

// How a text looks. Inside it, `<color=#RRGGBB>` and `<alpha=#80>` change the colour up to `</color>` and `</alpha>`;
// `<glyph=south_letters>` is the sign of a gamepad's button, `<key=Space>` that of a key.
struct TextStyle {
    float size = 26;
    Colour colour = Colour::White;
    TextAlign align = TextAlign::Left;
    FontWeight weight = FontWeight::Regular;
    float wrapWidth = 0; // 0: breaks only where the text does
    bool hasShadow = false;
    float spacing = 0;   // more room between letters, in parts of the size
    float struckOut = 0; // a part of each line's width
};

struct PlacedLetter {
    char32_t letter = 0;
    float x = 0;         // of the pen, from the start of the line
    Colour colour;       // with the alpha of the style and of the tag around it
    bool isSign = false; // stands on the sign of a button or key
};

struct TextLine {
    std::vector<PlacedLetter> letters;
    float width = 0;
};

// An arrow on a sign stands for an arm of a gamepad's cross: which way it points from the middle. {0, 0} for others.
Vector2 ArmOfCross(char32_t letter);

std::vector<TextLine> LayOutText(Font& font, std::string_view text, const TextStyle& style);

} // namespace engine
