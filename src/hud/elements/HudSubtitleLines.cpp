/*
 * Collects spoken lines with the time they began, and stacks them at the lower edge of a given
 * room. ShowLine builds the finished text, Update drops what has faded, and Draw only reads.
 */
#include "hud/elements/HudSubtitleLines.h"

#include "assets/settings/GeneralSettings.h"
#include "engine/Time.h"
#include "hud/elements/TextStack.h"
#include "hud/UiStyle.h"
#include "hud/UiTexts.h"

static constexpr float HoldTime = 4.2f, FadeTime = 2;

float HudSubtitleLines::Line::Alpha() const {
    // Opaque for 4.2 seconds, half faded after 5.2 and gone after 6.2, which is when Update
    // removes the line.
    return Clamp01(1 - (engine::Time::Now() - startTime - HoldTime) / FadeTime);
}

void HudSubtitleLines::ShowLine(std::string_view speakerName, std::string_view tableName, std::string_view entryKey,
                                std::optional<Colour> nameColour) {
    constexpr size_t mostLines = 4;
    if (!GeneralOptions().subtitles) return;
    constexpr float paler = 0.35f; // or an enemy's dark red couldn't be read
    std::string text = UiStyle::ColourTag(nameColour ? Lerp(*nameColour, Colour::White, paler) : UiStyle::Plain);
    text.append(speakerName).append(": ").append(UiStyle::ColourTag(Colour::White));
    text += TextOf(tableName, entryKey);
    lines.push_back({engine::Time::Now(), std::move(text)});
    // A fifth line pushes out the oldest, even if that hasn't faded yet.
    if (lines.size() > mostLines) lines.pop_front();
}

void HudSubtitleLines::Update() {
    std::erase_if(lines, [](const Line& line) { return engine::Time::Now() - line.startTime > HoldTime + FadeTime; });
}

void HudSubtitleLines::Draw(engine::Painter& painter, engine::Rect room) const {
    const GeneralSettings& settings = GeneralOptions();
    // Wrapped lines differ in height, so the stack is built anew without its oldest line until it
    // fits. The newest is drawn even if it alone is too tall.
    for (size_t first = 0; first < lines.size(); ++first) {
        TextStack stack(painter, TextStack::SizeOfOption(settings.subtitleSize), room.width);
        for (size_t i = first; i < lines.size(); ++i)
            stack.Add(lines[i].text, Colour::White.WithAlpha(lines[i].Alpha()));
        const float upperEdge = room.Bottom() - stack.Size().y;
        if (upperEdge < room.y && first + 1 < lines.size()) continue;
        return stack.Draw({room.Centre().x - stack.Size().x / 2, upperEdge}, engine::TextAlign::Centre,
                          settings.subtitleBackdrop);
    }
}
