#pragma once

#include "foundation/Service.h"

#include <array>
#include <cstdint>

// Every option the player can set, with its default. The settings file has them all, and a few that mean nothing any
// more.

// All pictures have two versions, and the rich style has lights and effects that the plain one lacks.
namespace VisualStyle {
inline constexpr int32_t Plain = 0;
inline constexpr int32_t Rich = 1;
} // namespace VisualStyle

struct DisplaySettings {
    float gamma = 0.6f;
    float brightness = 0;
    float contrast = 0;
    int32_t shadowDetail = 2;
    bool shadows = true;
    bool itemShadows = true;
    float farClip = 10000;
    float fieldOfView = 90; // degrees
    bool horizontalFieldOfView = true;
    bool vSync = true;
    int32_t visualStyle = VisualStyle::Rich;
    std::array<int32_t, 2> resolution{0, 0}; // width and height; 0: the display's own
    int32_t fullScreenMode = 0;              // 0 exclusive, 1 full-screen window, 3 windowed
    int32_t textureFilter = 2;
    int32_t unusedChoice1 = 1;
    int32_t cornerShading = 2;
    int32_t unusedChoice3 = 0;
    int32_t colourFilter = 0;
    bool filmTone = false;
    bool glow = true;
    bool unusedToggle3 = true;
    bool paneRefraction = true;
    bool unusedToggle5 = true;
    bool waterRefraction = true;

    friend bool operator==(const DisplaySettings&, const DisplaySettings&) = default;
};

struct VolumeSettings {
    float everything = 1.0f;
    float effects = 0.9f; // and ambience and interface
    float voices = 1.0f;
    float music = 0.65f;

    friend bool operator==(const VolumeSettings&, const VolumeSettings&) = default;
};

struct ControlSettings {
    bool mouseLook = true;
    float mouseSensitivity = 1.0f;
    float stickSpeedX = 4.0f;
    float stickSpeedY = 4.0f;
    bool invertLook = false;
    int32_t gamepadLayout = 0;
    bool aimAssist = true, vibration = true; // of the gamepad

    friend bool operator==(const ControlSettings&, const ControlSettings&) = default;
};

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
    bool classicRules = false; // no prompts, no talk panel, older rules of damage
    int32_t debrisLevel = 5;   // 0: no blood, debris or damage skins
    float unusedFactor = 2.0f;
    float viewBob = 1.0f;
    float uiScale = 1.0f;

    static constexpr std::array DebrisFactors{0.0f, 0.2f, 0.4f, 0.6f, 0.8f, 1.0f, 1.5f, 2.0f}; // by level
    // How many pieces break off things.
    float DebrisFactor() const { return DebrisFactors.at(debrisLevel); }

    friend bool operator==(const GeneralSettings&, const GeneralSettings&) = default;
};

struct SettingsRecord {
    DisplaySettings display;
    VolumeSettings volume;
    ControlSettings controls;
    GeneralSettings general;

    friend bool operator==(const SettingsRecord&, const SettingsRecord&) = default;
};

// What the game goes by.
inline const SettingsRecord& Options() {
    return The<const SettingsRecord>();
}
