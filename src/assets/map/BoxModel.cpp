#include "assets/map/MapData.h"
#include "assets/map/MapFormat.h"
#include "assets/map/MapReader.h"

// Builds the box model behind the map's own records: a brush of six sides below a chain of six nodes. The collision
// world gives its planes their distances.
void MapReader::AppendBoxModel(const MapFile&, MapData& map) {
    map.brushes[map.brushCount] = {ContentFlag::Box, 6, map.brushSideCount, 0};
    map.leafBrushes[map.leafBrushCount] = map.brushCount;

    MapLeaf& boxLeaf = map.leaves[map.leafCount];
    boxLeaf.contents = ContentFlag::Box;
    boxLeaf.firstLeafBrush = map.leafBrushCount;
    boxLeaf.leafBrushCount = 1;
    int32_t inside = -1 - map.leafCount;
    int32_t outside = inside - 1;

    map.textureInfos[map.textureInfoCount].name = "box";

    for (int32_t side = 0; side < 6; ++side) {
        int axis = side / 2;
        int32_t plane = map.planeCount + 2 * side;
        map.planes[plane].normal[axis] = 1;
        map.planes[plane + 1].normal[axis] = -1;
        // The upper side of each axis uses the plane that looks up, the lower side its counterpart.
        bool isLower = side % 2 == 1;
        map.brushSides[map.brushSideCount + side] = {plane + (isLower ? 1 : 0), map.textureInfoCount};

        MapNode& node = map.nodes[map.nodeCount + side];
        node.plane = &map.planes[plane];
        node.children[isLower ? 1 : 0] = outside;
        node.children[isLower ? 0 : 1] = side == 5 ? inside : map.nodeCount + side + 1;
    }
}
