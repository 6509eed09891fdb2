#pragma once

#include "assets/HudPictures.h"
#include "engine/Routine.h"
#include "engine/ui/Fade.h"
#include "entities/HudEvent.h"
#include "foundation/Service.h"
#include "hud/elements/DamageIndicators.h"
#include "hud/elements/HudHints.h"
#include "hud/elements/HudNotices.h"
#include "hud/elements/HudObjectivePopups.h"
#include "hud/elements/HudSubtitleLines.h"
#include "hud/elements/TimedText.h"
#include "hud/InventoryScreen.h"
#include "hud/UiPanel.h"

#include <string>
#include <string_view>

// The HUD. What lasts, such as the player's health, it reads off the game whenever it draws (PlayerReadouts.h); what
// happens once, such as a hit, it is told by a HudEvent, and one of its parts shows that for a while.
class HudController {
public:
    HudController();

    HudPictures pictures;
    HudJournalReminder journalReminder;
    HudTakenItems takenItems;
    HudTalkSigns talkSigns;
    HudObjectivePopups objectivePopups;
    HudSubtitleLines subtitleLines;
    HudHints hints;
    DamageIndicatorPool damageIndicators;
    HurtGlow hurtGlow;
    WeaponWheelPanel weaponWheel;
    CommandPanel commandPanel;
    InventoryScreen inventoryScreen;

    // Each frame: the radial panels before the game reads its input, all else after its steps.
    void UpdatePanels();
    void Update();
    void Draw(engine::Painter& painter) const;

    // Takes over the visual style. Whoever changes it needs no reminder how.
    void SetStyle(bool isRich) {
        if (isRich != richStyle) {
            resumeHint.End();
            pausedPromptIsDue = false;
        }
        richStyle = isRich;
    }

    // Showing is refused during films, on maps seen from a fixed place and at skill 5.
    void SetHidden(bool hidden);
    bool IsHidden() const { return isHidden; }
    // The same after some frames.
    engine::Routine SetHiddenAfterFrames(bool hidden, int32_t frames);
    void SetSubtitlesHidden(bool hidden) { subtitlesHidden = hidden; }
    bool AreSubtitlesHidden() const { return subtitlesHidden; }
    void ClearTransientUi();

    // What the view is on, and what to do now. A prompt takes the caption's place.
    void SetCaptionText(std::string_view text);
    const std::string& GetCaptionText() const { return caption; }
    void SetPromptText(std::string_view text);
    const std::string& GetPromptText() const { return prompt; }
    // Health and money in a shop. An empty text hides it.
    void SetShopReadout(std::string_view text) { shopReadout = text; }

    void ShowTitleText(std::string_view text, float fadeIn, float hold, float fadeOut);
    // In the title's place, but not over a film.
    void ShowNotice(std::string_view text);
    float TitleAlpha() const;
    void ShowKeepsakeFound();

    // Explains the two visual styles and stops the game until the player goes on.
    void ShowPausedPrompt();
    // The same as soon as there is time for it.
    void ShowPausedPromptSoon() { pausedPromptIsDue = true; }
    bool IsPausedPromptActive() const { return pausedPromptActive; }

    // To skip a film, by holding a button until the progress is 1.
    void ShowActionPrompt(bool show);
    float GetHoldProgress() const { return holdProgress; }

    void RestartBusyIcon();
    // The picture over a change of maps.
    void ShowCover() { cover.To(1, 0); }
    void HideCover() { cover.To(0, 0.4f, true); }

    // No level is being played, or the player isn't his own master in it.
    static bool IsGameplayInactive();

private:
    void Show(const HudEvent& event);
    void UpdatePausedPrompt();
    void AwaitCalmForPausedPrompt(bool isInFight);
    void UpdateActionPrompt();
    void UpdateFrameRate();
    bool IsStatusShown() const;
    bool AreHintsShown() const;
    void DrawStatus(engine::Painter& painter) const;
    void DrawLines(engine::Painter& painter) const;
    void DrawActionPrompt(engine::Painter& painter) const;
    void DrawPausedPrompt(engine::Painter& painter) const;
    void DrawMapChange(engine::Painter& painter) const;

    bool richStyle = true;
    bool isHidden = true, subtitlesHidden = false;

    std::string caption, prompt; // as they were set
    std::string shownCaption;    // stays while it fades
    engine::Fade captionFade, promptFade;
    std::string shopReadout;
    TimedText titleText, keepsakeText, resumeHint;
    bool titleIsNotice = false;

    bool pausedPromptActive = false, pausedPromptIsDue = false;
    float calmSeconds = 0; // with nothing to read or to fight, while the prompt is due
    bool actionPromptShown = false;
    float holdProgress = 0, actionPromptAlpha = 0;

    engine::Fade cover;
    mutable std::shared_ptr<engine::Texture2D> coverPicture; // of the part of the game one comes to, while it is shown
    float busyStart = -100;                                  // real time
    int32_t frameRate = 0;
    float nextFrameRateTime = 0;
};

inline HudController& HudWidgets() {
    return The<HudController>();
}
