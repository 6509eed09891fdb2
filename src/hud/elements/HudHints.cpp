#include "hud/elements/HudHints.h"

#include "engine/Time.h"
#include "engine/ui/Painter.h"
#include "foundation/Numbers.h"
#include "hud/UiStyle.h"
#include "hud/UiTexts.h"
#include "input/InputManager.h"
#include "input/PlayerAction.h"

#include <algorithm>
#include <optional>
#include <ranges>
#include <span>

namespace {

constexpr float FadeIn = 0.3f, FadeOut = 0.7f;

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
            {"{save}", PlayerAction::QuickSave},
            {"{style}", PlayerAction::SwitchVisualStyle}};
}

bool HasControl(PlayerAction action) {
    return !Input().Button(action).GetFirstControlName(&Input().GetCurrentDevice()).empty();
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

// What a text says only to those who are still there, or there again, when it shows next.
constexpr std::string_view More = "{more}";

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

std::string HintText(std::string_view key, bool reminds, bool tellsAll) {
    constexpr std::string_view reminder = "  {save}";
    std::string text = UiTextForDevice(key);
    if (!tellsAll) text = text.substr(0, text.find(More));
    ReplaceAll(text, More, ". ");
    if (!reminds || !HasControl(PlayerAction::QuickSave)) text = text.substr(0, text.find(reminder));
    for (const Placeholder& place : Placeholders())
        if (text.find(place.name) != text.npos) // to look for controls takes longer
            ReplaceAll(text, place.name, ControlSigns(Input().Button(place.action)));
    return text;
}

void HudHints::Show(std::string_view key) {
    if (std::ranges::find(learned, key) != learned.end()) return;
    const bool isNew = std::ranges::find(told, key) == told.end();
    std::string text = UiTextForDevice(key);
    if (isNew) text = text.substr(0, text.find(More));
    const std::optional<PlayerAction> lesson = LessonOf(text);
    if (lesson && !HasControl(*lesson)) return;
    const float time = ReadingTime(text);
    if (const auto shown = std::ranges::find(lines, key, &Line::key); shown != lines.end()) {
        shown->age = FloatMath::Min(shown->age, FadeIn);
        shown->end = FloatMath::Max(shown->end, time);
        return;
    }
    const float busy = lines.empty() ? 0 : lines.front().end - lines.front().age; // with what is read first
    lines.push_back({std::string(key), 0, busy + time, !isNew});
    if (!isNew) return;
    told.emplace_back(key);
    if (lesson) lessons.push_back({std::string(key), *lesson});
}

void HudHints::Teach(std::string_view key) {
    if (std::ranges::find(told, key) == told.end()) Show(key);
}

// It fades, and the others no longer wait until it has been read.
void HudHints::EndSoon(Line& line) {
    const float end = line.age > 0 ? FloatMath::Min(line.end, line.age + FadeOut) : 0, saved = line.end - end;
    line.end = end;
    if (&line != &lines.front()) return;
    for (Line& other : std::span(lines).subspan(1))
        other.end =
            FloatMath::Min(other.end, FloatMath::Max(other.end - saved, ReadingTime(UiTextForDevice(other.key))));
}

void HudHints::End(std::string_view key) {
    if (const auto line = std::ranges::find(lines, key, &Line::key); line != lines.end()) EndSoon(*line);
}

// Most who fight already have a better reason than the weapon.
static bool AsksForEmptyHands(const HudHints::Line& line) {
    return UiTextForDevice(line.key).find("{holster}") != std::string::npos;
}

void HudHints::Update(bool areSeen, bool isInFight) {
    if (isInFight) {
        std::erase_if(lines, AsksForEmptyHands);
        for (size_t i = 0; i + 1 < lines.size(); ++i) // nobody has time to read more than the latest
            EndSoon(lines[i]);
    }
    if (!areSeen) return;
    for (Line& line : InSight(lines))
        line.age += engine::Time::DeltaTime();
    std::erase_if(lessons, [this](const Lesson& lesson) { // whoever has jumped needn't read how afterwards
        if (!Input().Button(lesson.action).PressedThisFrame()) return false;
        learned.push_back(lesson.key);
        End(lesson.key);
        return true;
    });
    std::erase_if(lines, [](const Line& line) { return line.age >= line.end; });
}

void HudHints::Draw(engine::Painter& painter, float top) const {
    constexpr float widest = 520, mostOfCanvas = 0.3f, textSize = 27, padding = 14, gap = 8, barWidth = 4;
    constexpr float aboveMiddle = 48; // where the sign of the journal stands
    constexpr float slide = 60;
    const engine::Rect canvas = painter.Canvas();
    const engine::TextStyle style{
        .size = textSize, .wrapWidth = FloatMath::Min(widest, canvas.width * mostOfCanvas), .hasShadow = true};
    const float lowest = canvas.Centre().y - aboveMiddle;
    float bottom = lowest;
    for (const Line& line : std::views::reverse(InSight(lines))) {
        const engine::Painter::Layer fading(painter, AlphaOf(line));
        const std::string text = HintText(line.key, true, line.tellsAll);
        const float height = painter.Measure(text, style).y + padding;
        if (bottom < lowest && bottom - height < top) break;
        const float start = UiStyle::Margin - slide * (1 - FloatMath::Clamp01(line.age / FadeIn));
        const engine::Rect plate{start, bottom - height, style.wrapWidth + 2 * padding, height};
        painter.Fill(plate, UiStyle::Plate);
        painter.Fill({plate.x, plate.y, barWidth, plate.height}, UiStyle::Accent);
        painter.Draw(text, plate.Grown(-padding, 0), style);
        bottom = plate.y - gap;
    }
}
