#include "assets/map/SurfaceBatchMesh.h"

#include "assets/map/MapRecords.h"

void SurfaceBatchMesh::AddFace(std::vector<engine::IndexRange>& parts, const MapFace& face) {
    const int count = 3 * (face.edgeCount - 2);
    if (!parts.empty() && parts.back().first + parts.back().count == face.firstIndex) parts.back().count += count;
    else parts.push_back({face.firstIndex, count});
}
