/*
 * Turns planes, brushes and faces into the flat lists of a map file, whose records name each other
 * by index. Texture records, corners and edges are looked up before they are added, so faces can
 * share them. Indices are narrowed to 16 bits as records are written, while the lists keep their
 * true length, so CheckLimits must run after the last record and before the file is made.
 */
#include "mapcompiler/LumpBuilder.h"

#include "mapcompiler/BrushBevels.h"
#include "sourcetext/SourceError.h"

#include <cstring>

#include <fmt/format.h>

namespace {

// The comparison is exact and takes positive directions: (0, 1, 0) gives 1, but (0, -1, 0) gives 3
// like a slanted normal.
int32_t AxisType(Vector3 normal) {
    return normal.x == 1 ? 0 : normal.y == 1 ? 1 : normal.z == 1 ? 2 : 3;
}

} // namespace

int LumpBuilder::AddTextureInfo(const MapFormat::TextureInfo& textureInfo) {
    for (size_t i = 0; i < lumps.textureInfos.size(); ++i) {
        // Raw bytes are compared, so whatever follows the end of the name must match too.
        if (std::memcmp(&lumps.textureInfos[i], &textureInfo, sizeof(textureInfo)) == 0) return static_cast<int>(i);
    }
    lumps.textureInfos.push_back(textureInfo);
    return static_cast<int>(lumps.textureInfos.size()) - 1;
}

int LumpBuilder::AddBrush(PlaneTable& planes, const TreeBrush& brush, const std::vector<int>& textureInfos) {
    auto firstSide = static_cast<int32_t>(lumps.brushSides.size());
    for (const ConvexSolid::Side& side : brush.shape.Sides())
        lumps.brushSides.push_back(
            {static_cast<uint16_t>(side.plane), static_cast<int16_t>(textureInfos[side.origin])});
    // Bevel planes come after the real sides and carry no texture, hence -1. They count towards
    // the brush's sides, so the count is taken after them.
    for (int plane : FindBevels(planes, brush.shape))
        lumps.brushSides.push_back({static_cast<uint16_t>(plane), -1});
    auto sideCount = static_cast<int32_t>(lumps.brushSides.size()) - firstSide;
    lumps.brushes.push_back({firstSide, sideCount, static_cast<uint32_t>(brush.contents)});
    return static_cast<int>(lumps.brushes.size()) - 1;
}

uint16_t LumpBuilder::AddVertex(Vector3 point) {
    // Corners that round to the same sixteenth are one: 10.02 and 10 both give 160, while 10.04
    // gives 161. The first corner to claim a key keeps its exact position in the file.
    auto key = [](float x) { return static_cast<int>(std::lround(x * 16)); };
    auto [place, isNew] = vertexPlaces.try_emplace({key(point.x), key(point.y), key(point.z)},
                                                   static_cast<uint16_t>(lumps.vertices.size()));
    if (isNew) lumps.vertices.push_back({point.x, point.y, point.z});
    return place->second;
}

int32_t LumpBuilder::AddSurfaceEdge(uint16_t from, uint16_t to) {
    if (lumps.edges.empty()) lumps.edges.push_back({}); // edge 0 can't be walked backwards
    // An edge that exists the other way round is reused with a minus sign: if 5 to 7 is edge 1,
    // then 7 to 5 answers -1.
    if (auto other = edgePlaces.find({to, from}); other != edgePlaces.end()) return -other->second;
    auto [place, isNew] = edgePlaces.try_emplace({from, to}, static_cast<int32_t>(lumps.edges.size()));
    if (isNew) lumps.edges.push_back({from, to});
    return place->second;
}

int LumpBuilder::AddFace(const BuiltFace& face) {
    MapFormat::Face record{.plane = static_cast<uint16_t>(face.plane),
                           .side = 0,
                           .firstSurfaceEdge = static_cast<int32_t>(lumps.surfaceEdges.size()),
                           .edgeCount = 0,
                           .textureInfo = static_cast<int16_t>(face.textureInfo),
                           .lightStyles = {0, 255, 255, 255},
                           .lightOffset = -1};
    std::vector<uint16_t> corners;
    for (Vector3 corner : face.shape) {
        uint16_t vertex = AddVertex(corner);
        // Rounding can make neighbouring corners equal, which would give an edge without length.
        // The first corner is compared as well because the outline closes back onto it.
        if (corners.empty() || (vertex != corners.back() && vertex != corners.front())) corners.push_back(vertex);
    }
    for (size_t i = 0; i < corners.size(); ++i)
        lumps.surfaceEdges.push_back(AddSurfaceEdge(corners[i], corners[(i + 1) % corners.size()]));
    record.edgeCount = static_cast<int16_t>(corners.size());
    lumps.faces.push_back(record);
    return static_cast<int>(lumps.faces.size()) - 1;
}

// Sides, faces and nodes hold numbers from this table, so it is written in its own order, and
// after the last plane was added.
void LumpBuilder::AddPlanes(const PlaneTable& planes) {
    for (const SourcePlane& plane : planes.All())
        lumps.planes.push_back(
            {{plane.normal.x, plane.normal.y, plane.normal.z}, plane.distance, AxisType(plane.normal)});
}

void LumpBuilder::CheckLimits() const {
    auto check = [](size_t count, size_t limit, const char* what) {
        if (count > limit) throw SourceError({"map"}, fmt::format("{} {}, {} are possible", count, what, limit));
    };
    check(lumps.planes.size(), 65536, "planes");
    check(lumps.vertices.size(), 65536, "corners");
    check(lumps.faces.size(), 65536, "faces");
    // Half of the others, since these numbers are stored signed, with -1 for no texture.
    check(lumps.textureInfos.size(), 32768, "ways a texture lies");
    check(lumps.brushes.size(), 65536, "brushes");
    check(lumps.leafFaces.size(), 65536, "faces in leaves");
    check(lumps.leafBrushes.size(), 65536, "brushes in leaves");
}
