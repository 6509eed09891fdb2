#include "hud/elements/HudSubtitleLines.h"

#include "assets/SettingsRecord.h"
#include "engine/Time.h"
#include "hud/elements/TextStack.h"
#include "hud/UiStyle.h"
#include "hud/UiTexts.h"

static constexpr float HoldTime = 4.2f, FadeTime = 2;

float HudSubtitleLines::Line::Alpha() const {
    return FloatMath::Clamp01(1 - (engine::Time::Now() - startTime - HoldTime) / FadeTime);
}

void HudSubtitleLines::ShowLine(std::string_view speakerName, std::string_view tableName, std::string_view entryKey,
                                std::optional<Colour> nameColour) {
    constexpr size_t mostLines = 4;
    if (!Options().general.subtitles) return;
    constexpr float paler = 0.35f; // or an enemy's dark red couldn't be read
    std::string text = UiStyle::ColourTag(nameColour ? Lerp(*nameColour, Colour::White, paler) : UiStyle::Plain);
    text.append(speakerName).append(": ").append(UiStyle::ColourTag(Colour::White));
    lines.push_back({engine::Time::Now(), text + TextOf(tableName, entryKey)});
    if (lines.size() > mostLines) lines.pop_front();
}

void HudSubtitleLines::Update() {
    std::erase_if(lines, [](const Line& line) { return engine::Time::Now() - line.startTime > HoldTime + FadeTime; });
}

void HudSubtitleLines::Draw(engine::Painter& painter, float top) const {
    constexpr float widest = 900, lowerEdge = 140;
    const GeneralSettings& settings = Options().general;
    const engine::Rect canvas = painter.Canvas();
    for (size_t first = 0; first < lines.size(); ++first) {
        TextStack stack(painter, TextStack::SizeOfOption(settings.subtitleSize), widest);
        for (size_t i = first; i < lines.size(); ++i)
            stack.Add(lines[i].text, Colour::White.WithAlpha(lines[i].Alpha()));
        const float upperEdge = canvas.Bottom() - lowerEdge - stack.Size().y;
        if (upperEdge < top && first + 1 < lines.size()) continue;
        return stack.Draw({canvas.Centre().x - stack.Size().x / 2, upperEdge}, engine::TextAlign::Centre,
                          settings.subtitleBackdrop);
    }
}
