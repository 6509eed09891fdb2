#pragma once

#include "mapcompiler/FaceBuilder.h"
#include "mapcompiler/MapLumps.h"

#include <map>
#include <tuple>

// Collects the records of a map and joins what can be shared: corners, edges and looks.
class LumpBuilder {
public:
    MapLumps lumps;

    int AddTextureInfo(const MapFormat::TextureInfo& textureInfo);
    // Answers the brush's number. `textureInfos` belong to the sides its shape was made from.
    int AddBrush(PlaneTable& planes, const TreeBrush& brush, const std::vector<int>& textureInfos);
    // Answers the face's number.
    int AddFace(const BuiltFace& face);
    void AddPlanes(const PlaneTable& planes);
    // Throws when a list is longer than its numbers can tell.
    void CheckLimits() const;

private:
    int32_t AddSurfaceEdge(uint16_t from, uint16_t to);
    uint16_t AddVertex(Vector3 point);

    std::map<std::tuple<int, int, int>, uint16_t> vertexPlaces;
    std::map<std::pair<uint16_t, uint16_t>, int32_t> edgePlaces;
};
