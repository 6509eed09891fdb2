#pragma once

#include "engine/Routine.h"
#include "ui/HudWidgets.h"
#include "ui/InventoryScreen.h"
#include "ui/UiPanel.h"

#include <string>
#include <string_view>

// The HUD: its parts, and the lines of text that it shows by itself.
class HudController {
public:
    HudNumberDisplay numberDisplay;
    HudIconNotice iconNotice;
    HudNoticeQueue noticeQueue;
    HudMessageIndicator messageIndicator;
    HudObjectivePopups objectivePopups;
    HudSubtitleLines subtitleLines;
    DamageIndicatorPool damageIndicators;
    WeaponWheelPanel weaponWheel;
    CommandPanel commandPanel;
    InventoryScreen inventoryScreen;

    void ResetElements(bool alternate);
    // Showing is refused during scripted sequences, on maps seen from a fixed place and at skill 5.
    void SetHidden(bool hidden);
    // The same after some frames.
    engine::Routine SetHiddenAfterFrames(bool hidden, int32_t frames);
    void ClearTransientUi();
    void ClearInfoLine();

    // What the view is on, and what to do now.
    void SetCaptionText(std::string_view text);
    void SetPromptText(std::string_view text);
    const std::string& GetPromptText() const { return prompt; }
    // Health and money while the player steers a character. An empty text hides it.
    void SetCharacterControlReadout(std::string_view text);

    void ShowTitleText(std::string_view text, float fadeIn, float hold, float fadeOut);
    void ShowCollectiblePopup();
    void ShowPausedPrompt();
    // To skip a sequence, by holding a button until the progress is 1.
    void ShowActionPrompt(bool show);
    float GetHoldProgress() const { return holdProgress; }

    void RestartBusyIcon();
    // The picture over a change of maps.
    void RestartMapChangeVideo();
    void StopMapChangeVideo();

private:
    std::string prompt;
    float holdProgress = 0;
};
