#pragma once

#include "engine/drawing/Picture.h"

#include <functional>
#include <string>

// Paints the digits, gauges and signs of the HUD one after another. Things that can be carried are drawn from their
// models instead.
void PaintHudPictures(const std::function<void(const std::string& name, const engine::Picture& picture)>& take);
// Large squares of few colours, as the plain visual style shows the HUD.
engine::Picture MakeCoarse(const engine::Picture& picture);
