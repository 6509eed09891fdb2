#include "hud/elements/HudObjectivePopups.h"

#include "assets/settings/GeneralSettings.h"
#include "engine/Time.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "hud/elements/TextStack.h"
#include "hud/HudController.h"
#include "hud/UiStyle.h"
#include "hud/UiTexts.h"
#include "world/Hint.h"

#include <algorithm>

using engine::Time;

// After an outcome: a second to strike the line out, two to fade.
static constexpr float StrikeTime = 1, FadeTime = 2;
static constexpr float NewFor = 12;    // seconds
static constexpr float PauseTime = 10; // between two steps one needn't read what the chapter is about

void HudObjectivePopups::ShowStarted(uint64_t objectiveBit, std::string_view entryKey) {
    popups.push_back({objectiveBit, TextOf("ObjectiveTexts", entryKey)});
}

void HudObjectivePopups::ShowCompleted(uint64_t objectiveBit, bool succeeded) {
    for (Popup& popup : popups) {
        if (popup.objectiveBit != objectiveBit) continue;
        popup.age = 0;
        popup.outcome = succeeded ? Outcome::Completed : Outcome::Failed;
    }
}

static std::vector<std::string_view> Tasks() {
    return GeneralOptions().objectivePopups && IsPlaying() ? Hint::OpenTasks() : std::vector<std::string_view>();
}

static std::string_view FindNextStep() {
    const std::vector<std::string_view> tasks = Tasks();
    return tasks.empty() ? std::string_view() : tasks.front();
}

bool HudObjectivePopups::IsTask(std::string_view hint) {
    return std::ranges::count(Tasks(), hint) > 0;
}

bool HudObjectivePopups::IsNextStep(std::string_view hint) {
    return FindNextStep() == hint;
}

void HudObjectivePopups::EndStep(std::string_view hint) {
    isStepDone |= hint == nextStep;
}

void HudObjectivePopups::BeginLevel() {
    std::erase_if(popups, &Popup::HasEnded);
    nextStep.clear();
    PointOutNextStep();
}

void HudObjectivePopups::PointOutNextStep() {
    nextStepAge = 0;
}

void HudObjectivePopups::Update(bool isSeen, bool isInFight) {
    hasTimeToRead = !isInFight;
    const bool isOutcomeShown = std::ranges::any_of(popups, &Popup::HasEnded);
    if (isSeen && !isOutcomeShown) nextStepAge += Time::DeltaTime();
    if (const std::string_view next = FindNextStep(); next != nextStep) {
        const std::string text = isStepDone ? HintText(nextStep, false, false) : "";
        const bool isWarning = text.find('!') != text.npos; // nobody strikes that out
        if (!text.empty() && !isWarning) popups.push_back({0, text, 0, Outcome::Completed});
        nextStep = next;
        PointOutNextStep();
        LeaveToNextStep();
    }
    isStepDone = false;
    for (Popup& popup : popups)
        if (isSeen && (popup.HasEnded() || hasTimeToRead)) popup.age += Time::DeltaTime();
    std::erase_if(popups, [](const Popup& popup) { return popup.HasEnded() && popup.age > StrikeTime + FadeTime; });
}

// It says how to do what he has only just been asked for.
void HudObjectivePopups::LeaveToNextStep() {
    constexpr float justNow = 6;
    if (nextStep.empty()) return;
    for (Popup& popup : popups)
        if (!popup.HasEnded() && popup.age < justNow) popup.age = NewFor;
}

static Colour ColourOfTask(float age) {
    constexpr float fadeIn = 0.6f;
    return (age < NewFor ? UiStyle::News : Colour::White).WithAlpha(Clamp01(age / fadeIn));
}

static Colour ColourOfOutcome(const HudObjectivePopups::Popup& popup) {
    const bool isDone = popup.outcome == HudObjectivePopups::Outcome::Completed;
    return (isDone ? UiStyle::Done : UiStyle::Warning).WithAlpha(Clamp01(1 - (popup.age - StrikeTime) / FadeTime));
}

static std::string AimOfChapter() {
    const std::string aim = "AIM_" + PartOfGame(Level().mapName), text = UiText(aim);
    return text == aim ? "" : text;
}

// What has just ended one looks at before one reads what comes next.
std::vector<HudObjectivePopups::Line> HudObjectivePopups::Lines() const {
    std::vector<Line> ended;
    for (const Popup& popup : popups)
        if (popup.HasEnded())
            ended.push_back({popup.text.substr(0, popup.text.find_first_of(":,.")), // where it was no longer matters
                             ColourOfOutcome(popup), Clamp01(popup.age / StrikeTime)});
    return ended.empty() ? OpenLines() : ended;
}

std::vector<HudObjectivePopups::Line> HudObjectivePopups::OpenLines() const {
    constexpr float timeToThink = 40; // whoever hasn't found out for himself is told how after it
    std::vector<Line> lines;
    if (!nextStep.empty()) {
        const bool tellsAll = hasTimeToRead && (nextStepAge > timeToThink || Hud().hints.TellsAll(nextStep));
        lines.push_back({HintText(nextStep, false, tellsAll), ColourOfTask(nextStepAge)});
    }
    if (!hasTimeToRead) return lines;
    const bool hasNoStep = nextStep.empty() && nextStepAge > PauseTime;
    const auto latest = std::ranges::find(popups.rbegin(), popups.rend(), Outcome::Open, &Popup::outcome);
    if (latest != popups.rend() && (hasNoStep || latest->age < NewFor))
        lines.push_back({latest->text, lines.empty() ? ColourOfTask(latest->age) : UiStyle::Plain});
    if (!lines.empty() || !hasNoStep || !IsPlaying()) return lines;
    if (const std::string aim = AimOfChapter(); !aim.empty())
        lines.push_back({aim, Colour::White.WithAlpha(std::min(nextStepAge - PauseTime, 1.0f))});
    return lines;
}

float HudObjectivePopups::Draw(engine::Painter& painter) const {
    const float widest = std::ranges::any_of(popups, &Popup::HasEnded) ? 900 : 560; // what is struck out isn't broken
    const GeneralSettings& settings = GeneralOptions();
    const std::vector<Line> lines = Lines();
    if (!settings.objectivePopups || lines.empty()) return UiStyle::Margin;
    TextStack stack(painter, TextStack::SizeOfOption(settings.popupTextSize), widest);
    for (const Line& line : lines)
        stack.Add(line.text, line.colour);
    const bool isOnRight = Hud().IsRich();
    const float right = painter.Canvas().Right() - UiStyle::Margin;
    const Vector2 corner{isOnRight ? right - stack.Size().x : UiStyle::Margin, UiStyle::Margin};
    const auto align = isOnRight ? engine::TextAlign::Right : engine::TextAlign::Left;
    stack.DrawWithBar(corner, align, settings.popupBackdrop);
    for (size_t i = 0; i < lines.size(); ++i)
        painter.Fill(stack.PlaceOf(i, corner, align).Part(0, 0.45f, lines[i].struckOut, 0.55f), lines[i].colour);
    return corner.y + stack.Size().y;
}
