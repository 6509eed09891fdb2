/*
 * Keeps the level's next step and a list of popups, and turns both into coloured lines for a
 * corner of the screen. Update compares the first open task with the stored step, and a change
 * restarts the step's age; that age governs its colour, its fading in and how much it tells.
 * EndStep has to come before the Update that notices the change, as each Update forgets the mark
 * at its end.
 */
#include "hud/elements/HudObjectivePopups.h"

#include "assets/settings/GeneralSettings.h"
#include "engine/Time.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "hud/Blink.h"
#include "hud/elements/TextStack.h"
#include "hud/HintText.h"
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
    // From here on the age counts from the outcome, which starts the striking out. An objective
    // without a popup gets none by ending.
    for (Popup& popup : popups) {
        if (popup.objectiveBit != objectiveBit) continue;
        popup.age = 0;
        popup.outcome = succeeded ? Outcome::Completed : Outcome::Failed;
    }
}

// With the popups switched off or no game being played there are no tasks, so the next Update
// empties the stored step.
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

// What has ended where no corner shows it, as at a trader's, is still struck out before his eyes.
void HudObjectivePopups::BeginLevel() {
    // An ended step, known by its bit 0, goes at once. An ended objective goes only if some of its
    // striking out has been seen; at age 0 it stays and is struck out in the new level.
    std::erase_if(popups, [](const Popup& popup) {
        const bool isStep = popup.objectiveBit == 0;
        return popup.HasEnded() && (isStep || popup.age > 0);
    });
    nextStep.clear();
    PointOutNextStep();
}

void HudObjectivePopups::PointOutNextStep() {
    nextStepAge = 0;
}

void HudObjectivePopups::Update(bool isSeen, bool isInFight) {
    hasTimeToRead = !isInFight;
    // Ages stand still while the corner is out of sight, so nothing grows old or vanishes unseen.
    if (isSeen) nextStepAge += Time::DeltaTime();
    if (const std::string_view next = FindNextStep(); next != nextStep) {
        // nextStep still holds the old hint here. Put in front, it is struck out right below the
        // step that follows it.
        if (isStepDone) popups.insert(popups.begin(), {0, HintText(nextStep, false), 0, Outcome::Completed});
        nextStep = next;
        PointOutNextStep();
    }
    isStepDone = false;
    for (Popup& popup : popups)
        if (isSeen) popup.age += Time::DeltaTime();
    std::erase_if(popups, [](const Popup& popup) { return popup.HasEnded() && popup.age > StrikeTime + FadeTime; });
}

static Colour ColourOfTask(float age) {
    constexpr float fadeIn = 0.6f;
    return (age < NewFor ? UiStyle::News : Colour::White).WithAlpha(Clamp01(age / fadeIn));
}

static Colour ColourOf(const HudObjectivePopups::Popup& popup) {
    if (!popup.HasEnded()) return Colour::White.WithAlpha(popup.age < 1 ? Blink::Slow() : 1);
    const bool isDone = popup.outcome == HudObjectivePopups::Outcome::Completed;
    // For the first second after the outcome the line stays opaque while it is struck out; then it
    // fades, to half at age 2 and to nothing at 3, when Update removes it.
    return (isDone ? UiStyle::Done : UiStyle::Warning).WithAlpha(Clamp01(1 - (popup.age - StrikeTime) / FadeTime));
}

static std::string AimOfChapter() {
    // A text equal to its own key counts as missing, and then no aim is shown.
    const std::string aim = "AIM_" + PartOfGame(Level().mapName), text = UiText(aim);
    return text == aim ? "" : text;
}

std::vector<HudObjectivePopups::Line> HudObjectivePopups::Lines() const {
    constexpr float timeToThink = 40; // whoever hasn't found out for himself is told how after it
    std::vector<Line> lines;
    if (!nextStep.empty()) {
        // In a fight the hint stays short, however long the step has lasted.
        const bool tellsAll = hasTimeToRead && (nextStepAge > timeToThink || Hud().hints.TellsAll(nextStep));
        lines.push_back({HintText(nextStep, tellsAll), ColourOfTask(nextStepAge)});
    }
    for (const Popup& popup : popups)
        lines.push_back({popup.text, ColourOf(popup), popup.HasEnded() ? Clamp01(popup.age / StrikeTime) : 0});
    // The chapter's aim appears only when there is nothing else to show, and fades in within a
    // second: at a step age of 10.5 it is half opaque.
    if (!lines.empty() || !hasTimeToRead || nextStepAge <= PauseTime || !IsPlaying()) return lines;
    if (const std::string aim = AimOfChapter(); !aim.empty())
        lines.push_back({aim, Colour::White.WithAlpha(std::min(nextStepAge - PauseTime, 1.0f))});
    return lines;
}

float HudObjectivePopups::Draw(engine::Painter& painter) const {
    constexpr float widest = 560;
    const GeneralSettings& settings = GeneralOptions();
    const std::vector<Line> lines = Lines();
    if (!settings.objectivePopups || lines.empty()) return UiStyle::Margin;
    TextStack stack(painter, TextStack::SizeOfOption(settings.popupTextSize), widest);
    for (const Line& line : lines)
        stack.Add(line.text, line.colour, line.struckOut);
    const bool isOnRight = Hud().IsRich();
    const float right = painter.Canvas().Right() - UiStyle::Margin;
    // The stack must have all its lines by now, since its width decides where it begins on the
    // right.
    const Vector2 corner{isOnRight ? right - stack.Size().x : UiStyle::Margin, UiStyle::Margin};
    const auto align = isOnRight ? engine::TextAlign::Right : engine::TextAlign::Left;
    stack.DrawWithBar(corner, align, settings.popupBackdrop);
    return corner.y + stack.Size().y;
}
