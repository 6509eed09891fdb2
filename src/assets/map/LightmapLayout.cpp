#include "assets/map/MapData.h"
#include "assets/map/MapReader.h"
#include "foundation/Log.h"

#include <algorithm>
#include <bit>
#include <fstream>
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

Vector3 CornerOf(const MapData& map, const MapFace& face, int32_t corner) {
    int32_t edge = map.surfaceEdges[face.firstSurfaceEdge + corner];
    return map.vertices[edge >= 0 ? map.edges[edge].firstVertex : map.edges[-edge].secondVertex];
}

std::optional<SampleRange> SamplesOf(const MapData& map, const MapFace& face) {
    const MapTexInfo& texture = map.texInfos[face.textureInfo];
    constexpr float far = 999999;
    Vector2 low{far, far};
    Vector2 high{-far, -far};
    for (int32_t i = 0; i < face.edgeCount; ++i) {
        Vector3 corner = CornerOf(map, face, i);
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
    return face.lightmapOffset != 0 || face.lightStyles[0] != 0 || face.lightStyles[1] != 0;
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

struct Texel {
    uint8_t red = 0, green = 0, blue = 0;
};

// The light image of one style slot.
class AtlasLayer {
public:
    explicit AtlasLayer(const MapData& map)
        : size(map.atlasSize), cellsPerRow(map.atlasCells.x), texels(static_cast<size_t>(size.x) * size.y) {}

    void Place(const MapFace& face, std::span<const std::byte> samples) {
        Vector2Int block = face.lightmapSize;
        Vector2Int origin = OriginOf(face);
        // Smoothing may reach a texel beyond the block, never a neighbour's samples.
        for (int32_t y = -1; y <= block.y; ++y) {
            for (int32_t x = -1; x <= block.x; ++x) {
                size_t sample =
                    static_cast<size_t>(std::clamp(y, 0, block.y - 1)) * block.x + std::clamp(x, 0, block.x - 1);
                At(origin.x + x, origin.y + y) = {static_cast<uint8_t>(samples[sample * 3]),
                                                  static_cast<uint8_t>(samples[sample * 3 + 1]),
                                                  static_cast<uint8_t>(samples[sample * 3 + 2])};
            }
        }
        isUsed = true;
    }

    // For faces with more samples than a cell holds, so that they catch the eye.
    void Mark(const MapFace& face, Texel colour) {
        Vector2Int origin = OriginOf(face);
        for (int32_t y = 0; y < LargestBlock; ++y) {
            for (int32_t x = 0; x < LargestBlock; ++x)
                At(origin.x + x, origin.y + y) = colour;
        }
    }

    // An uncompressed TGA image, its bottom row first; of a layer that no face uses, a single black texel.
    void Write(const std::string& path) {
        Vector2Int written = isUsed ? size : Vector2Int{1, 1};
        std::array<uint8_t, 18> header{};
        header[2] = 2;
        header[12] = static_cast<uint8_t>(written.x);
        header[13] = static_cast<uint8_t>(written.x >> 8);
        header[14] = static_cast<uint8_t>(written.y);
        header[15] = static_cast<uint8_t>(written.y >> 8);
        header[16] = 24;
        std::string bytes(header.begin(), header.end());
        for (int32_t y = written.y - 1; y >= 0; --y) {
            for (int32_t x = 0; x < written.x; ++x) {
                Texel texel = isUsed ? At(x, y) : Texel{};
                for (uint8_t channel : {texel.blue, texel.green, texel.red})
                    bytes += static_cast<char>(channel);
            }
        }
        std::ofstream file(path, std::ios::binary);
        file.write(bytes.data(), static_cast<std::streamsize>(bytes.size()));
        if (!file.flush()) LogError("the light image {} can't be written", path);
    }

private:
    Texel& At(int32_t x, int32_t y) { return texels[static_cast<size_t>(y) * size.x + x]; }
    Vector2Int OriginOf(const MapFace& face) const {
        return {face.litIndex % cellsPerRow * CellSize + 1, face.litIndex / cellsPerRow * CellSize + 1};
    }

    Vector2Int size;
    int32_t cellsPerRow;
    std::vector<Texel> texels;
    bool isUsed = false;
};

// The samples of one style slot of a face; empty when it doesn't use the slot or the map doesn't hold them all.
std::span<const std::byte> SamplesOfSlot(const MapData& map, const MapFace& face, size_t slot) {
    constexpr uint8_t none = 255;
    if (std::count(face.lightStyles.begin(), face.lightStyles.begin() + slot + 1, none) > 0) return {};
    size_t length = static_cast<size_t>(face.lightmapSize.x) * face.lightmapSize.y * 3;
    size_t end = (slot + 1) * length;
    if (face.lightmapOffset < 0 || face.lightmapOffset + end > map.lightSamples.size()) return {};
    return std::span(map.lightSamples).subspan(face.lightmapOffset + slot * length, length);
}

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
        face.extents = {(last.x - first.x) * distance, (last.y - first.y) * distance};
        face.lightmapSize = {last.x - first.x + 1, last.y - first.y + 1};
    }
    LayOutAtlas(map);
}

// Walls are lit by the light images alone; on floors the game looks up how bright it is where somebody stands.
void MapReader::KeepFloorLight(MapData& map) {
    std::vector<std::byte> kept;
    for (MapFace& face : map.faces) {
        const float rise = map.planes[face.planeIndex].normal.z * (face.side ? -1.0f : 1.0f);
        const bool isFloor = face.litIndex >= 0 && rise >= MapData::SteepestLitFloor;
        const auto samples = isFloor ? SamplesOfSlot(map, face, 0) : std::span<const std::byte>{};
        face.lightmapOffset = samples.empty() ? -1 : static_cast<int32_t>(kept.size());
        kept.insert(kept.end(), samples.begin(), samples.end());
    }
    kept.shrink_to_fit();
    map.lightSamples = std::move(kept);
}

void MapReader::ExportLightmapAtlas(const MapData& map, const std::string& basePath) {
    constexpr std::array<Texel, 4> tooLarge{{{255, 0, 0}, {0, 255, 0}, {0, 0, 255}, {255, 0, 255}}};
    for (size_t slot = 0; slot < tooLarge.size(); ++slot) {
        AtlasLayer layer(map);
        for (const MapFace& face : map.faces) {
            if (face.litIndex == -1) continue;
            if (face.lightmapSize.x > LargestBlock || face.lightmapSize.y > LargestBlock) {
                layer.Mark(face, tooLarge[slot]);
            } else if (auto samples = SamplesOfSlot(map, face, slot); !samples.empty()) {
                layer.Place(face, samples);
            }
        }
        layer.Write(basePath + std::to_string(slot) + ".tga");
    }
}
