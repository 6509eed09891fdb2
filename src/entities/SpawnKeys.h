#pragma once

#include "foundation/Vector.h"

#include <cstdint>
#include <stdexcept>
#include <string>

// Values of a map block that only some kinds use. A kind's constructor reads them after that of Entity has filled them;
// the next entity's block clears them.
struct SpawnKeyScratch {
    std::string levelText;
    int32_t distance = 0;
    int32_t angle = 0;
    std::string argumentText;
    float argumentValue = 0;
    std::string itemClassName;
    std::string gravityText;
    float randomExtra = 0; // seconds
    int32_t most = 0;
    float strength = 0;
    int32_t puffSize = 0;
    Vector3 cameraPlace, cameraAngles;
    Vector3 cameraDrift, cameraDriftAlongView;
    float skyRotation = 0;
    Vector3 skyAxis;
    float unusedSkyRotation = 0;
    Vector3 unusedSkyAxis;
};

// A value in a map block that can't be read; costs this block only.
struct BadSpawnValue : std::runtime_error {
    using std::runtime_error::runtime_error;
};
