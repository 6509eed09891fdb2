/*
 * Turns the text under "credits" into a list of lines and lets them run upwards until the last one
 * has left the screen. OnOpen reads the text anew and puts its top below the screen; Update then
 * lowers that top frame by frame, and Draw stacks the lines from there. Each line carries its own
 * height, so Height and Draw agree on where the text ends.
 */
#include "menus/pages/CreditsPage.h"

#include "engine/drawing/Texture2D.h"
#include "engine/Resources.h"
#include "engine/Time.h"
#include "engine/ui/Painter.h"
#include "engine/ui/UiInput.h"
#include "hud/UiStyle.h"
#include "hud/UiTexts.h"
#include "input/InputManager.h"
#include "input/PlayerAction.h"
#include "input/UiAction.h"

#include <sstream>
#include <utility>

static constexpr float HeadingSize = 52, TextSize = 36, Spacing = 1.5f;

// `# ` begins a heading, `! ` names a picture, `--- small`, `medium` or `large` is a bar.
CreditsPage::Line CreditsPage::ReadLine(const std::string& text) {
    constexpr std::string_view headingMark = "# ", pictureMark = "! ";
    constexpr float pictureHeight = 200;
    constexpr std::pair<std::string_view, float> bars[] = {{"--- small", 4}, {"--- medium", 16}, {"--- large", 24}};
    // The whole line must equal the mark: a bar with a blank behind it falls through and is shown
    // as text.
    for (const auto& [bar, height] : bars)
        if (text == bar) return {.height = height, .isBar = true};
    if (text.starts_with(pictureMark)) {
        // A picture that cannot be loaded leaves an empty sprite, which Draw skips, but its 200
        // units of room remain.
        auto picture = engine::Resources::Load<engine::Texture2D>(text.substr(pictureMark.size()));
        return {.height = pictureHeight, .picture = picture ? engine::Painter::Whole(picture) : engine::Sprite{}};
    }
    if (text.starts_with(headingMark))
        return {.text = text.substr(headingMark.size()), .size = HeadingSize, .height = HeadingSize * Spacing};
    // An empty line ends here too and so makes a gap of 36 * 1.5 = 54 units.
    return {.text = text, .size = TextSize, .height = TextSize * Spacing};
}

void CreditsPage::OnOpen() {
    constexpr float firstTop = 1100; // below the screen
    lines.clear();
    std::istringstream text(UiText("credits"));
    for (std::string line; std::getline(text, line);)
        lines.push_back(ReadLine(line));
    top = firstTop;
}

float CreditsPage::Height() const {
    float height = 0;
    for (const Line& line : lines)
        height += line.height;
    return height;
}

void CreditsPage::Update(const engine::UiInput& input, engine::Rect) {
    constexpr float speed = 100, hurry = 4, rest = 50;
    constexpr float calm = 1; // whoever taps on would choose something in the menu behind
    const bool isFast = Input().Button(PlayerAction::Jump).IsHeld();
    const float seconds = engine::Time::UnscaledDeltaTime();
    top -= speed * (isFast ? hurry : 1) * seconds;
    // Holding the key keeps this at 0, so the page stays open until a second after its release,
    // even if the text is long gone. A pointer press does not wait for that.
    sinceHurry = isFast ? 0 : sinceHurry + seconds;
    if ((top + Height() < -rest && sinceHurry > calm) || input.pointerPressed) GoBack();
}

void CreditsPage::Draw(engine::Painter& painter) {
    const engine::Rect canvas = painter.Canvas();
    painter.Fill(canvas, Colour::Black);
    float lineTop = top;
    for (const Line& line : lines) {
        const engine::Rect place{0, lineTop, canvas.width, line.height};
        lineTop += line.height;
        if (line.isBar) painter.Fill(place.Part(0.4f, 0, 0.6f, 1), {0.2f, 0.2f, 0.2f, 1});
        if (line.picture.texture) painter.Draw(line.picture, engine::Painter::Fit(line.picture, place), Colour::White);
        // Exact comparison holds, as ReadLine copies the same constant; bars and pictures have
        // size 0 and an empty text.
        const bool isHeading = line.size == HeadingSize;
        painter.Draw(line.text, place,
                     {.size = line.size,
                      .colour = isHeading ? UiStyle::Accent : UiStyle::Plain,
                      .align = engine::TextAlign::Centre,
                      .weight = isHeading ? engine::FontWeight::Bold : engine::FontWeight::Regular});
    }
    painter.Draw(SideBySide({ControlSigns(Input().Button(UiAction::Back)) + "  " + UiText("BACK"),
                             UiTextWithKey("HURRY", Input().Button(PlayerAction::Jump))}),
                 {UiStyle::Margin, canvas.Bottom() - UiStyle::Margin - 40, 600, 40},
                 {.size = UiStyle::SmallText, .colour = UiStyle::Plain});
}
