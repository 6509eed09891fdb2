#pragma once

#include "assets/TexturePair.h"
#include "foundation/Vector.h"

#include <cstdint>
#include <optional>
#include <string>

// The pictures that one surface or effect is drawn with. Which of them there are depends on what it is.
struct TextureSet {
    std::string name;
    int32_t nameHash = 0;
    std::optional<TexturePair> layer1;     // its colours
    std::optional<TextureVariant> layer2;  // directions of its bumps
    std::optional<TextureVariant> layer4;  // what of it shines
    std::optional<TexturePair> layer8;     // how a liquid's picture moves
    std::optional<TextureVariant> layer16; // how it bends what is seen through it
    int32_t mode = 0;                      // the low four bits are the kind of a translucent surface
    int32_t surfaceClass = 0;
    int32_t layerMask = 0;
    int32_t surfaceFlags = 0; // SurfaceFlag
    int32_t contents = 0;     // ContentFlag
    float scrollSpeed = 0;    // how strongly it glows; negative: at most, where the map says so
    Vector4 layer8Params;
};
