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

// Turns faces of a map into meshes. Plain ones become one mesh for each picture; liquids and translucent ones get a
// mesh of their own, since they are drawn one by one.
class SurfaceBuilder {
public:
    explicit SurfaceBuilder(MapData& map);
    ~SurfaceBuilder();

    // All faces below a node of the map's tree, or in one of its leaves.
    void AddTree(int32_t node);

    // Largest first. Pictures with holes are drawn by a pass of their own, so they come apart.
    std::vector<std::shared_ptr<SurfaceBatchMesh>> TakeBatches() { return Upload(plain); }
    std::vector<std::shared_ptr<SurfaceBatchMesh>> TakeCutoutBatches() { return Upload(cutouts); }

    int32_t TranslucentFaceCount() const { return translucentFaceCount; }
    int32_t OpaqueLiquidFaceCount() const { return opaqueLiquidFaceCount; }

    // How strongly the surface glows, 1 being full light.
    static float SurfaceGlow(const MapTextureInfo& info, const TextureSet& textures);

private:
    struct Batch;

    void AddFace(MapFace& face);
    void BuildSurfaceMesh(MapFace& face, const MapTextureInfo& info);
    void AppendFace(const MapFace& face, const MapTextureInfo& info, Batch& batch) const;
    static Batch& FindBatch(std::vector<Batch>& batches, int32_t textureIndex);
    static std::vector<std::shared_ptr<SurfaceBatchMesh>> Upload(std::vector<Batch>& batches);

    MapData& map;
    std::vector<bool> done; // faces; several leaves may list the same one
    std::vector<Batch> plain, cutouts;
    int32_t translucentFaceCount = 0, opaqueLiquidFaceCount = 0;
};
