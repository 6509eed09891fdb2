/*
 * Joins the separate lumps into one file image. Room for the header is reserved first, then each
 * lump is appended while its offset and length are noted, and the finished header is copied over
 * the reserved bytes last.
 */
#include "mapcompiler/MapLumps.h"

#include <span>

std::vector<std::byte> MapLumps::ToFile() const {
    using namespace MapFormat;
    Header header{.magic = Magic, .version = Version, .lumps = {}};
    std::vector<std::byte> file(sizeof(Header));
    auto add = [&](LumpIndex index, const auto& records) {
        auto bytes = std::as_bytes(std::span(records));
        header.lumps[index] = {static_cast<int32_t>(file.size()), static_cast<int32_t>(bytes.size())};
        file.insert(file.end(), bytes.begin(), bytes.end());
        // Rounds the size up to a multiple of four for the next lump: 13 bytes become 16. The
        // length noted above leaves the padding out.
        file.resize((file.size() + 3) & ~size_t{3});
    };
    add(EntityText, entityText);
    add(Planes, planes);
    add(Vertices, vertices);
    add(Visibility, visibility);
    add(Nodes, nodes);
    add(TextureInfos, textureInfos);
    add(Faces, faces);
    add(Leaves, leaves);
    add(LeafFaces, leafFaces);
    add(LeafBrushes, leafBrushes);
    add(Edges, edges);
    add(SurfaceEdges, surfaceEdges);
    add(Models, models);
    add(Brushes, brushes);
    add(BrushSides, brushSides);
    add(Areas, areas);
    add(AreaPortals, areaPortals);
    add(Lighting, lighting);
    auto bytes = std::as_bytes(std::span(&header, 1));
    std::copy(bytes.begin(), bytes.end(), file.begin());
    return file;
}
