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
#include "hud/elements/MapCover.h"
#include "hud/elements/SkipPrompt.h"
#include "hud/elements/TimedText.h"
#include "hud/InventoryScreen.h"
#include "hud/TalkPanel.h"
#include "hud/WeaponWheelPanel.h"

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
    SkipPrompt skipPrompt;
    MapCover cover;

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
    // After the first frames of a level, in which a film may begin.
    engine::Routine ShowSoon();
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
    // Whether the game was saved, in a corner: one does it in a fight, too.
    void ShowSaved(std::string_view text);
    const std::string& GetSavedText() const { return savedText.Text(); }
    void ShowCompanionFell(std::string_view name);
    void ShowKeepsakeFound(std::string_view name, int32_t count);

    // No level is being played, or the player isn't his own master in it.
    static bool IsGameplayInactive();

private:
    void Show(const HudEvent& event);
    void ShowHint(const News::Hint& hint);
    void EndHint(const News::HintOver& hint);
    void ShowHurt(const News::Hurt& hurt);
    void UpdateFrameRate();
    bool IsStatusShown() const;
    bool IsLevelTitleShown() const { return !titleIsNotice && TitleAlpha() > 0; }
    bool AreHintsShown() const;
    void DrawStatus(engine::Painter& painter) const;
    void DrawTasks(engine::Painter& painter) const;
    engine::Rect RoomForSubtitles(engine::Rect canvas) const;
    void DrawLines(engine::Painter& painter) const;

    bool isRich = true;
    bool isHidden = true, subtitlesHidden = false;

    std::string caption, prompt; // as they were set
    std::string shownCaption;    // stays while it fades
    engine::Fade captionFade, promptFade;
    std::string shopReadout;
    TimedText titleText, keepsakeText, savedText;
    bool titleIsNotice = false;

    bool isInFight = false;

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
