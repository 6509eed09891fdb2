#pragma once

#include "assets/settings/ControlSettings.h"
#include "assets/settings/DisplaySettings.h"
#include "assets/settings/GeneralSettings.h"
#include "assets/settings/VolumeSettings.h"

// Every option the player can set, with its default. The settings file has them all, and a few that mean nothing any
// more. Code that goes by an option includes its group alone.
struct SettingsRecord {
    DisplaySettings display;
    VolumeSettings volume;
    ControlSettings controls;
    GeneralSettings general;

    friend bool operator==(const SettingsRecord&, const SettingsRecord&) = default;
};
