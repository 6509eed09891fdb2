#include "assets/map/MapData.h"
#include "assets/map/MapFile.h"
#include "assets/map/MapReader.h"
#include "engine/drawing/Texture2D.h"
#include "engine/Resources.h"
#include "foundation/Log.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <functional>
#include <optional>
#include <span>
#include <string>
#include <vector>

// Where the light samples of each face lie in the one light image of a level: in blocks, one beside the other for each
// style of the face, with a border of a texel around each.

namespace {

constexpr int32_t LargestBlock = 17; // samples each way
constexpr float SampleDistance = 16; // in texture units

// What a face covers of its texture, in samples.
struct SampleRange {
    Vector2Int first, last;
};

std::optional<SampleRange> SamplesOf(const MapData& map, const MapFace& face) {
    const MapTextureInfo& texture = map.textureInfos[face.textureInfo];
    constexpr float far = 999999;
    Vector2 low{far, far};
    Vector2 high{-far, -far};
    for (int32_t i = 0; i < face.edgeCount; ++i) {
        Vector3 corner = map.CornerOf(face, i);
        float s = Dot(corner, texture.sAxis) + texture.sOffset;
        float t = Dot(corner, texture.tAxis) + texture.tOffset;
        if (!(std::fabs(s) < far && std::fabs(t) < far)) return std::nullopt; // no place for samples out there
        low = {std::min(low.x, s), std::min(low.y, t)};
        high = {std::max(high.x, s), std::max(high.y, t)};
    }
    return SampleRange{{static_cast<int32_t>(std::floor(low.x / SampleDistance)),
                        static_cast<int32_t>(std::floor(low.y / SampleDistance))},
                       {static_cast<int32_t>(std::ceil(high.x / SampleDistance)),
                        static_cast<int32_t>(std::ceil(high.y / SampleDistance))}};
}

bool IsLit(const MapFace& face) {
    return face.lightImageOffset != 0 || face.lightStyles[0] != 0 || face.lightStyles[1] != 0;
}

int32_t StyleCount(const MapFace& face) {
    constexpr uint8_t none = 255;
    return static_cast<int32_t>(std::ranges::find(face.lightStyles, none) - face.lightStyles.begin());
}

bool IsTooLarge(const MapFace& face) {
    return face.lightImageSize.x > LargestBlock || face.lightImageSize.y > LargestBlock;
}

// Of one of its blocks, with the border.
Vector2Int BlockSize(const MapFace& face) {
    return IsTooLarge(face) ? Vector2Int{LargestBlock + 2, LargestBlock + 2}
                            : Vector2Int{face.lightImageSize.x + 2, face.lightImageSize.y + 2};
}

// In rows, the highest blocks first, so that little of the image stays empty.
void LayOutAtlas(MapData& map) {
    std::vector<MapFace*> lit;
    int32_t width = 1;
    int64_t area = 0;
    for (MapFace& face : map.faces) {
        if (!face.isLit) continue;
        lit.push_back(&face);
        const Vector2Int block = BlockSize(face);
        width = std::max(width, block.x * StyleCount(face));
        area += int64_t{block.x} * block.y * StyleCount(face);
    }
    width = std::max(width, static_cast<int32_t>(std::ceil(std::sqrt(static_cast<double>(area)))));
    std::ranges::stable_sort(lit, std::greater{}, [](const MapFace* face) { return BlockSize(*face).y; });
    Vector2Int place;
    int32_t rowEnd = 1;
    for (MapFace* face : lit) {
        const Vector2Int block = BlockSize(*face);
        if (place.x + block.x * StyleCount(*face) > width) place = {0, rowEnd};
        if (place.x == 0) rowEnd = place.y + block.y;
        face->lightCorner = {place.x + 1, place.y + 1};
        face->lightStep = block.x;
        place.x += block.x * StyleCount(*face);
    }
    map.atlasSize = {width, rowEnd};
}

// Of one style of a face; empty when the map doesn't hold them all.
std::span<const std::byte> SamplesOfStyle(const MapData& map, const MapFace& face, int32_t style) {
    const size_t length = static_cast<size_t>(face.lightImageSize.x) * face.lightImageSize.y * 3;
    const size_t end = (style + 1) * length;
    if (style >= StyleCount(face) || face.lightImageOffset < 0 || face.lightImageOffset + end > map.lightSamples.size())
        return {};
    return std::span(map.lightSamples).subspan(face.lightImageOffset + style * length, length);
}

void PaintLight(const MapData& map, const MapFace& face, int32_t style, std::vector<uint8_t>& texels) {
    const auto texelOf = [&](int32_t x, int32_t y) {
        const int32_t column = face.lightCorner.x + style * face.lightStep + x, row = face.lightCorner.y + y;
        return &texels[(static_cast<size_t>(row) * map.atlasSize.x + column) * 4];
    };
    if (IsTooLarge(face)) { // it shall catch the eye
        constexpr uint8_t colours[4][3] = {{255, 0, 0}, {0, 255, 0}, {0, 0, 255}, {255, 0, 255}};
        for (int32_t y = 0; y < LargestBlock; ++y)
            for (int32_t x = 0; x < LargestBlock; ++x)
                std::memcpy(texelOf(x, y), colours[style], 3);
        return;
    }
    const auto samples = SamplesOfStyle(map, face, style);
    if (samples.empty()) return;
    // Smoothing may reach a texel beyond the block, never a neighbour's samples.
    const Vector2Int size = face.lightImageSize;
    for (int32_t y = -1; y <= size.y; ++y)
        for (int32_t x = -1; x <= size.x; ++x) {
            const size_t sample =
                static_cast<size_t>(std::clamp(y, 0, size.y - 1)) * size.x + std::clamp(x, 0, size.x - 1);
            std::memcpy(texelOf(x, y), &samples[sample * 3], 3);
        }
}

// Four bytes a texel. The file has all samples; memory has those of floors.
std::vector<uint8_t> PaintAtlas(const std::string& path, Vector2Int size) {
    std::vector<uint8_t> texels(static_cast<size_t>(size.x) * size.y * 4);
    try {
        const auto bytes = engine::Resources::ReadFile(path);
        if (!bytes) throw DamagedFile("it is gone");
        MapData map;
        MapReader::Read(*bytes, map);
        if (map.atlasSize != size) throw DamagedFile("it has changed");
        for (const MapFace& face : map.faces)
            for (int32_t style = 0; face.isLit && style < StyleCount(face); ++style)
                PaintLight(map, face, style, texels);
    } catch (const std::exception& error) {
        LogError("{} has no light: {}", path, error.what());
    }
    return texels;
}

} // namespace

void MapReader::SetUpFaceExtents(const MapFile&, MapData& map) {
    for (MapFace& face : map.faces) {
        if (!IsLit(face)) continue;
        auto samples = SamplesOf(map, face);
        if (!samples) continue;
        auto [first, last] = *samples;
        constexpr auto distance = static_cast<int32_t>(SampleDistance);
        face.isLit = true;
        face.textureMins = {first.x * distance, first.y * distance};
        face.lightImageSize = {last.x - first.x + 1, last.y - first.y + 1};
    }
    LayOutAtlas(map);
}

// Walls are lit by the light image alone; on floors the game looks up how bright it is where somebody stands.
void MapReader::KeepFloorLight(MapData& map) {
    std::vector<std::byte> kept;
    for (MapFace& face : map.faces) {
        if (!face.isLit) continue;
        const bool isFloor = map.NormalOf(face).z >= MapData::SteepestLitFloor;
        const auto samples = isFloor ? SamplesOfStyle(map, face, 0) : std::span<const std::byte>{};
        face.lightImageOffset = samples.empty() ? -1 : static_cast<int32_t>(kept.size());
        kept.insert(kept.end(), samples.begin(), samples.end());
    }
    kept.shrink_to_fit();
    map.lightSamples = std::move(kept);
}

std::shared_ptr<engine::Texture2D> MapReader::LightImage(const MapData& map, const std::string& mapName) {
    if (map.lightSamples.empty()) return nullptr;
    return engine::Texture2D::MakeLater(
        map.atlasSize.x, map.atlasSize.y,
        [path = "maps/" + mapName + ".bytes", size = map.atlasSize] { return PaintAtlas(path, size); });
}
