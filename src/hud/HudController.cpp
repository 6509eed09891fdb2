/*
 * Runs the HUD's changing parts. Events of the game arrive through a handler that the constructor
 * registers, and each is passed to the part that shows it. Every frame UpdatePanels handles the
 * weapon wheel and talk panel, and Update works out whether there is a fight and moves the other
 * parts on accordingly. Captions, prompts and titles are set directly by callers. Films, shops and
 * the highest skill restrict what may appear.
 */
#include "hud/HudController.h"

#include "assets/settings/DisplaySettings.h"
#include "combat/weapons/WeaponInHand.h"
#include "engine/input/InputSystem.h"
#include "engine/Screen.h"
#include "engine/Time.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/HudEvent.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "entities/Sides.h"
#include "foundation/Numbers.h"
#include "foundation/Overloaded.h"
#include "hud/UiTexts.h"
#include "input/InputManager.h"
#include "input/PlayerAction.h"
#include "player/PlayerEntity.h"
#include "world/CharacterRelations.h"
#include "world/Hint.h"
#include "world/Senses.h"

#include <cmath>

using engine::Time;

HudController::HudController() {
    // The handler holds this object's address, so the controller must stay in its place for as
    // long as events can arrive.
    Game().hudEvents.Add([this](const HudEvent& event) { Show(event); });
}

const engine::Sprite* HudPicture(std::string_view name) {
    return Hud().pictures.Get(name, Hud().IsRich());
}

const engine::Sprite* PanelPicture(std::string_view name) {
    return Hud().pictures.Get(name, DisplayOptions().visualStyle == VisualStyle::Rich);
}

void HudController::Show(const HudEvent& event) {
    using namespace News;
    // Each kind of event needs a handler in this list; a new kind without one doesn't compile.
    std::visit(
        Overloaded{
            [&](const News::Hint& hint) { ShowHint(hint); },
            [&](const Lesson& lesson) { hints.Teach(lesson.text, lesson.lesson); },
            [&](const HintOver& hint) { EndHint(hint); },
            [&](const Subtitle& line) { subtitleLines.ShowLine(line.speaker, line.table, line.text, line.colour); },
            [&](const SubtitlesCut&) { subtitleLines.Clear(); },
            [&](const SpeakersFace& shown) { talkSigns.ShowFace(shown.face, shown.attacker); },
            [&](const PlayersWord& word) { talkSigns.ShowWord(word.sign); },
            [&](const Hurt& hurt) { ShowHurt(hurt); },
            [&](const ItemTaken& taken) { takenItems.Push(taken.item); },
            [&](const KeepsakeFound& found) { ShowKeepsakeFound(found.name, found.count); },
            [&](const CompanionFell& fallen) { ShowCompanionFell(fallen.name); },
            [&](const ObjectiveStarted& begun) { objectivePopups.ShowStarted(begun.objective, begun.text); },
            [&](const ObjectiveEnded& ended) { objectivePopups.ShowCompleted(ended.objective, ended.isCompleted); },
            [&](const ObjectivesHidden&) { objectivePopups.Hide(); },
            [&](const StoryStep&) { journalReminder.Advance(); },
            [&](const HudShown& hud) { SetHidden(!hud.isShown); },
            [&](const FilmBegun& film) { skipPrompt.SetShown(film.canBeSkipped); },
            [&](const FilmEnded&) { skipPrompt.SetShown(false); },
        },
        event);
}

// What he has to do he reads in the other corner, one task at a time.
void HudController::ShowHint(const News::Hint& hint) {
    // Asked before the hint is passed on, so it speaks of earlier times only: a hint told before
    // brings no second reminder to save.
    if (hint.isBeforeDanger && !hints.WasTold(hint.text)) hints.RemindToSave();
    // A task isn't shown as a hint, only remembered as told. If it is also the next step of an
    // objective, the popups point it out.
    if (!HudObjectivePopups::IsTask(hint.text)) return hints.Show(hint.text, hint.lesson);
    hints.Remember(hint.text);
    if (HudObjectivePopups::IsNextStep(hint.text)) objectivePopups.PointOutNextStep();
}

// The hint goes in either case, but the objective's step ends only when the thing was done, not
// when the hint merely lapsed.
void HudController::EndHint(const News::HintOver& hint) {
    hints.End(hint.text);
    if (hint.isDone) objectivePopups.EndStep(hint.text);
}

void HudController::ShowHurt(const News::Hurt& hurt) {
    hurtGlow.Flash(hurt.points);
    damageIndicators.Show(hurt.attacker);
    talkPanel.Close(); // a click in it chooses an answer, and he needs a shot
}

// Hiding always succeeds and closes the panels. A refused showing returns early and leaves the
// flag as it was. Without a local player the conditions aren't checked, and showing succeeds.
void HudController::SetHidden(bool hidden) {
    if (hidden) {
        ClosePanels();
    } else if (LocalPlayer()) {
        const bool isInShop = HasLevel() && Level().isShop;
        if (IsFilmRunning() || isInShop || Game().skill == GameState::HighestSkill) return;
    }
    isHidden = hidden;
}

// The level may come out of the dark.
static bool IsPictureBlack() {
    constexpr float nearly = 0.7f;
    return IsPlaying() && Player()->Record().viewState.blend.a > nearly;
}

// The three frames count from when the cover is gone and the picture has cleared. SetHidden then
// checks its conditions afresh, so a film begun in the meantime keeps the HUD hidden.
engine::Routine HudController::ShowSoon() {
    constexpr int32_t frames = 3;
    while (cover.IsShown() || IsPictureBlack())
        co_await engine::NextFrame{};
    for (int32_t frame = 0; frame < frames; ++frame)
        co_await engine::NextFrame{};
    SetHidden(false);
}

// Leaves isHidden alone, so whether the HUD is shown carries over, while subtitles are allowed
// again. The prompt vanishes at once, but the caption still takes its short fade.
void HudController::ClearTransientUi() {
    titleText.Hide();
    hints.Clear();
    objectivePopups.BeginLevel();
    talkSigns.Hide();
    keepsakeText.Hide();
    savedText.Hide();
    SetCaptionText("");
    SetPromptText("");
    damageIndicators.HideAll();
    hurtGlow.Hide();
    subtitleLines.Clear();
    subtitlesHidden = false;
    ClosePanels();
    cover.Hide();
}

bool HudController::IsGameplayInactive() {
    // Comes first because the line below reads the local player's record.
    if (!IsPlaying()) return true;
    return IsFilmRunning() || LocalPlayer()->Record().viewState.moveState.moveType == PlayerMoveType::Frozen;
}

static constexpr float LineFade = 0.15f;

void HudController::SetCaptionText(std::string_view text) {
    // The same text again changes nothing, so a caller can set it every frame without starting the
    // fade anew.
    if (text == caption) return;
    caption = text;
    // An empty text isn't copied, so the last words remain to be drawn while they fade out.
    if (!caption.empty()) shownCaption = caption;
    captionFade.To(caption.empty() ? 0 : 1, LineFade);
}

// An emptied prompt goes without a fade. A new one clears the caption, which doesn't come back by
// itself when the prompt ends: it has to be set again.
void HudController::SetPromptText(std::string_view text) {
    if (text == prompt) return;
    prompt = text;
    if (prompt.empty()) return promptFade.To(0, 0);
    SetCaptionText("");
    promptFade.To(1, LineFade);
}

void HudController::ShowTitleText(std::string_view text, float fadeIn, float hold, float fadeOut) {
    titleText.Show(text, fadeIn, hold, fadeOut);
    titleIsNotice = false;
}

void HudController::ShowNotice(std::string_view text) {
    ShowTitleText(text, 0.1f, 2, 1);
    // Set after the call, since ShowTitleText clears it.
    titleIsNotice = true;
}

// An open weapon wheel makes this 0, and so does a film for a notice. IsLevelTitleShown relies on
// it, so a title hidden by the wheel doesn't count as shown.
float HudController::TitleAlpha() const {
    const bool isSeen = !weaponWheel.IsShown() && !(titleIsNotice && IsFilmRunning());
    return isSeen ? titleText.Alpha() : 0;
}

void HudController::ShowSaved(std::string_view text) {
    savedText.Show(UiText(text), 0.1f, 1.5f, 0.5f);
}

// The name goes in as it comes, whereas ShowKeepsakeFound looks its name up among the texts.
void HudController::ShowCompanionFell(std::string_view name) {
    std::string text = UiText("HAS_FALLEN");
    ReplaceAll(text, "{name}", name);
    ShowNotice(text);
}

void HudController::ShowKeepsakeFound(std::string_view name, int32_t count) {
    if (Game().skill == GameState::HighestSkill) return;
    std::string text = UiText("KEEPSAKE_FOUND");
    ReplaceAll(text, "{name}", UiText(name));
    ReplaceAll(text, "{count}", std::to_string(count));
    keepsakeText.Show(text, 0.5f, 3, 0.5f);
}

void HudController::ClosePanels() {
    weaponWheel.Deactivate();
    talkPanel.Deactivate();
}

// Both panels are updated before the checks, so one that is open goes on even when play is held
// up. The checks only keep the wheel's button from being read.
void HudController::UpdatePanels() {
    weaponWheel.Update();
    talkPanel.Update();
    if (IsGameplayInactive() || Game().pausePicture == PausePicture::Taken || inventoryScreen.IsOpen()) return;
    ButtonState& button = Input().Button(PlayerAction::WeaponWheel);
    // Press and release are tested separately, so a tap within one frame opens the wheel and lets
    // it go again.
    if (button.PressedThisFrame()) weaponWheel.Activate();
    if (button.ReleasedThisFrame()) weaponWheel.LetGo();
}

// Dead, about to die, or between two shots.
static bool IsInDanger(const PlayerEntity& player) {
    constexpr float untilItIsQuiet = 8;
    return !player.IsAlive() || player.IsAboutToDie() || HasFiredWithin(player, untilItIsQuiet) ||
           WasHuntedByOthersThan(Side::Player, untilItIsQuiet);
}

static bool IsStriking(const PlayerCharacter& player) {
    return player.Record().weaponState == WeaponState::Firing;
}

// The fight is settled first because the popups and hints below depend on it. Outside a level the
// player is null, and each test that needs him is skipped. Items taken wait while a film runs.
void HudController::Update() {
    constexpr float justNow = 3;
    const PlayerEntity* player = IsPlaying() ? LocalPlayer() : nullptr;
    const bool hasFired = player && HasFiredWithin(*player, justNow);
    isInFight = hasFired || (player && IsHunted(*player));
    if (!IsFilmRunning()) takenItems.Update();
    objectivePopups.Update(IsStatusShown() && !IsLevelTitleShown(), isInFight);
    talkSigns.Update();
    subtitleLines.Update();
    damageIndicators.Update();
    hurtGlow.Update();
    const bool needsWeapon = isInFight || (player && (IsStriking(*player) || Hint::NeedsWeapon()));
    // Advice to put the weapon away would be wrong while it is needed. It is withdrawn before the
    // hints are updated, so they already go by that in this frame.
    if (needsWeapon) hints.Withdraw("holster");
    hints.Update(AreHintsShown(), isInFight, player && IsInDanger(*player));
    skipPrompt.Update();
    UpdateFrameRate();
}

// Goes by unscaled time, so slowed or paused game time doesn't distort it. Ten times a second it
// takes the latest frame alone, not an average: 0.016 seconds give 62.5, rounded up to 63. A frame
// of no length keeps the old number and avoids dividing by zero.
void HudController::UpdateFrameRate() {
    constexpr float interval = 0.1f;
    if (Time::UnscaledNow() < nextFrameRateTime) return;
    nextFrameRateTime = Time::UnscaledNow() + interval;
    if (Time::UnscaledDeltaTime() > 0) frameRate = static_cast<int32_t>(std::ceil(1 / Time::UnscaledDeltaTime()));
}
