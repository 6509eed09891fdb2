#include "hud/elements/HudHints.h"

#include "engine/Time.h"
#include "engine/ui/Painter.h"
#include "foundation/Numbers.h"
#include "hud/UiStyle.h"
#include "hud/UiTexts.h"
#include "input/InputManager.h"

#include <algorithm>
#include <cmath>
#include <span>

namespace {

constexpr float FadeIn = 0.3f, FadeOut = 0.7f;
constexpr float UpperEdge = 0.64f, Gap = 6; // a part of the canvas's height; between two lines

struct Placeholder {
    std::string_view name;
    PlayerAction action;
    bool isAsked = true; // who walks one way can walk the others too
};

std::vector<Placeholder> Placeholders() {
    const bool usesGamepad = Input().UsesGamepad();
    return {{"{forward}", PlayerAction::MoveForward},
            {"{left}", PlayerAction::StepLeft, false},
            {"{back}", PlayerAction::MoveBack, false},
            {"{right}", PlayerAction::StepRight, false},
            {"{walk}", PlayerAction::Run},
            {"{jump}", PlayerAction::Jump},
            {"{crouch}", PlayerAction::Crouch},
            {"{use}", PlayerAction::Use},
            {"{pipe}", usesGamepad ? PlayerAction::NextWeapon : PlayerAction::Weapon1},
            {"{pistol}", usesGamepad ? PlayerAction::NextWeapon : PlayerAction::Weapon2},
            {"{shoot}", PlayerAction::Attack},
            {"{talk}", PlayerAction::TalkFirst},
            {"{insult}", PlayerAction::TalkSecond},
            {"{order}", PlayerAction::TalkThird},
            {"{holster}", PlayerAction::Holster},
            {"{journal}", PlayerAction::Journal},
            {"{save}", PlayerAction::QuickSave}};
}

std::string RawText(std::string_view key) {
    return UiText(Input().UsesGamepad() && key == "HINT_MOVE" ? "HINT_MOVE_GAMEPAD" : key);
}

// A text that begins with a key only teaches that. Its last key is the one that counts.
std::optional<PlayerAction> LessonOf(const std::string& text) {
    std::optional<PlayerAction> lesson;
    if (!text.starts_with('{')) return lesson;
    size_t last = 0;
    for (const Placeholder& place : Placeholders()) {
        const size_t at = text.find(place.name);
        if (!place.isAsked || at == text.npos || at < last) continue;
        last = at;
        lesson = place.action;
    }
    return lesson;
}

float ReadingTime(const std::string& text) {
    constexpr float firstLook = 2.5f, lettersInASecond = 17;
    return FadeIn + firstLook + static_cast<float>(text.size()) / lettersInASecond + FadeOut;
}

// There is room for two, a third one waits.
template <class Lines> auto InSight(Lines& lines) {
    return std::span(lines).first(std::min<size_t>(lines.size(), 2));
}

float AlphaOf(const HudHints::Line& line) {
    return FloatMath::Clamp01(FloatMath::Min(line.age / FadeIn, (line.end - line.age) / FadeOut));
}

} // namespace

std::string HintText(std::string_view key, std::string_view end) {
    std::string text = RawText(key);
    if (!end.empty()) text = text.substr(0, text.find(end));
    for (const Placeholder& place : Placeholders())
        ReplaceAll(text, place.name, ControlSigns(Input().Button(place.action)));
    return text;
}

void HudHints::Show(std::string_view key) {
    if (std::ranges::find(learned, key) != learned.end()) return;
    const std::string text = RawText(key);
    const float time = ReadingTime(text);
    if (const auto shown = std::ranges::find(lines, key, &Line::key); shown != lines.end()) {
        shown->age = FloatMath::Min(shown->age, FadeIn);
        shown->end = FloatMath::Max(shown->end, time);
        return;
    }
    const float busy = lines.empty() ? 0 : lines.front().end - lines.front().age; // with what is read first
    lines.push_back({std::string(key), HintText(key), 0, busy + time, LessonOf(text)});
}

// It fades, and the others no longer wait until it has been read.
void HudHints::EndSoon(Line& line) {
    const float end = line.age > 0 ? FloatMath::Min(line.end, line.age + FadeOut) : 0, saved = line.end - end;
    line.end = end;
    if (&line != &lines.front()) return;
    for (Line& other : std::span(lines).subspan(1))
        other.end = FloatMath::Min(other.end, FloatMath::Max(other.end - saved, ReadingTime(RawText(other.key))));
}

void HudHints::End(std::string_view key) {
    constexpr float sameMoment = 1; // it tells what has just happened, and its place went with that
    const auto line = std::ranges::find(lines, key, &Line::key);
    if (line == lines.end() || (line->age > 0 && line->age < sameMoment)) return;
    EndSoon(*line);
}

void HudHints::Update(bool areSeen, bool isFighting) {
    areAtSide = isFighting || (areAtSide && !lines.empty());
    if (!areSeen) return;
    for (Line& line : InSight(lines))
        line.age += engine::Time::DeltaTime();
    for (Line& line : lines) { // whoever has jumped needn't read how afterwards
        if (!line.lesson || !Input().Button(*line.lesson).PressedThisFrame()) continue;
        learned.push_back(line.key);
        EndSoon(line);
    }
    std::erase_if(lines, [](const Line& line) { return line.age >= line.end; });
}

// Below the sign of the journal, where nobody aims.
void HudHints::DrawAtSide(engine::Painter& painter) const {
    constexpr float upperEdge = 0.535f, width = 400, padding = 12, gap = 6;
    const engine::TextStyle style{.size = UiStyle::SmallText, .wrapWidth = width, .hasShadow = true};
    float top = painter.Canvas().height * upperEdge;
    for (const Line& line : InSight(lines)) {
        const engine::Painter::Layer fading(painter, AlphaOf(line));
        const float height = painter.Measure(line.text, style).y;
        painter.Fill({UiStyle::Margin - padding, top, width + 2 * padding, height + padding}, UiStyle::Plate);
        painter.Draw(line.text, {UiStyle::Margin, top + padding / 2, width, height}, style);
        top += height + padding + gap;
    }
}

// A line's plate, below `top`, and how its text is written there.
static engine::Rect LayOut(engine::Painter& painter, const std::string& text, float top, engine::TextStyle& style) {
    constexpr float widest = 900, margin = 12;
    style = UiStyle::OverGame(UiStyle::Text, Colour::White, engine::TextAlign::Centre);
    const float length = painter.Measure(text, style).x, rows = std::ceil(length / widest);
    style.wrapWidth = length / rows + 60; // so that all are about as long
    const Vector2 size = painter.Measure(text, style);
    return {painter.Canvas().Centre().x - size.x / 2 - margin, top, size.x + 2 * margin, size.y + margin};
}

float HudHints::LowerEdge(engine::Painter& painter) const {
    if (areAtSide || lines.empty()) return 0;
    float top = painter.Canvas().height * UpperEdge;
    engine::TextStyle style;
    for (const Line& line : InSight(lines))
        top = LayOut(painter, line.text, top, style).Bottom() + Gap;
    return top;
}

void HudHints::Draw(engine::Painter& painter) const {
    if (areAtSide) return DrawAtSide(painter);
    constexpr float ending = 90; // where the plate fades out at both sides
    constexpr Colour dark{0, 0, 0, 0.6f}, clear{0, 0, 0, 0};
    engine::TextStyle style;
    float top = painter.Canvas().height * UpperEdge;
    for (const Line& line : InSight(lines)) {
        const engine::Painter::Layer fading(painter, AlphaOf(line));
        const engine::Rect plate = LayOut(painter, line.text, top, style);
        painter.Fill({plate.x - ending, plate.y, ending, plate.height}, clear, dark);
        painter.Fill(plate, dark);
        painter.Fill({plate.Right(), plate.y, ending, plate.height}, dark, clear);
        painter.Draw(line.text, plate, style);
        top = plate.Bottom() + Gap;
    }
}
