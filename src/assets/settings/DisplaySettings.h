#pragma once

#include "foundation/Service.h"

#include <array>
#include <cstdint>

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

inline const DisplaySettings& DisplayOptions() {
    return The<const DisplaySettings>();
}
