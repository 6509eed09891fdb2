/*
 * Packs quads into one indexed mesh of bare positions. Each quad takes four vertices and two
 * triangles that share its diagonal: the second quad gets indices 4, 5, 6, 6, 5, 7.
 */
#include "render/world/ExtraQuadMesh.h"

#include <vector>

ExtraQuadMesh::ExtraQuadMesh(std::span<const Quad> quads) {
    constexpr engine::VertexAttributeDescriptor layout[] = {{engine::VertexAttribute::Position, {}, 3}};
    std::vector<int32_t> indices;
    for (int32_t first = 0; first < static_cast<int32_t>(quads.size()) * 4; first += 4)
        for (int32_t corner : {0, 1, 2, 2, 1, 3})
            indices.push_back(first + corner);
    mesh.SetVertexBufferParams(static_cast<int>(quads.size()) * 4, layout);
    mesh.SetVertexBufferData(quads);
    mesh.SetIndices(indices);
}
