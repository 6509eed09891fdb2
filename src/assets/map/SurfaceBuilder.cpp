/*
 * Walks the tree below a node, sorts its drawn faces by flags and picture into batches, and
 * appends their corners and triangles to the arrays of those batches. The constructor does the
 * whole walk and uploads the ordered batch at once, while plain and cutout ones wait until
 * TakeBatches and TakeCutoutBatches upload and empty them. Along the way the faces themselves are
 * changed: they learn their flags, their mesh and where their triangles begin in it.
 */
#include "assets/map/SurfaceBuilder.h"

#include "assets/map/MapData.h"
#include "assets/map/MapFormat.h"
#include "assets/map/SurfaceBatchMesh.h"
#include "assets/TextureManager.h"
#include "assets/TextureSet.h"
#include "engine/drawing/Mesh.h"

#include <algorithm>

using engine::VertexAttribute;
using engine::VertexAttributeFormat;

namespace {

// In the engine's axes. A vector of three has room for one number more.
struct SurfaceVertex {
    Vector4 position;              // and u
    Vector4 normal;                // and v
    float lightStep;               // in the light image, from one style to the next
    Vector4 light;                 // place in the light image, speed of the picture, glow
    std::array<uint8_t, 4> styles; // of the light
};

// One row for each field of SurfaceVertex, in the same order, so both must change together. The
// four style bytes travel as a single 32-bit number.
constexpr engine::VertexAttributeDescriptor SurfaceLayout[] = {
    {VertexAttribute::Position, {}, 4},
    {VertexAttribute::Normal, {}, 4},
    {VertexAttribute::TexCoord1, {}, 1},
    {VertexAttribute::TexCoord2, {}, 4},
    {VertexAttribute::TexCoord3, VertexAttributeFormat::UInt32, 1},
};

constexpr float BeltSpeed = 0.25f;
constexpr float SheetOfLeaves = -1; // in place of its glow

// Swaps y and z, since height is z in the map and y in the engine: (1, 2, 3) becomes (1, 3, 2).
Vector4 ToEngine(Vector3 v, float w) {
    return {v.x, v.z, v.y, w};
}

} // namespace

struct SurfaceBuilder::Batch {
    int32_t textureIndex;
    std::shared_ptr<SurfaceBatchMesh> result;
    std::vector<SurfaceVertex> vertices;
    std::vector<int32_t> indices;

    void Upload(engine::Mesh& mesh) const {
        mesh.Set(SurfaceLayout, vertices, indices);
        mesh.isHandedOverOnce = true;
    }
};

SurfaceBuilder::SurfaceBuilder(MapData& map, int32_t node) : map(map), done(map.faces.size()) {
    AddTree(node);
    for (const Batch& batch : ordered)
        batch.Upload(batch.result->mesh);
}
// Defined here because the vectors of Batch need the complete type to destroy their elements.
SurfaceBuilder::~SurfaceBuilder() = default;

void SurfaceBuilder::AddTree(int32_t node) {
    if (node >= 0) {
        for (int32_t child : map.nodes[node].children)
            AddTree(child);
        return;
    }
    // Undoes the numbering of leaves as children: -1 is leaf 0, -5 is leaf 4.
    const MapLeafView& leaf = map.leafViews[-1 - node];
    for (int32_t i = 0; i < leaf.leafFaceCount; ++i) {
        const int32_t face = map.leafFaces[leaf.firstLeafFace + i];
        if (!done[face]) AddFace(map.faces[face]);
        done[face] = true;
    }
}

void SurfaceBuilder::AddFace(MapFace& face) {
    const MapTextureInfo& info = map.textureInfos[face.textureInfo];
    face.flags = info.flags;
    // The flags are already set by now, so faces that are left out carry them too, but get no
    // batch and no triangles.
    if ((info.flags & SurfaceFlag::NeverDrawn) || info.textureIndex < 0) return;

    const bool isTranslucent = info.flags & SurfaceFlag::Translucent, hasWaves = info.flags & SurfaceFlag::Waves;
    if (isTranslucent || hasWaves) {
        // A translucent face with waves counts as translucent only.
        ++(isTranslucent ? translucentFaceCount : opaqueLiquidFaceCount);
        AddOrderedFace(face, info);
    } else {
        Batch& batch = FindBatch(info.flags & SurfaceFlag::Cutout ? cutouts : plain, info.textureIndex);
        // This plain pointer survives the growing and sorting of the batch list, because the
        // result lives on the heap. Whoever takes the batches has to keep them as long as the
        // faces are used.
        face.batch = batch.result.get();
        constexpr int32_t smooth =
            SurfaceFlag::Metal | SurfaceFlag::SheetMetal | SurfaceFlag::Grate | SurfaceFlag::Glass;
        if (info.flags & smooth) face.batch->isSmooth = true;
        AppendFace(face, info, batch);
    }
}

void SurfaceBuilder::AddOrderedFace(MapFace& face, const MapTextureInfo& info) {
    // The constant key puts all ordered faces into one batch, so each face has to remember its own
    // picture below.
    Batch& batch = FindBatch(ordered, 0);
    AppendFace(face, info, batch);
    face.textureIndex = info.textureIndex;
    // Points at the mesh but shares ownership of the whole result, so the faces keep it alive
    // after the builder is gone.
    face.orderedMesh = {batch.result, &batch.result->mesh};
}

// The returned reference holds only until the next batch is added to the same list, which may move
// the elements.
SurfaceBuilder::Batch& SurfaceBuilder::FindBatch(std::vector<Batch>& batches, int32_t textureIndex) {
    auto found = std::ranges::find(batches, textureIndex, &Batch::textureIndex);
    return found != batches.end()
               ? *found
               : batches.emplace_back(Batch{textureIndex, std::make_shared<SurfaceBatchMesh>(), {}, {}});
}

float SurfaceBuilder::SurfaceGlow(const MapTextureInfo& info, const TextureSet& textures) {
    // A positive strength glows on any surface. Otherwise the surface needs the Light flag, and
    // the negated strength is the upper limit: with -0.3, a value of 50 gives 0.3 and a value of
    // 20 gives 0.2.
    if (textures.glowStrength > 0) return textures.glowStrength;
    return info.flags & SurfaceFlag::Light ? std::min(static_cast<float>(info.value) / 100, -textures.glowStrength) : 0;
}

void SurfaceBuilder::AppendFace(MapFace& face, const MapTextureInfo& info, Batch& batch) const {
    constexpr float pictureSize = 256; // on the axes of the map, however many points a picture has
    constexpr float samplesPerUnit = 0.0625f, halfSample = 8;
    const TextureSet& textures = Textures().surfaceTextures.Get(info.textureIndex);
    const Vector2 texel{1 / static_cast<float>(map.atlasSize.x), 1 / static_cast<float>(map.atlasSize.y)};
    SurfaceVertex vertex;
    vertex.lightStep = static_cast<float>(face.lightStep) * texel.x;
    vertex.light.z = info.flags & SurfaceFlag::Flowing ? BeltSpeed : 0;
    const bool isPlant = (info.flags & SurfaceFlag::Cutout) && (info.flags & SurfaceFlag::Soil); // soil has no holes
    vertex.light.w = isPlant ? SheetOfLeaves : SurfaceGlow(info, textures);
    vertex.styles = face.isLit ? face.lightStyles : std::array<uint8_t, 4>{255, 255, 255, 255};

    // Taken before any index is appended, as MapFace::Triangles counts from here.
    face.firstIndex = static_cast<int32_t>(batch.indices.size());
    const auto first = static_cast<int32_t>(batch.vertices.size());
    for (int32_t i = 0; i < face.edgeCount; ++i) {
        const Vector3 place = map.CornerOf(face, i);
        const float s = Dot(place, info.sAxis) + info.sOffset, t = Dot(place, info.tAxis) + info.tOffset;
        vertex.position = ToEngine(place, s / pictureSize);
        vertex.normal = ToEngine(map.NormalOf(face), -t / pictureSize);
        if (face.isLit) {
            // The half sample aims at the middle of a sample: s at textureMins.x gives column 0.5,
            // and 16 units further gives 1.5.
            const float column = (s - static_cast<float>(face.textureMins.x) + halfSample) * samplesPerUnit;
            const float row = (t - static_cast<float>(face.textureMins.y) + halfSample) * samplesPerUnit;
            vertex.light.x = (column + static_cast<float>(face.lightCorner.x)) * texel.x;
            vertex.light.y = (row + static_cast<float>(face.lightCorner.y)) * texel.y;
        }
        batch.vertices.push_back(vertex);
        // Makes a fan around the first corner. Five corners from vertex 10 on give (10, 11, 12),
        // (10, 12, 13) and (10, 13, 14), the 3 * (edgeCount - 2) indices that Triangles expects.
        if (i >= 2) batch.indices.insert(batch.indices.end(), {first, first + i - 1, first + i});
    }
}

void SurfaceBuilder::BuildLevel(MapData& map) {
    SurfaceBuilder builder(map, map.models.front().headNode);
    map.surfaceBatches = builder.TakeBatches();
    map.cutoutBatches = builder.TakeCutoutBatches();
}

std::vector<std::shared_ptr<SurfaceBatchMesh>> SurfaceBuilder::Upload(std::vector<Batch>& batches) {
    // Batches of equal size keep the order in which the tree walk met them.
    std::ranges::stable_sort(batches, std::greater{}, [](const Batch& batch) { return batch.vertices.size(); });
    std::vector<std::shared_ptr<SurfaceBatchMesh>> meshes;
    for (const Batch& batch : batches) {
        batch.result->textureIndex = batch.textureIndex;
        batch.result->glows = Textures().surfaceTextures.Get(batch.textureIndex).glowStrength > 0;
        // Until something narrows it, the whole mesh counts as shown, in one piece.
        batch.result->shown = {{0, static_cast<int>(batch.indices.size())}};
        batch.Upload(batch.result->mesh);
        meshes.push_back(batch.result);
    }
    // Taking the same batches a second time therefore gives an empty list.
    batches.clear();
    return meshes;
}
