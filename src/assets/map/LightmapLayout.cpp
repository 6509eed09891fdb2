#include "assets/map/MapData.h"
#include "assets/map/MapFile.h"
#include "assets/map/MapReader.h"
#include "engine/drawing/Texture2D.h"
#include "engine/Resources.h"
#include "foundation/Log.h"

#include <algorithm>
#include <bit>
#include <cstring>
#include <optional>
#include <span>
#include <string>

// Where the light samples of each face lie in the one light image of a level: in square cells, with a border of a texel
// around each block of samples.

namespace {

constexpr int32_t CellSize = MapData::LightCellSize;
constexpr int32_t LargestBlock = CellSize - 2;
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

int32_t RoundUpToPowerOfTwo(int32_t n) {
    return static_cast<int32_t>(std::bit_ceil(static_cast<uint32_t>(n)));
}

void LayOutAtlas(MapData& map) {
    int32_t count = std::max(map.litFaceCount, 1);
    auto squareSide = static_cast<int32_t>(std::ceil(std::sqrt(static_cast<float>(count))));
    int32_t width = RoundUpToPowerOfTwo(squareSide * CellSize);
    int32_t cellsPerRow = width / CellSize;
    int32_t rows = (count + cellsPerRow - 1) / cellsPerRow;
    int32_t height = RoundUpToPowerOfTwo(rows * CellSize);
    map.atlasSize = {width, height};
    map.atlasCells = {width / CellSize, height / CellSize};
    map.texelScale = {1.0f / static_cast<float>(width), -1.0f / static_cast<float>(height)};
}

// What the light images need to know about a face that has samples.
struct LitFace {
    int32_t face, litIndex, offset; // of its samples
    Vector2Int size;
    std::array<uint8_t, 4> styles;
};

std::vector<LitFace> LitFacesOf(const MapData& map) {
    std::vector<LitFace> lit;
    for (size_t i = 0; i < map.faces.size(); ++i) {
        const MapFace& face = map.faces[i];
        if (face.litIndex != -1)
            lit.push_back(
                {static_cast<int32_t>(i), face.litIndex, face.lightImageOffset, face.lightImageSize, face.lightStyles});
    }
    return lit;
}

bool UsesSlot(const LitFace& face, size_t slot) {
    constexpr uint8_t none = 255;
    return std::find(face.styles.begin(), face.styles.begin() + slot + 1, none) == face.styles.begin() + slot + 1;
}

// The samples of one style slot of a face; empty when it doesn't use the slot or the map doesn't hold them all.
std::span<const std::byte> SamplesOfSlot(std::span<const std::byte> samples, const LitFace& face, size_t slot) {
    const size_t length = static_cast<size_t>(face.size.x) * face.size.y * 3, end = (slot + 1) * length;
    if (!UsesSlot(face, slot) || face.offset < 0 || face.offset + end > samples.size()) return {};
    return samples.subspan(face.offset + slot * length, length);
}

// The light image of one style slot, four bytes a texel, its lowest row first.
class AtlasLayer {
public:
    AtlasLayer(Vector2Int size, int32_t cellsPerRow)
        : size(size), cellsPerRow(cellsPerRow), texels(static_cast<size_t>(size.x) * size.y * 4) {}

    void Paint(std::span<const LitFace> faces, std::span<const std::byte> samples, size_t slot) {
        for (const LitFace& face : faces) {
            if (face.size.x > LargestBlock || face.size.y > LargestBlock) Mark(face, slot);
            else if (auto own = SamplesOfSlot(samples, face, slot); !own.empty()) Place(face, own);
        }
    }

    std::vector<uint8_t> TakeTexels() { return std::move(texels); }

private:
    void Place(const LitFace& face, std::span<const std::byte> samples) {
        // Smoothing may reach a texel beyond the block, never a neighbour's samples.
        for (int32_t y = -1; y <= face.size.y; ++y) {
            for (int32_t x = -1; x <= face.size.x; ++x) {
                const size_t sample = static_cast<size_t>(std::clamp(y, 0, face.size.y - 1)) * face.size.x +
                                      std::clamp(x, 0, face.size.x - 1);
                std::memcpy(TexelOf(face, x, y), &samples[sample * 3], 3);
            }
        }
    }

    // For faces with more samples than a cell holds, so that they catch the eye.
    void Mark(const LitFace& face, size_t slot) {
        constexpr uint8_t colours[4][3] = {{255, 0, 0}, {0, 255, 0}, {0, 0, 255}, {255, 0, 255}};
        for (int32_t y = 0; y < LargestBlock; ++y)
            for (int32_t x = 0; x < LargestBlock; ++x)
                std::memcpy(TexelOf(face, x, y), colours[slot], 3);
    }

    uint8_t* TexelOf(const LitFace& face, int32_t x, int32_t y) {
        const int32_t column = face.litIndex % cellsPerRow * CellSize + 1 + x;
        const int32_t row = size.y - 1 - (face.litIndex / cellsPerRow * CellSize + 1 + y);
        return &texels[(static_cast<size_t>(row) * size.x + column) * 4];
    }

    Vector2Int size;
    int32_t cellsPerRow;
    std::vector<uint8_t> texels;
};

// The light of the level that is shown. Its file has all samples, and is read only when somebody draws them.
class LevelLight {
public:
    LevelLight(const MapData& map, std::string path)
        : path(std::move(path)), size(map.atlasSize), cellsPerRow(map.atlasCells.x), faces(LitFacesOf(map)) {}

    bool Uses(size_t slot) const {
        return std::ranges::any_of(faces, [slot](const LitFace& face) { return UsesSlot(face, slot); });
    }

    std::vector<uint8_t> Paint(size_t slot) {
        AtlasLayer layer(size, cellsPerRow);
        try {
            const auto bytes = engine::Resources::ReadFile(path);
            if (!bytes) throw DamagedFile("it is gone");
            const MapFile file(*bytes);
            const auto records = file.Records<MapFormat::Face>(MapFormat::Faces);
            for (LitFace& face : faces)
                face.offset = records.at(face.face).lightOffset;
            layer.Paint(faces, file.Bytes(MapFormat::Lighting), slot);
        } catch (const std::exception& error) {
            LogError("{} has no light: {}", path, error.what());
        }
        return layer.TakeTexels();
    }

private:
    std::string path;
    Vector2Int size;
    int32_t cellsPerRow;
    std::vector<LitFace> faces;
};

} // namespace

void MapReader::SetUpFaceExtents(const MapFile&, MapData& map) {
    for (size_t i = 0; i < map.faces.size(); ++i) {
        MapFace& face = map.faces[i];
        face.litIndex = -1;
        if (!IsLit(face)) continue;
        auto samples = SamplesOf(map, face);
        if (!samples) continue;
        auto [first, last] = *samples;
        constexpr auto distance = static_cast<int32_t>(SampleDistance);
        face.litIndex = map.litFaceCount++;
        face.textureMins = {first.x * distance, first.y * distance};
        face.lightImageSize = {last.x - first.x + 1, last.y - first.y + 1};
    }
    LayOutAtlas(map);
}

// Walls are lit by the light images alone; on floors the game looks up how bright it is where somebody stands.
void MapReader::KeepFloorLight(MapData& map) {
    std::vector<std::byte> kept;
    for (const LitFace& lit : LitFacesOf(map)) {
        MapFace& face = map.faces[lit.face];
        const float rise = map.planes[face.planeIndex].normal.z * (face.side ? -1.0f : 1.0f);
        const bool isFloor = rise >= MapData::SteepestLitFloor;
        const auto samples = isFloor ? SamplesOfSlot(map.lightSamples, lit, 0) : std::span<const std::byte>{};
        face.lightImageOffset = samples.empty() ? -1 : static_cast<int32_t>(kept.size());
        kept.insert(kept.end(), samples.begin(), samples.end());
    }
    kept.shrink_to_fit();
    map.lightSamples = std::move(kept);
}

std::array<std::shared_ptr<engine::Texture2D>, 4> MapReader::LightImages(const MapData& map,
                                                                         const std::string& mapName) {
    constexpr uint8_t black[4] = {};
    std::array<std::shared_ptr<engine::Texture2D>, 4> images;
    if (map.lightSamples.empty()) return images;
    const auto light = std::make_shared<LevelLight>(map, "maps/" + mapName + ".bytes");
    for (size_t slot = 0; slot < images.size(); ++slot) {
        if (light->Uses(slot)) {
            images[slot] = engine::Texture2D::MakeLater(map.atlasSize.x, map.atlasSize.y,
                                                        [light, slot] { return light->Paint(slot); });
        } else {
            images[slot] = std::make_shared<engine::Texture2D>(1, 1, engine::TextureFormat::RGBA32);
            images[slot]->SetPixelData(black);
        }
    }
    return images;
}
