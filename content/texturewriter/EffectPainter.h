#pragma once

#include "engine/drawing/Picture.h"

#include <cstddef>
#include <string_view>

// The pictures that blood, fire, smoke, lights and the like are drawn with.
struct PaintedEffect {
    std::string_view name;
    engine::Picture colours;
    engine::Picture plain; // the same as the plain visual style shows it
};

size_t EffectCount();
PaintedEffect PaintEffect(size_t number);
