#pragma once

#include "foundation/Vector.h"

#include <algorithm>

namespace engine {

// A place on the canvas of the UI: from its upper left corner, x to the right and y down.
struct Rect {
    float x = 0, y = 0, width = 0, height = 0;

    float Right() const { return x + width; }
    float Bottom() const { return y + height; }
    Vector2 Centre() const { return {x + width / 2, y + height / 2}; }
    bool Contains(Vector2 point) const {
        return point.x >= x && point.x < Right() && point.y >= y && point.y < Bottom();
    }

    Rect Moved(Vector2 way) const { return {x + way.x, y + way.y, width, height}; }
    Rect Grown(float horizontal, float vertical) const {
        return {x - horizontal, y - vertical, width + 2 * horizontal, height + 2 * vertical};
    }
    // A part of it, from 0 to 1 in both directions.
    Rect Part(float left, float top, float right, float bottom) const {
        return {x + width * left, y + height * top, width * (right - left), height * (bottom - top)};
    }
    Rect Intersected(Rect other) const {
        const float left = std::max(x, other.x), top = std::max(y, other.y);
        return {left, top, std::max(std::min(Right(), other.Right()) - left, 0.0f),
                std::max(std::min(Bottom(), other.Bottom()) - top, 0.0f)};
    }

    static Rect Around(Vector2 centre, float width, float height) {
        return {centre.x - width / 2, centre.y - height / 2, width, height};
    }
};

} // namespace engine
