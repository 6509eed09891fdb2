#pragma once

#include "engine/drawing/Sprite.h"

#include <array>
#include <cstdint>

// The pictures of the HUD by number, `sprite/123` being number 123. The rich visual style may have one of its own below
// `style1/`.
class HudSpriteRegistry {
public:
    static constexpr int32_t Count = 182;

    // None when there is no such picture.
    const engine::Sprite* Get(int32_t number, bool richStyle);

private:
    struct Entry {
        bool isLoaded = false;
        engine::Sprite sprite{};
    };
    std::array<std::array<Entry, 2>, Count> entries;
};
