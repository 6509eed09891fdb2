/*
 * Turns the bytes of a map file into the arrays of MapData. MapFile checks the header and the
 * directory once, then hands out lumps, and the reading steps copy their records into the forms
 * used in memory. The steps run in the order of one table, all at once through Read or one a frame
 * in the loader, and later steps use counts and arrays of earlier ones. Most indices are copied as
 * they stand and proven only by CheckReferences, so a reading step mustn't follow one without its
 * own check. Damage is thrown as DamagedFile and leaves the target partly filled.
 */
#include "assets/map/MapReader.h"

#include "assets/map/MapData.h"
#include "assets/map/MapFile.h"

#include <algorithm>

namespace {

Vector3 ToVector(MapFormat::Point point) {
    return {point.x, point.y, point.z};
}

Vector3 ToVector(MapFormat::ShortPoint point) {
    return {static_cast<float>(point.x), static_cast<float>(point.y), static_cast<float>(point.z)};
}

// Each byte is a character by its code.
std::string ReadName(const std::array<char, 32>& field) {
    std::string name;
    // A name that fills all 32 characters has no zero byte and ends with the field.
    for (char character : field) {
        // Where char is signed, codes from 0x80 up would be negative and fail both the comparison
        // and the shift below.
        auto code = static_cast<uint8_t>(character);
        if (code == 0) break;
        if (code < 0x80) {
            name += character;
        } else {
            // Two bytes of UTF-8 hold the upper two and the lower six bits: 0xE9 becomes 0xC3
            // 0xA9.
            name += static_cast<char>(0xC0 | code >> 6);
            name += static_cast<char>(0x80 | (code & 0x3F));
        }
    }
    return name;
}

} // namespace

// Keeps only a view, so the caller's bytes must outlive this object.
MapFile::MapFile(std::span<const std::byte> bytes) : bytes(bytes) {
    if (bytes.size() < sizeof(header)) throw DamagedFile("the file is too short for a map");
    // Copied, because a plain run of bytes needn't be aligned for a Header.
    std::memcpy(&header, bytes.data(), sizeof(header));
    if (header.magic != MapFormat::Magic) throw DamagedFile("the file is no map");
    if (header.version != MapFormat::Version) throw DamagedFile("the map has another version");
    for (int lump = 0; lump < MapFormat::LumpCount; ++lump) {
        // Called only for its check; the result is dropped. Once this loop is through, Bytes can't
        // throw for a lump that is in use. The entry of the unused lump may hold anything.
        if (lump != MapFormat::Unused) Bytes(static_cast<MapFormat::LumpIndex>(lump));
    }
}

std::span<const std::byte> MapFile::Bytes(MapFormat::LumpIndex lump) const {
    auto [offset, length] = header.lumps[lump];
    // An empty lump may carry any offset, so this comes before the check.
    if (length == 0) return {};
    // Added in 64 bits, since two large int32 values could overflow and seem to fit.
    if (offset < 0 || length < 0 || int64_t{offset} + length > static_cast<int64_t>(bytes.size()))
        throw DamagedFile("a lump lies outside the file");
    return bytes.subspan(offset, length);
}

// The order matters: ReadNodes needs the planes, ReadVisibility may change the leaves,
// CheckReferences needs everything read, and SetUpFaceExtents relies on checked indices. The
// loader waits a frame after each step, so another step makes loading a frame longer.
const std::array<MapReader::Step, 14> MapReader::steps = {
    ReadPlanes,   ReadLeaves, ReadNodes,        ReadVisibility, ReadModels,      ReadBrushes,    ReadAreas,
    ReadVertices, ReadEdges,  ReadTextureInfos, ReadFaces,      CheckReferences, AppendBoxModel, SetUpFaceExtents,
};

// The target must be fresh, since several steps append to their arrays. Unlike the loader, this
// resolves no textures and keeps the light samples of all faces, which PaintAtlas needs to paint
// the walls.
void MapReader::Read(std::span<const std::byte> bytes, MapData& target) {
    MapFile file(bytes);
    for (Step step : steps)
        step(file, target);
}

// The arrays that hold a part of the box model get room for it at their ends.

void MapReader::ReadPlanes(const MapFile& file, MapData& map) {
    auto records = file.Records<MapFormat::Plane>(MapFormat::Planes);
    // Counts cover the records of the file alone; the room behind them is left out here and in the
    // steps below.
    map.planeCount = static_cast<int32_t>(records.size());
    // Takes its full size at once: nodes will point into this array, and growing it later would
    // leave those pointers dangling.
    map.planes.resize(records.size() + 12);
    std::ranges::transform(records, map.planes.begin(), [](const MapFormat::Plane& record) {
        return MapPlane{ToVector(record.normal), record.distance, record.type};
    });
    auto text = file.Bytes(MapFormat::EntityText);
    // Text and light have no step of their own. They are copied because MapFile only views the
    // bytes.
    map.entityText.assign(text.begin(), text.end());
    auto light = file.Bytes(MapFormat::Lighting);
    map.lightSamples.assign(light.begin(), light.end());
}

void MapReader::ReadLeaves(const MapFile& file, MapData& map) {
    auto records = file.Records<MapFormat::Leaf>(MapFormat::Leaves);
    map.leafCount = static_cast<int32_t>(records.size());
    map.leaves.resize(records.size() + 2);
    // Views get no spare elements, so leafViews is shorter than leaves.
    map.leafViews.resize(records.size());
    for (size_t i = 0; i < records.size(); ++i) {
        const MapFormat::Leaf& record = records[i];
        map.leaves[i] = {static_cast<int32_t>(record.contents), record.firstLeafBrush, record.leafBrushCount,
                         record.cluster, record.area};
        map.leafViews[i] = {ToVector(record.mins), ToVector(record.maxs), record.firstLeafFace, record.leafFaceCount};
    }
    auto faces = file.Records<uint16_t>(MapFormat::LeafFaces);
    map.leafFaces.assign(faces.begin(), faces.end());
}

void MapReader::ReadNodes(const MapFile& file, MapData& map) {
    auto records = file.Records<MapFormat::Node>(MapFormat::Nodes);
    map.nodeCount = static_cast<int32_t>(records.size());
    map.nodes.resize(records.size() + 6);
    for (size_t i = 0; i < records.size(); ++i) {
        const MapFormat::Node& record = records[i];
        // Checked here and not in CheckReferences, because the node keeps a pointer instead of the
        // index.
        if (record.plane < 0 || record.plane >= map.planeCount) throw DamagedFile("a node has no plane");
        // Children keep their signs, negative ones being leaves; CheckTrees proves them.
        map.nodes[i] = {&map.planes[record.plane], {record.frontChild, record.backChild}};
        map.nodeViews.push_back({ToVector(record.mins), ToVector(record.maxs)});
    }
}

// The offsets count from the start of the lump in the file, and from the first row in memory.
void MapReader::ReadVisibility(const MapFile& file, MapData& map) {
    auto lump = file.Bytes(MapFormat::Visibility);
    if (lump.empty()) {
        // Without clusters everything in joined areas sees everything.
        for (MapLeaf& leaf : map.leaves)
            leaf.cluster = -1;
        return;
    }
    ByteReader reader(lump);
    auto count = reader.Read<int32_t>();
    // Dividing the bytes left avoids a product with a count that may be huge. It also keeps the
    // table within the lump, so firstRow fits an int32.
    if (count < 0 || static_cast<size_t>(count) > reader.Left() / sizeof(MapFormat::VisibilityOffsets))
        throw DamagedFile("the visibility has more clusters than bytes");
    // With 10 clusters the rows start at 4 + 10 * 8 = 84, so offset 100 in the file becomes 16 in
    // memory.
    auto firstRow = static_cast<int32_t>(sizeof(int32_t) + count * sizeof(MapFormat::VisibilityOffsets));
    map.clusters.resize(count);
    for (ClusterRowOffsets& cluster : map.clusters) {
        auto visible = int64_t{reader.Read<int32_t>()} - firstRow;
        auto hearable = int64_t{reader.Read<int32_t>()} - firstRow;
        // An offset that points before the first row becomes -1, however far before. The
        // difference is taken in 64 bits so that a very low offset can't overflow.
        cluster.visible = static_cast<int32_t>(std::max<int64_t>(visible, -1));
        cluster.hearable = static_cast<int32_t>(std::max<int64_t>(hearable, -1));
    }
    auto rows = reader.Take(reader.Left());
    map.visibilityRows.assign(rows.begin(), rows.end());
}

void MapReader::ReadModels(const MapFile& file, MapData& map) {
    constexpr Vector3 margin{1, 1, 1};
    for (const MapFormat::Model& record : file.Records<MapFormat::Model>(MapFormat::Models)) {
        MapModel& model = map.models.emplace_back();
        // The box grows by one unit on each side: 0 to 64 becomes -1 to 65. The origin stays as it
        // is.
        model.mins = ToVector(record.mins) - margin;
        model.maxs = ToVector(record.maxs) + margin;
        model.origin = ToVector(record.origin);
        model.headNode = record.headNode;
        model.firstFace = record.firstFace;
        model.faceCount = record.faceCount;
    }
}

void MapReader::ReadBrushes(const MapFile& file, MapData& map) {
    auto leafBrushes = file.Records<uint16_t>(MapFormat::LeafBrushes);
    map.leafBrushCount = static_cast<int32_t>(leafBrushes.size());
    map.leafBrushes.assign(leafBrushes.begin(), leafBrushes.end());
    // Must follow the assignment, which sets the size to that of the file's records and would drop
    // the spare element.
    map.leafBrushes.resize(leafBrushes.size() + 1);

    auto brushes = file.Records<MapFormat::Brush>(MapFormat::Brushes);
    map.brushCount = static_cast<int32_t>(brushes.size());
    map.brushes.resize(brushes.size() + 1);
    std::ranges::transform(brushes, map.brushes.begin(), [](const MapFormat::Brush& record) {
        // Count and first side stand the other way round than in the file. Both are integers, so
        // the compiler wouldn't notice a swap.
        return MapBrush{static_cast<int32_t>(record.contents), record.sideCount, record.firstSide, -1};
    });

    auto sides = file.Records<MapFormat::BrushSide>(MapFormat::BrushSides);
    map.brushSideCount = static_cast<int32_t>(sides.size());
    // Room for the six sides of a box.
    map.brushSides.resize(sides.size() + 6);
    std::ranges::transform(sides, map.brushSides.begin(), [](const MapFormat::BrushSide& record) {
        // The plane is unsigned in the file and the texture info signed, so -1 for no texture
        // survives.
        return MapBrushSide{record.plane, record.textureInfo};
    });
}

void MapReader::ReadAreas(const MapFile& file, MapData& map) {
    for (auto [portalCount, firstPortal] : file.Records<MapFormat::Area>(MapFormat::Areas))
        map.areas.push_back({firstPortal, portalCount, 0, 0});
    for (auto [portalNumber, otherArea] : file.Records<MapFormat::AreaPortal>(MapFormat::AreaPortals))
        map.areaPortals.push_back({portalNumber, otherArea});
}

void MapReader::ReadVertices(const MapFile& file, MapData& map) {
    // The order must stay, since edges name vertices by their place.
    for (MapFormat::Point record : file.Records<MapFormat::Point>(MapFormat::Vertices))
        map.vertices.push_back(ToVector(record));
}

void MapReader::ReadEdges(const MapFile& file, MapData& map) {
    for (auto [first, second] : file.Records<MapFormat::Edge>(MapFormat::Edges))
        map.edges.push_back({first, second});
    // Taken with their signs, which CornerOf needs to choose the end of an edge.
    map.surfaceEdges = file.Records<int32_t>(MapFormat::SurfaceEdges);
}

void MapReader::ReadTextureInfos(const MapFile& file, MapData& map) {
    auto records = file.Records<MapFormat::TextureInfo>(MapFormat::TextureInfos);
    map.textureInfoCount = static_cast<int32_t>(records.size());
    map.textureInfos.resize(records.size() + 1);
    for (int32_t i = 0; i < map.textureInfoCount; ++i) {
        const MapFormat::TextureInfo& record = records[i];
        MapTextureInfo& textureInfo = map.textureInfos[i];
        textureInfo.sAxis = ToVector(record.sAxis);
        textureInfo.sOffset = record.sOffset;
        textureInfo.tAxis = ToVector(record.tAxis);
        textureInfo.tOffset = record.tOffset;
        textureInfo.flags = static_cast<int32_t>(record.flags);
        textureInfo.value = record.value;
        // Contents and texture index aren't in the record; the loader's TextureResolver sets them
        // later for textures on drawn brush sides.
        textureInfo.name = ReadName(record.name);
    }
}

void MapReader::ReadFaces(const MapFile& file, MapData& map) {
    auto records = file.Records<MapFormat::Face>(MapFormat::Faces);
    map.faces.resize(records.size());
    for (size_t i = 0; i < records.size(); ++i) {
        const MapFormat::Face& record = records[i];
        MapFace& face = map.faces[i];
        face.side = record.side;
        face.firstSurfaceEdge = record.firstSurfaceEdge;
        face.edgeCount = record.edgeCount;
        face.planeIndex = record.plane;
        // Unlike a brush side, a face must have a texture: CheckFaces turns away -1.
        face.textureInfo = record.textureInfo;
        face.lightStyles = record.lightStyles;
        // Counts bytes into lightSamples. KeepFloorLight later replaces it for lit faces, with the
        // place among the kept samples or -1.
        face.lightImageOffset = record.lightOffset;
    }
}
