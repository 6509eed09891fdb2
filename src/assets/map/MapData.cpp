/*
 * Finds the corners of faces, and destroys the map where BrushGrid is a complete type, as
 * unique_ptr needs.
 */
#include "assets/map/MapData.h"

#include "assets/map/BrushGrid.h"

MapData::MapData() = default;
MapData::~MapData() = default;

Vector3 MapData::CornerOf(const MapFace& face, int32_t corner) const {
    const int32_t edge = surfaceEdges[face.firstSurfaceEdge + corner];
    // Edge -5 is edge 5 walked backwards, so it starts at its second vertex.
    return vertices[edge >= 0 ? edges[edge].firstVertex : edges[-edge].secondVertex];
}
