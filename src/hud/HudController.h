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
#include "hud/RadialPanel.h"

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
    TalkPanel talkPanel;
    InventoryScreen inventoryScreen;

    // Each frame: the radial panels before the game reads its input, all else after its steps.
    void UpdatePanels();
    bool IsPanelShown() const { return weaponWheel.IsShown() || talkPanel.IsShown(); }
    void ClosePanels();
    void Update();
    void Draw(engine::Painter& painter) const;

    void SetStyle(bool rich) { isRich = rich; }
    bool IsRich() const { return isRich; }

    // Showing is refused during films, in shops and at the highest skill.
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
    void ShowCompanionFell(std::string_view name);
    void ShowKeepsakeFound(std::string_view name, int32_t count);

    // To skip a film, by holding a button until the progress is 1.
    void ShowSkipPrompt(bool show);
    float SkipProgress() const { return skipProgress; }

    void ShowBusySign();
    // The picture over a change of maps.
    void ShowCover() { cover.To(1, 0); }
    void HideCover() { cover.To(0, 0.4f, true); }
    bool IsCovered() const { return cover.Alpha() > 0; }

    // No level is being played, or the player isn't his own master in it.
    static bool IsGameplayInactive();

private:
    void Show(const HudEvent& event);
    void ShowHurt(const HudEvent& event);
    void FeelShots();
    void UpdateSkipPrompt();
    void UpdateFrameRate();
    bool IsStatusShown() const;
    bool AreHintsShown() const;
    void DrawStatus(engine::Painter& painter) const;
    engine::Rect RoomForSubtitles(engine::Rect canvas) const;
    void DrawLines(engine::Painter& painter) const;
    void DrawSkipPrompt(engine::Painter& painter) const;
    void DrawMapChange(engine::Painter& painter) const;

    bool isRich = true;
    bool isHidden = true, subtitlesHidden = false;

    std::string caption, prompt; // as they were set
    std::string shownCaption;    // stays while it fades
    engine::Fade captionFade, promptFade;
    std::string shopReadout;
    TimedText titleText, keepsakeText;
    bool titleIsNotice = false;

    bool skipPromptShown = false, skipWaitsForRelease = false;
    float skipProgress = 0, skipPromptAlpha = 0;

    float feltShot = 0; // level time of the last one

    engine::Fade cover;
    mutable std::shared_ptr<engine::Texture2D> coverPicture; // of the part of the game one comes to, while it is shown
    float busyStart = -100;                                  // real time
    int32_t frameRate = 0;
    float nextFrameRateTime = 0;
};

inline HudController& Hud() {
    return The<HudController>();
}
// In the HUD's style; none when there is no such picture.
const engine::Sprite* HudPicture(std::string_view name);
// For panels over the game: as the world is drawn, even when the rules make the HUD plain.
const engine::Sprite* PanelPicture(std::string_view name);
