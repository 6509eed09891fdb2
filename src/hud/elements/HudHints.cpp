#include "hud/elements/HudHints.h"

#include "combat/items/ItemDef.h"
#include "engine/Time.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/HudEvent.h"
#include "entities/PlayerRecord.h"
#include "foundation/Numbers.h"
#include "hud/elements/TextStack.h"
#include "hud/UiStyle.h"
#include "hud/UiTexts.h"
#include "input/InputManager.h"
#include "input/PlayerAction.h"

#include <algorithm>
#include <optional>
#include <utility>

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

// It begins the end of a text that also reminds of saving the game.
constexpr std::string_view Reminder = "  {save}";
constexpr std::string_view ReminderAlone = "SAVE_REMINDER";

// Whoever has the weapon in hand needn't read how to draw it.
void LeaveOutDrawing(std::string& text) {
    const ItemDef* weapon = Player() ? Player()->Record().carried.weapon : nullptr;
    if (!weapon) return;
    const bool isDrawn = (text.starts_with("{pipe}") && weapon->key == PlayerAction::Weapon1) ||
                         (text.starts_with("{pistol}") && weapon->key == PlayerAction::Weapon2);
    const size_t nextKey = text.find('{', 1);
    if (isDrawn && nextKey != text.npos) text.erase(0, nextKey);
}

float ReadingTime(const std::string& text) {
    constexpr float firstLook = 1.5f, lettersInASecond = 18;
    return FadeIn + firstLook + static_cast<float>(text.size()) / lettersInASecond + FadeOut;
}

float AlphaOf(const HudHints::Line& line) {
    return Clamp01(std::min(line.age / FadeIn, (line.end - line.age) / FadeOut));
}

} // namespace

std::string HintText(std::string_view key, bool reminds, bool tellsAll) {
    std::string text = UiTextForDevice(key);
    if (!tellsAll) text = text.substr(0, text.find(More));
    ReplaceAll(text, More, ". ");
    LeaveOutDrawing(text);
    if (!reminds || !HasControl(PlayerAction::QuickSave)) text = text.substr(0, text.find(Reminder));
    ReplaceAll(text, Reminder, "\n{save}"); // a line of its own: it is no part of the task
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
        shown->age = std::min(shown->age, FadeIn);
        shown->end = std::max(shown->end, time);
        return;
    }
    lines.push_back({std::string(key), 0, time, !isNew});
    Remember(key);
    if (isNew && lesson) lessons.push_back({std::string(key), *lesson});
}

void HudHints::ShowElsewhere(std::string_view key) {
    const bool isNew = std::ranges::find(told, key) == told.end();
    const bool reminds = UiTextForDevice(key).find(Reminder) != std::string::npos;
    Remember(key);
    if (isNew && reminds && HasControl(PlayerAction::QuickSave)) mustRemind = true;
}

void HudHints::Remember(std::string_view key) {
    if (!TellsAll(key)) told.emplace_back(key);
}

bool HudHints::TellsAll(std::string_view key) const {
    return std::ranges::count(told, key) > 1;
}

// Before all others: it is of use now.
void HudHints::Teach(std::string_view key) {
    if (std::ranges::find(told, key) != told.end()) return;
    Show(key);
    if (const auto line = std::ranges::find(lines, key, &Line::key); line != lines.end()) line->isUrgent = true;
    std::ranges::stable_partition(lines, &Line::isUrgent);
}

void HudHints::EndSoon(Line& line) {
    line.end = line.age > 0 ? std::min(line.end, line.age + FadeOut) : 0;
}

void HudHints::End(std::string_view key) {
    if (const auto line = std::ranges::find(lines, key, &Line::key); line != lines.end()) EndSoon(*line);
}

// Most who fight already have a better reason than the weapon; for those who haven't there is a lesson.
static bool AsksForEmptyHands(const HudHints::Line& line) {
    return line.key != WeaponLesson && UiTextForDevice(line.key).find("{holster}") != std::string::npos;
}

// Somebody reads how to do a thing before he comes to where he needs it.
static void StayLonger(HudHints::Line& line) {
    constexpr float longest = 10, margin = 0.2f;
    const bool isFading = line.end - line.age < FadeOut + margin / 2; // sums of seconds aren't exact
    if (!isFading) line.end = std::max(line.end, std::min(line.age + FadeOut + margin, longest));
}

void HudHints::Update(bool areSeen, bool isInFight, bool isInDanger) {
    hasTimeToSave = !isInFight && !isInDanger;
    if (hasTimeToSave && std::exchange(mustRemind, false)) Show(ReminderAlone);
    if (!hasTimeToSave && std::erase_if(lines, [](const Line& line) { return line.key == ReminderAlone; }) > 0)
        mustRemind = true;
    if (isInFight) {
        std::erase_if(lines, AsksForEmptyHands);
        // Nobody has time to read more than one: what is of use now, or else the latest.
        const size_t kept = !lines.empty() && lines.front().isUrgent ? 0 : lines.size() - 1;
        for (size_t i = 0; i < lines.size(); ++i)
            if (i != kept) EndSoon(lines[i]);
    }
    if (!areSeen) return;
    const auto isLesson = [this](const Line& line) { return std::ranges::count(lessons, line.key, &Lesson::key) > 0; };
    if (lines.size() == 1 && isLesson(lines.front())) StayLonger(lines.front());
    if (!lines.empty()) lines.front().age += engine::Time::DeltaTime();
    std::erase_if(lessons, [this](const Lesson& lesson) { // whoever has jumped needn't read how afterwards
        if (!Input().Button(lesson.action).PressedThisFrame()) return false;
        learned.push_back(lesson.key);
        End(lesson.key);
        return true;
    });
    std::erase_if(lines, [](const Line& line) { return line.age >= line.end; });
}

void HudHints::Draw(engine::Painter& painter, float top) const {
    constexpr float widest = 540, mostOfCanvas = 0.32f, textSize = 27, slide = 60;
    if (lines.empty()) return;
    const Line& line = lines.front();
    const engine::Painter::Layer fading(painter, AlphaOf(line));
    TextStack stack(painter, textSize, std::min(widest, painter.Canvas().width * mostOfCanvas));
    stack.Add(HintText(line.key, hasTimeToSave, line.tellsAll), Colour::White);
    const float start = UiStyle::Margin - slide * (1 - Clamp01(line.age / FadeIn));
    stack.DrawWithBar({start, top}, engine::TextAlign::Left, UiStyle::Plate.a);
}
