#pragma once

#include "engine/SoundEventId.h"

#include <cstdint>

enum class UiPage : int32_t { FrontEnd = 0, Text = 15 };

// The menus.
class UiRoot {
public:
    void BuildPages();
    void Update();

    void OpenPage(UiPage page, bool keepHistory);
    void OpenInGameMenu();
    void GoBack();
    void CloseAll();
    bool IsMenuOpen() const;
    // One of the two radial panels is up and takes the player's input.
    bool IsActive() const;
    void PauseOnDeviceLost();

    void PlayUiSound(SoundEventId event);
    float GetBlinkValue();
    void ApplyUiScale();
    void RefreshLabels();
    // The line of each page that names the controls, for the device in use.
    void BuildNavigationHints();
};
