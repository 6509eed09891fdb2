#include "hud/elements/HudObjectivePopups.h"

#include "assets/settings/GeneralSettings.h"
#include "engine/Time.h"
#include "entities/Entity.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "hud/Blink.h"
#include "hud/elements/TextStack.h"
#include "hud/HudController.h"
#include "hud/UiStyle.h"
#include "hud/UiTexts.h"
#include "input/InputManager.h"
#include "input/PlayerAction.h"
#include "world/Hint.h"

#include <algorithm>

using engine::Time;

// After an outcome: a second to strike the line out, two to fade.
static constexpr float StrikeTime = 1, FadeTime = 2;

void HudObjectivePopups::ShowStarted(uint64_t objectiveBit, std::string_view entryKey) {
    popups.push_back({objectiveBit, TextOf("ObjectiveTexts", entryKey), Time::Now()});
}

void HudObjectivePopups::ShowCompleted(uint64_t objectiveBit, bool succeeded) {
    for (Popup& popup : popups) {
        if (popup.objectiveBit != objectiveBit) continue;
        popup.startTime = Time::Now();
        popup.outcome = succeeded ? Outcome::Completed : Outcome::Failed;
    }
}

static std::string_view FindNextStep() {
    if (!GeneralOptions().objectivePopups || !IsPlaying()) return {};
    const std::vector<std::string_view> tasks = Hint::OpenTasks();
    return tasks.empty() ? std::string_view() : tasks.front();
}

bool HudObjectivePopups::IsNextStep(std::string_view hint) {
    return FindNextStep() == hint;
}

void HudObjectivePopups::PointOutNextStep() {
    nextStepAge = 0;
}

void HudObjectivePopups::Update(bool isSeen) {
    if (isSeen) nextStepAge += Time::DeltaTime();
    if (const std::string_view next = FindNextStep(); next != nextStep) {
        nextStep = next;
        PointOutNextStep();
    }
    std::erase_if(popups, [](const Popup& popup) {
        return popup.outcome != Outcome::Open && Time::Now() - popup.startTime > StrikeTime + FadeTime;
    });
}

static Colour ColourOf(const HudObjectivePopups::Popup& popup) {
    using Outcome = HudObjectivePopups::Outcome;
    const float age = Time::Now() - popup.startTime;
    if (popup.outcome == Outcome::Open) {
        const Colour& colour = UiStyle::Shining;
        return age < 1 ? colour.WithAlpha(Blink::Slow()) : colour;
    }
    return (popup.outcome == Outcome::Completed ? Colour::Green : Colour::Red)
        .WithAlpha(FloatMath::Clamp01(1 - (age - StrikeTime) / FadeTime));
}

// Says which key opens the journal, for a while after the story has got on.
static void DrawJournalSign(engine::Painter& painter) {
    const float alpha = static_cast<float>(Level().journalSignBrightness) / 255;
    if (alpha <= 0) return;
    const engine::Painter::Layer fading(painter, FloatMath::Clamp01(alpha));
    const engine::Rect place{UiStyle::Margin - 18, painter.Canvas().Centre().y - 32, 5, 64};
    painter.Fill(place, UiStyle::Accent);
    if (Hud().journalReminder.IsShown()) return; // the same with a picture
    painter.Draw(ControlSigns(Input().Button(PlayerAction::Journal)) + "  " + UiText("JOURNAL"),
                 {place.Right() + 16, place.y, 400, place.height}, {.size = UiStyle::SmallText});
}

// What is open but for the latest two the player finds in his journal.
static std::vector<HudObjectivePopups::Popup> InSight(std::vector<HudObjectivePopups::Popup> popups) {
    constexpr ptrdiff_t most = 2;
    ptrdiff_t rest = std::ranges::count(popups, HudObjectivePopups::Outcome::Open, &HudObjectivePopups::Popup::outcome);
    std::erase_if(popups, [&](const HudObjectivePopups::Popup& popup) {
        return popup.outcome == HudObjectivePopups::Outcome::Open && rest-- > most;
    });
    return popups;
}

static constexpr float NewFor = 12; // seconds

// Without a task it is what the chapter is about. Whoever hasn't found out for himself is told how after a while.
static std::string TextOfWayOn(std::string_view task, float age) {
    constexpr float timeToThink = 40;
    const bool tellsAll = age > timeToThink || Hud().hints.TellsAll(task);
    if (!task.empty()) return HintText(task, false, tellsAll);
    const std::string aim = "AIM_" + PartOfGame(Level().mapName), text = UiText(aim);
    return text == aim ? "" : text;
}

float HudObjectivePopups::Draw(engine::Painter& painter) const {
    constexpr float widest = 560;
    DrawJournalSign(painter);
    const GeneralSettings& settings = GeneralOptions();
    if (!settings.objectivePopups) return 0;
    TextStack stack(painter, TextStack::SizeOfOption(settings.popupTextSize), widest);
    const std::string wayOn = TextOfWayOn(nextStep, nextStepAge);
    const size_t above = wayOn.empty() ? 0 : 1; // it comes first
    const Colour colour = nextStepAge < NewFor ? UiStyle::News : Colour::White;
    if (above > 0) stack.Add(wayOn, colour.WithAlpha(nextStepAge < 1 ? Blink::Slow() : 1));
    const std::vector<Popup> shown = InSight(popups);
    for (const Popup& popup : shown)
        stack.Add(popup.text, ColourOf(popup));
    const float right = painter.Canvas().Right() - stack.Size().x;
    const Vector2 corner{Hud().IsRich() ? right : 0, 0};
    const auto align = Hud().IsRich() ? engine::TextAlign::Right : engine::TextAlign::Left;
    stack.Draw(corner, align, settings.popupBackdrop);
    for (size_t i = 0; i < shown.size(); ++i) {
        if (shown[i].outcome == Outcome::Open) continue;
        const float width = FloatMath::Clamp01((Time::Now() - shown[i].startTime) / StrikeTime);
        painter.Fill(stack.PlaceOf(above + i, corner, align).Part(0, 0.45f, width, 0.55f), ColourOf(shown[i]));
    }
    return stack.Size().y;
}
