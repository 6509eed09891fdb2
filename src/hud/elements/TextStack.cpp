/*
 * Lays out lines of text on a common plate. Add breaks and measures each line once and keeps the
 * result, and Size, PlaceOf and the drawing methods work only from these stored sizes. A line's
 * style must therefore keep the wrap width it was measured with.
 */
#include "hud/elements/TextStack.h"

#include "hud/UiStyle.h"

#include <algorithm>
#include <utility>

static constexpr float Padding = 12;

// All lines of a broken text are about as long, so that no single word stands in the last one.
static Vector2 Balance(engine::Painter& painter, const std::string& text, engine::TextStyle& style) {
    constexpr float step = 1.05f;
    const float widest = std::exchange(style.wrapWidth, 0.0f);
    const Vector2 unbroken = painter.Measure(text, style);
    if (unbroken.x <= widest) return unbroken;
    style.wrapWidth = widest;
    const Vector2 size = painter.Measure(text, style);
    // Starts at the width the text would need if its lines were all filled evenly: 900 wide and 30
    // high, broken to a height of 90, gives 300. It widens by 5% until the text is no higher than
    // at the full width.
    for (float width = unbroken.x * unbroken.y / size.y; width < widest; width *= step) {
        style.wrapWidth = width;
        if (const Vector2 balanced = painter.Measure(text, style); balanced.y <= size.y) return balanced;
    }
    style.wrapWidth = widest;
    return size;
}

void TextStack::Add(std::string text, Colour colour, float struckOut) {
    engine::TextStyle style = UiStyle::OverGame(textSize, colour);
    style.wrapWidth = widest - 2 * Padding;
    style.struckOut = struckOut;
    const Vector2 size = Balance(painter, text, style);
    lines.push_back({std::move(text), style, size});
}

Vector2 TextStack::Size() const {
    if (lines.empty()) return {};
    Vector2 size;
    for (const Line& line : lines)
        size = {std::max(size.x, line.size.x), size.y + line.size.y + gap};
    return size + Vector2{2 * Padding, Padding - gap};
}

engine::Rect TextStack::PlaceOf(size_t line, Vector2 corner, engine::TextAlign align) const {
    float top = corner.y + Padding / 2;
    for (size_t i = 0; i < line; ++i)
        top += lines[i].size.y + gap;
    // What this line is shorter than the longest one; centred text gets half of it on the left.
    const float rest = Size().x - 2 * Padding - lines[line].size.x;
    const float start = align == engine::TextAlign::Left ? 0 : align == engine::TextAlign::Right ? rest : rest / 2;
    return {corner.x + Padding + start, top, lines[line].size.x, lines[line].size.y};
}

float TextStack::Alpha() const {
    float brightest = 0;
    for (const Line& line : lines)
        brightest = std::max(brightest, line.style.colour.a);
    return brightest;
}

void TextStack::Draw(Vector2 corner, engine::TextAlign align, float plateAlpha) const {
    painter.Fill({corner.x, corner.y, Size().x, Size().y}, {0, 0, 0, plateAlpha * Alpha()});
    for (size_t i = 0; i < lines.size(); ++i) {
        engine::TextStyle style = lines[i].style;
        style.align = align;
        painter.Draw(lines[i].text, PlaceOf(i, corner, align), style);
    }
}

void TextStack::DrawWithBar(Vector2 corner, engine::TextAlign align, float plateAlpha) const {
    constexpr float width = 4;
    Draw(corner, align, plateAlpha);
    // Right-aligned text has the bar at the right, any other at the left.
    const float left = align == engine::TextAlign::Right ? corner.x + Size().x - width : corner.x;
    painter.Fill({left, corner.y, width, Size().y}, UiStyle::Accent.WithAlpha(Alpha()));
}
