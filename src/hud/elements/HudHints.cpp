/*
 * Queues texts for the player and shows the front one until there was time to read it. `Show` adds
 * a line, `Update` ages the first and drops what has ended, and `Draw` shows that same first line.
 * A lesson is also kept in `lessons` until its control is pressed, even after its line has gone;
 * then its key moves to `learned` and `Show` refuses it. `told` is separate: it decides whether a
 * text comes in its longer form.
 */
#include "hud/elements/HudHints.h"

#include "engine/Time.h"
#include "entities/PlayerRecord.h"
#include "foundation/Numbers.h"
#include "hud/elements/TextStack.h"
#include "hud/HintText.h"
#include "hud/UiStyle.h"
#include "hud/UiTexts.h"
#include "input/InputManager.h"
#include "input/PlayerAction.h"

#include <algorithm>
#include <fmt/format.h>
#include <utility>

namespace {

constexpr float FadeIn = 0.3f, FadeOut = 0.7f;
constexpr std::string_view SaveReminder = "SAVE_REMINDER";

bool HasControl(PlayerAction action) {
    return !Input().Button(action).GetFirstControlName(&Input().GetCurrentDevice()).empty();
}

bool NamesControl(std::string_view key, std::string_view word) {
    // The doubled braces are literal ones, so the word `jump` is looked for as `{jump}`.
    return UiTextForDevice(key).find(fmt::format("{{{}}}", word)) != std::string::npos;
}

// None if the text for the device in use speaks of something else.
std::optional<PlayerAction> LessonFor(std::string_view key, std::string_view word) {
    return !word.empty() && NamesControl(key, word) ? ActionOfWord(word) : std::nullopt;
}

float ReadingTime(const std::string& text) {
    constexpr float firstLook = 1.5f, lettersInASecond = 18;
    // A text of 90 characters gets 0.3 + 1.5 + 5 + 0.7 = 7.5 seconds.
    return FadeIn + firstLook + static_cast<float>(text.size()) / lettersInASecond + FadeOut;
}

float AlphaOf(const HudHints::Line& line) {
    return Clamp01(std::min(line.age / FadeIn, (line.end - line.age) / FadeOut));
}

} // namespace

void HudHints::Show(std::string_view key, std::string_view word) {
    const std::optional<PlayerAction> lesson = LessonFor(key, word);
    if (lesson && std::ranges::find(learned, key) != learned.end()) return;
    if (lesson && !HasControl(*lesson)) return;
    // Must be asked before `Remember`, which would make every key an old one.
    const bool isNew = !WasTold(key);
    const float time = ReadingTime(HintText(key, !isNew));
    if (const auto shown = std::ranges::find(lines, key, &Line::key); shown != lines.end()) {
        // A line that is already fully visible goes back to the end of its fade-in, so it stays
        // longer without appearing anew.
        shown->age = std::min(shown->age, FadeIn);
        shown->end = std::max(shown->end, time);
        return;
    }
    lines.push_back({std::string(key), lesson, 0, time, !isNew});
    Remember(key);
    if (isNew && lesson) lessons.push_back({std::string(key), *lesson});
}

void HudHints::Remember(std::string_view key) {
    // Two entries are all that `TellsAll` needs, so the list stops growing there for a key.
    if (!TellsAll(key)) told.emplace_back(key);
}

bool HudHints::WasTold(std::string_view key) const {
    return std::ranges::find(told, key) != told.end();
}

bool HudHints::TellsAll(std::string_view key) const {
    return std::ranges::count(told, key) > 1;
}

void HudHints::RemindToSave() {
    mustRemind = HasControl(PlayerAction::QuickSave);
}

// Before all others: it is of use now.
void HudHints::Teach(std::string_view key, std::string_view lesson) {
    Show(key, lesson);
    // `Show` may have added nothing, if the lesson was learned or has no control on this device.
    if (const auto line = std::ranges::find(lines, key, &Line::key); line != lines.end()) line->isUrgent = true;
    // Stable, so that lines of equal urgency keep their order of arrival.
    std::ranges::stable_partition(lines, &Line::isUrgent);
}

void HudHints::Withdraw(std::string_view control) {
    std::erase_if(lines, [&](const Line& line) { return NamesControl(line.key, control); });
}

void HudHints::EndSoon(Line& line) {
    // A line that was never seen ends at 0 and goes without appearing. One of age 2 gets an end of
    // 2.7 at the latest; repeated calls don't put that off.
    line.end = line.age > 0 ? std::min(line.end, line.age + FadeOut) : 0;
}

void HudHints::End(std::string_view key) {
    if (const auto line = std::ranges::find(lines, key, &Line::key); line != lines.end()) EndSoon(*line);
}

// Somebody reads how to do a thing before he comes to where he needs it.
static void StayLonger(HudHints::Line& line) {
    constexpr float longest = 10, margin = 0.2f;
    // `EndSoon` leaves 0.7 seconds, below the limit of 0.8, so a line that was told to end isn't
    // prolonged again. One kept alive here has 0.9 left before each frame.
    const bool isFading = line.end - line.age < FadeOut + margin / 2; // sums of seconds aren't exact
    if (!isFading) line.end = std::max(line.end, std::min(line.age + FadeOut + margin, longest));
}

void HudHints::Update(bool areSeen, bool isInFight, bool isInDanger) {
    const bool hasTimeToSave = !isInFight && !isInDanger;
    // The request is taken only when there is time to save; until then it stays set.
    if (hasTimeToSave && std::exchange(mustRemind, false)) Show(SaveReminder);
    if (!hasTimeToSave && std::erase_if(lines, [](const Line& line) { return line.key == SaveReminder; }) > 0)
        mustRemind = true;
    if (isInFight) {
        // Nobody has time to read more than one: what is of use now, or else the latest.
        const size_t kept = !lines.empty() && lines.front().isUrgent ? 0 : lines.size() - 1;
        // With no lines, `kept` wraps around to a huge number, but the loop doesn't run then.
        for (size_t i = 0; i < lines.size(); ++i)
            if (i != kept) EndSoon(lines[i]);
    }
    if (!IsFilmRunning()) NoteWhatIsLearned();
    // Below this, time passes; what is learned counts even while the hints are hidden.
    if (!areSeen) return;
    // Only a lesson with nothing waiting behind it may stay longer.
    if (lines.size() == 1 && lines.front().lesson) StayLonger(lines.front());
    if (!lines.empty()) lines.front().age += engine::Time::DeltaTime();
    std::erase_if(lines, [](const Line& line) { return line.age >= line.end; });
}

// Whoever has jumped needn't read how afterwards.
void HudHints::NoteWhatIsLearned() {
    std::erase_if(lessons, [this](const Lesson& lesson) {
        if (!Input().Button(lesson.action).PressedThisFrame()) return false;
        learned.push_back(lesson.key);
        End(lesson.key);
        return true;
    });
}

void HudHints::Draw(engine::Painter& painter, float top) const {
    constexpr float widest = 540, mostOfCanvas = 0.32f, textSize = 27, slide = 60;
    if (lines.empty()) return;
    const Line& line = lines.front();
    const engine::Painter::Layer fading(painter, AlphaOf(line));
    TextStack stack(painter, textSize, std::min(widest, painter.Canvas().width * mostOfCanvas));
    stack.Add(HintText(line.key, line.tellsAll), Colour::White);
    // Slides in from the left: -12 at first, 18 halfway through the fade-in, 48 from then on.
    const float start = UiStyle::Margin - slide * (1 - Clamp01(line.age / FadeIn));
    stack.DrawWithBar({start, top}, engine::TextAlign::Left, UiStyle::Plate.a);
}
