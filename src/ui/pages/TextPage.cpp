/*
 * Rolls a text up over a black screen and leaves by itself once the last line is gone. OnOpen
 * splits the text into sized lines, Update moves top, and Draw stacks the lines downward from
 * there.
 */
#include "ui/pages/TextPage.h"

#include "engine/Time.h"
#include "engine/ui/Painter.h"
#include "game/Services.h"
#include "input/InputManager.h"
#include "ui/UiStyle.h"
#include "ui/UiTexts.h"

#include <sstream>

// Draw knows a heading by its size alone, so the two sizes must differ.
static constexpr float HeadingSize = 52, TextSize = 36, Spacing = 1.5f;

// Lines that begin with `# ` are headings.
void TextPage::OnOpen() {
    constexpr std::string_view HeadingMark = "# ";
    constexpr float FirstTop = 1100; // below the screen
    // Else a second opening would add the text once more.
    lines.clear();
    std::istringstream text(UiText("credits"));
    for (std::string line; std::getline(text, line);) {
        const bool isHeading = line.starts_with(HeadingMark);
        lines.push_back({isHeading ? line.substr(HeadingMark.size()) : line, isHeading ? HeadingSize : TextSize});
    }
    top = FirstTop;
}

// Has to add up the same line heights as Draw, or the page would close too early or too late.
float TextPage::Height() const {
    float height = 0;
    for (const Line& line : lines)
        height += line.size * Spacing;
    return height;
}

void TextPage::Update(const engine::UiInput&, engine::Rect) {
    constexpr float Speed = 100, Hurry = 4, Rest = 50;
    const bool isFast = Input().Button(PlayerAction::Jump).IsHeld();
    // Unscaled time keeps the text rolling when game time is slowed or stopped: 100 units a
    // second, 400 with Jump held.
    top -= Speed * (isFast ? Hurry : 1) * engine::Time::UnscaledDeltaTime();
    if (top + Height() < -Rest) GoBack();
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
