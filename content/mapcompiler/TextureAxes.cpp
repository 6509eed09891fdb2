#include "mapcompiler/TextureAxes.h"

#include <algorithm>

namespace {

constexpr float PictureSize = 256; // texels of the pictures that fit a whole side

struct Axis {
    Vector3 direction; // a texel's length on each unit
    float offset = 0;
};

MapFormat::Point ToPoint(Vector3 v) {
    return {v.x, v.y, v.z};
}

Axis Fit(const Polygon& shape, Vector3 direction) {
    float least = 1e9f, most = -1e9f;
    for (Vector3 corner : shape) {
        least = std::min(least, Dot(corner, direction));
        most = std::max(most, Dot(corner, direction));
    }
    // Half a texel within its edges, so that rounding never asks for one more light sample.
    constexpr float edge = 0.5f;
    const float scale = (PictureSize - 2 * edge) / (most - least);
    return {direction * scale, edge - least * scale};
}

} // namespace

MapFormat::TextureInfo LayTexture(const SourceSide& side, const Polygon& shape, Vector3 origin) {
    // As somebody in front of the side sees it: s grows to the right, t downward.
    Vector3 normal = side.plane.normal;
    bool isLevel = std::fabs(normal.z) > 0.999f;
    Vector3 right = isLevel ? Vector3{1, 0, 0} : Normalized(Cross({0, 0, 1}, normal));
    Vector3 down = -Cross(normal, right);

    const SideLook& look = side.look;
    auto lay = [&](Vector3 direction, float shift) {
        if (look.fits) return Fit(shape, direction);
        return Axis{direction / look.scale, shift + Dot(origin, direction) / look.scale};
    };
    Axis s = lay(right, look.shift.x), t = lay(down, look.shift.y);
    MapFormat::TextureInfo textureInfo{.sAxis = ToPoint(s.direction),
                                       .sOffset = s.offset,
                                       .tAxis = ToPoint(t.direction),
                                       .tOffset = t.offset,
                                       .flags = static_cast<uint32_t>(look.flags),
                                       .value = look.value,
                                       .name = {},
                                       .next = -1};
    std::copy_n(look.texture.begin(), std::min(look.texture.size(), textureInfo.name.size()), textureInfo.name.begin());
    return textureInfo;
}
