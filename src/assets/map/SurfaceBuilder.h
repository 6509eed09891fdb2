#pragma once

#include "foundation/Vector.h"

#include <cstdint>
#include <memory>
#include <vector>

class MapData;
struct MapFace;
struct MapTextureInfo;
struct SurfaceBatchMesh;
struct TextureSet;

// Turns all faces below a node of a map's tree into meshes. Plain ones become one mesh for each picture; liquids and
// translucent ones lie in one mesh together, since they are drawn in the order in which they stand.
class SurfaceBuilder {
public:
    SurfaceBuilder(MapData& map, int32_t node);
    ~SurfaceBuilder();

    // The meshes of the level itself. What moves in it has its own.
    static void BuildLevel(MapData& map);

    // Largest first. Pictures with holes are drawn by a pass of their own, so they come apart.
    std::vector<std::shared_ptr<SurfaceBatchMesh>> TakeBatches() { return Upload(plain); }
    std::vector<std::shared_ptr<SurfaceBatchMesh>> TakeCutoutBatches() { return Upload(cutouts); }

    int32_t TranslucentFaceCount() const { return translucentFaceCount; }
    int32_t OpaqueLiquidFaceCount() const { return opaqueLiquidFaceCount; }

    // How strongly the surface glows, 1 being full light.
    static float SurfaceGlow(const MapTextureInfo& info, const TextureSet& textures);

private:
    struct Batch;

    void AddTree(int32_t node);
    void AddFace(MapFace& face);
    void AddOrderedFace(MapFace& face, const MapTextureInfo& info);
    void AppendFace(MapFace& face, const MapTextureInfo& info, Batch& batch) const;
    static Batch& FindBatch(std::vector<Batch>& batches, int32_t textureIndex);
    static std::vector<std::shared_ptr<SurfaceBatchMesh>> Upload(std::vector<Batch>& batches);

    MapData& map;
    std::vector<bool> done; // faces; several leaves may list the same one
    std::vector<Batch> plain, cutouts;
    std::vector<Batch> ordered; // at most one
    int32_t translucentFaceCount = 0, opaqueLiquidFaceCount = 0;
};
