#pragma once

#include "engine/drawing/Sprite.h"

#include <array>
#include <map>
#include <string>
#include <string_view>

// The pictures of the HUD, `sprite/coin` being "coin"; things that can be carried bear their own names. The rich visual
// style may have one of its own.
class HudPictures {
public:
    // None when there is no such picture.
    const engine::Sprite* Get(std::string_view name, bool richStyle);

private:
    std::array<std::map<std::string, engine::Sprite, std::less<>>, 2> loaded; // by style
};
