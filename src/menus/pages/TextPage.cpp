/*
 * Runs the credits text up the screen, as headings and plain lines, and goes back once the end has
 * passed the upper edge. OnOpen splits the text, Update moves its top and Draw places the lines
 * below it.
 */
#include "menus/pages/TextPage.h"

#include "engine/Time.h"
#include "engine/ui/Painter.h"
#include "hud/UiStyle.h"
#include "hud/UiTexts.h"
#include "input/InputManager.h"

#include <sstream>

static constexpr float HeadingSize = 52, TextSize = 36, Spacing = 1.5f;

// Lines that begin with `# ` are headings.
void TextPage::OnOpen() {
    constexpr std::string_view headingMark = "# ";
    constexpr float firstTop = 1100; // below the screen
    lines.clear();
    std::istringstream text(UiText("credits"));
    for (std::string line; std::getline(text, line);) {
        const bool isHeading = line.starts_with(headingMark);
        lines.push_back({isHeading ? line.substr(headingMark.size()) : line, isHeading ? HeadingSize : TextSize});
    }
    top = firstTop;
}

float TextPage::Height() const {
    float height = 0;
    // The same product as in Draw; if the two differed, the page would close too early or too
    // late.
    for (const Line& line : lines)
        height += line.size * Spacing;
    return height;
}

void TextPage::Update(const engine::UiInput&, engine::Rect) {
    constexpr float speed = 100, hurry = 4, rest = 50;
    const bool isFast = Input().Button(PlayerAction::Jump).IsHeld();
    top -= speed * (isFast ? hurry : 1) * engine::Time::UnscaledDeltaTime();
    // Ten plain lines are 10 * 54 = 540 high, so the page closes when top falls below -590: after
    // 16.9 seconds, or 4.2 with the key held.
    if (top + Height() < -rest) GoBack();
}

void TextPage::Draw(engine::Painter& painter) {
    const engine::Rect canvas = painter.Canvas();
    painter.Fill(canvas, Color::Black);
    float lineTop = top;
    for (const Line& line : lines) {
        const bool isHeading = line.size == HeadingSize;
        painter.Draw(line.text, {0, lineTop, canvas.width, line.size * Spacing},
                     {.size = line.size,
                      .colour = isHeading ? UiStyle::Accent : UiStyle::Plain,
                      .align = engine::TextAlign::Centre,
                      .weight = isHeading ? engine::FontWeight::Bold : engine::FontWeight::Regular});
        lineTop += line.size * Spacing;
    }
}
