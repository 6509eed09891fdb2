/*
 * Gathers options for subtitles, popups, movement and the interface, with those about fights
 * nested as a record of their own.
 */
#pragma once

#include "assets/settings/FightSettings.h"
#include "foundation/Service.h"

#include <cstdint>

struct GeneralSettings {
    bool subtitles = true; // on, since voices speak no words
    int32_t subtitleSize = 1;
    float subtitleBackdrop = 0.5f;
    bool objectivePopups = true;
    int32_t popupTextSize = 1;
    float popupBackdrop = 0.5f;
    bool alwaysRun = true;
    bool runToggles = false;
    bool crouchTogglesKeyboard = false;
    bool crouchTogglesGamepad = true;
    bool unusedToggle = true;
    int32_t language = 0;
    bool showsFrameRate = false;
    FightSettings fights = {};
    float unusedFactor = 2.0f;
    float viewBob = 1.0f;
    float uiScale = 1.0f;

    // Compares every field, fights included through its own operator, so a new field counts
    // without further code.
    friend bool operator==(const GeneralSettings&, const GeneralSettings&) = default;
};

inline const GeneralSettings& GeneralOptions() {
    return The<const GeneralSettings>();
}
