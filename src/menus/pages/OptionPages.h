/*
 * Declares settings pages that build their rows in the constructor and override ResetToDefaults
 * for the group of settings they show.
 */
#pragma once

#include "menus/widgets/SettingsPage.h"

#include <array>

class GeneralOptionsPage : public SettingsPage {
public:
    GeneralOptionsPage();

private:
    void ResetToDefaults() override;
};

class VideoOptionsPage : public SettingsPage {
public:
    VideoOptionsPage();
    void Update(const engine::UiInput& input, engine::Rect canvas) override;

private:
    void AddResolutions();
    void KeepWindowOnScreen();
    void ResetToDefaults() override;

    // Holds no pair twice; a pair's index is its number in the resolution row, so the order must
    // stay once the row is built.
    std::vector<std::array<int32_t, 2>> resolutions; // widths and heights
    engine::Button* displayOptionsItem;
};

// What only the rich visual style has.
class DisplayOptionsPage : public SettingsPage {
public:
    DisplayOptionsPage();

private:
    void ResetToDefaults() override;
};

class AudioOptionsPage : public SettingsPage {
public:
    AudioOptionsPage();

private:
    void ResetToDefaults() override;
};
