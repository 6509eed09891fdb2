/*
 * Joins a face's index range to the last part of a list where they touch at either end: {0, 6} and
 * {6, 3} become {0, 9}.
 */
#include "assets/map/SurfaceBatchMesh.h"

#include "assets/map/MapRecords.h"

void SurfaceBatchMesh::AddFace(std::vector<engine::IndexRange>& parts, const MapFace& face) {
    const auto [first, count] = face.Triangles();
    engine::IndexRange* last = parts.empty() ? nullptr : &parts.back();
    if (last && last->first + last->count == first) last->count += count;
    else if (last && first + count == last->first) *last = {first, last->count + count};
    else parts.push_back({first, count});
}
