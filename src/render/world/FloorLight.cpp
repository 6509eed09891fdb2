/*
 * Finds the first lit floor straight below a place by walking down the map's tree, and works out
 * where the place falls on that floor's light image. LightBelow blends the samples around that
 * point, FloorBelow takes only the floor's texture name, and LightAround repeats LightBelow beside
 * the place. Heights run along z, and nothing is kept between calls.
 */
#include "render/world/FloorLight.h"

#include "assets/map/MapData.h"
#include "foundation/GameMath.h"
#include "world/lights/Lighting.h"

#include <algorithm>
#include <cmath>
#include <optional>

namespace {

constexpr float UnitsPerSample = 16;

// A floor below or above a place, and where its light sample lies.
struct Floor {
    const MapFace* face = nullptr;
    float height = 0;
    Vector2 sample;
};

// Drops the place along z onto the face's plane. The bounds of the light image decide whether the
// place counts as over the face.
std::optional<Floor> FloorAt(const MapData& map, const MapFace& face, Vector3 place) {
    if (!face.isLit || map.NormalOf(face).z < MapData::SteepestLitFloor) return {};
    const MapPlane& plane = map.planes[face.planeIndex];
    // Solves the plane's equation for z: with normal (0.6, 0, 0.8), distance 80 and x = 40 the
    // height is (80 - 24) / 0.8 = 70.
    place.z = (plane.distance - plane.normal.x * place.x - plane.normal.y * place.y) / plane.normal.z;
    const MapTextureInfo& info = map.textureInfos[face.textureInfo];
    const float s = Dot(place, info.sAxis) + info.sOffset - static_cast<float>(face.textureMins.x);
    const float t = Dot(place, info.tAxis) + info.tOffset - static_cast<float>(face.textureMins.y);
    const Vector2 sample{s / UnitsPerSample, t / UnitsPerSample};
    // The last sample is the limit, not one past it: 5 samples reach from 0 to 4, which is 64
    // units.
    const auto isWithin = [](float at, int32_t size) { return at >= 0 && at <= static_cast<float>(size - 1); };
    if (!isWithin(sample.x, face.lightImageSize.x) || !isWithin(sample.y, face.lightImageSize.y)) return {};
    return Floor{&face, place.z, sample};
}

// The highest one in a leaf of the map's tree that a way down through it meets.
std::optional<Floor> FloorInLeaf(const MapData& map, const MapLeafView& leaf, Vector3 top, float bottom) {
    constexpr float margin = 0.5f; // floors lie on the leaf's own border
    std::optional<Floor> highest;
    // The way down is vertical, so x and y of its top serve for every face, and only the heights
    // need comparing.
    for (int32_t i = 0; i < leaf.leafFaceCount; ++i) {
        const auto floor = FloorAt(map, map.faces[map.leafFaces[leaf.firstLeafFace + i]], top);
        const bool isMet = floor && floor->height <= top.z + margin && floor->height >= bottom - margin;
        if (isMet && (!highest || floor->height > highest->height)) highest = floor;
    }
    return highest;
}

// The first one on the way straight down from one place to another, below a node of the tree.
std::optional<Floor> FloorOnWay(const MapData& map, int32_t number, Vector3 top, Vector3 bottom) {
    // Numbers from 0 up are nodes; negative ones are leaves, so -1 is leaf 0 and -3 is leaf 2.
    while (number >= 0) {
        const MapNode& node = map.nodes[number];
        const float above = Dot(top, node.plane->normal) - node.plane->distance,
                    below = Dot(bottom, node.plane->normal) - node.plane->distance;
        const int side = above > 0 ? 0 : 1;
        if ((below > 0) == (above > 0)) {
            number = node.children[side];
            continue;
        }
        // The two distances lie on different sides of zero here, so the divisor can't be 0. With
        // 30 above and -10 below, the border is at 30 / 40 = 0.75 of the way.
        const Vector3 border = GameMath::LerpVector(top, bottom, above / (above - below));
        // The upper part has to be searched first, as its floors hide those further down. The loop
        // then goes on with the lower part from the border.
        if (const auto floor = FloorOnWay(map, node.children[side], top, border)) return floor;
        number = node.children[1 - side];
        top = border;
    }
    return FloorInLeaf(map, map.leafViews[-1 - number], top, bottom.z);
}

std::optional<Floor> FindFloor(const MapData& map, Vector3 place, float depth) {
    constexpr Vector3 sunkIn{0, 0, 8}; // some things stand a little in the floor
    // Only the tree of the first model is walked, so floors that belong to other models aren't
    // found.
    return FloorOnWay(map, map.models[0].headNode, place + sunkIn, place - Vector3{0, 0, depth});
}

Vector3 LightSample(const MapData& map, const MapFace& face, int x, int y) {
    // A byte of 128 counts as 1, so samples can reach almost 2.
    constexpr float fullLight = 128;
    const Vector2Int size = face.lightImageSize;
    // LightBelow also asks for the neighbours to the right and below. At the last column or row
    // these don't exist, and the edge sample is taken again.
    const int sample = std::min(y, size.y - 1) * size.x + std::min(x, size.x - 1);
    const size_t at = static_cast<size_t>(face.lightImageOffset) + static_cast<size_t>(sample) * 3;
    // A negative offset or one that runs past the samples gives black.
    if (face.lightImageOffset < 0 || at + 3 > map.lightSamples.size()) return {};
    const auto channel = [&](size_t i) { return static_cast<float>(map.lightSamples[at + i]) / fullLight; };
    return {channel(0), channel(1), channel(2)};
}

} // namespace

Vector4 LightBelow(const MapData& map, Vector3 place) {
    constexpr float deepest = 1000; // below what hangs or flies
    const std::optional<Floor> floor = FindFloor(map, place, deepest);
    if (!floor) return {};
    const Vector2 sample = floor->sample;
    // FloorAt lets no negative sample through, so cutting off the fraction is the same as rounding
    // down.
    const auto x = static_cast<int>(sample.x), y = static_cast<int>(sample.y);
    const float right = sample.x - std::floor(sample.x), down = sample.y - std::floor(sample.y);
    const auto texel = [&](int dx, int dy) { return LightSample(map, *floor->face, x + dx, y + dy); };
    const Vector3 light = GameMath::LerpVector(GameMath::LerpVector(texel(0, 0), texel(1, 0), right),
                                               GameMath::LerpVector(texel(0, 1), texel(1, 1), right), down);
    // Only the face's first light style counts. Its current value scales the blended light.
    const float strength = Lights().GetStyleValue(floor->face->lightStyles[0]);
    return {light.x * strength, light.y * strength, light.z * strength, 0};
}

std::string_view FloorBelow(const MapData& map, Vector3 place, float depth) {
    const std::optional<Floor> floor = FindFloor(map, place, depth);
    return floor ? std::string_view(map.textureInfos[floor->face->textureInfo].name) : std::string_view();
}

Vector4 LightAround(const MapData& map, Vector3 place) {
    constexpr float aside = 48;
    Vector4 strongest;
    for (const Vector3 way : {Vector3{aside, 0, 0}, {-aside, 0, 0}, {0, aside, 0}, {0, -aside, 0}}) {
        const Vector4 light = LightBelow(map, place + way);
        // Compared by the sum of the channels: (0.5, 0.5, 0.5) wins over (1, 0, 0).
        if (light.x + light.y + light.z > strongest.x + strongest.y + strongest.z) strongest = light;
    }
    return strongest;
}
