#include "lightbaker/LightSources.h"

#include "assets/map/MapData.h"
#include "foundation/Numbers.h"

namespace {

constexpr float PatchSize = 48;

float ReadNumber(const SourceEntity& entity, const std::string& key, float otherwise) {
    const std::string* text = entity.Find(key);
    return text ? ParseFloat(*text).value_or(otherwise) : otherwise;
}

} // namespace

Polygon FaceShape(const MapData& map, int face) {
    Polygon shape;
    const MapFace& record = map.faces[face];
    for (int i = 0; i < record.edgeCount; ++i)
        shape.push_back(map.CornerOf(record, i));
    return shape;
}

LightSources::LightSources(const MapSource& source, const MapData& map) {
    const SourceEntity& world = source.World();
    towardSun = Normalized(world.VectorOf("_sun_from", {0.4f, -0.5f, 0.8f}));
    sun = world.VectorOf("_sun");
    sky = world.VectorOf("_sky", {0.35f, 0.4f, 0.5f});
    ambient = world.VectorOf("_ambient", {0.06f, 0.06f, 0.07f});

    for (const SourceEntity& entity : source.entities) {
        float light = ReadNumber(entity, "light", 0);
        if (light < 1 || entity.Find("_daylight")) continue;
        points.push_back({entity.origin, entity.VectorOf("colour", {1, 0.95f, 0.85f}), light / 3,
                          static_cast<int>(ReadNumber(entity, "style", 0)), entity.place});
    }
    for (const SourceEntity& entity : source.entities) {
        for (const SourceBrush& brush : entity.brushes) {
            for (const SourceSide& side : brush.sides) {
                textureColours[side.look.texture] = side.look.colour;
                if (side.look.isRound) roundTextures.insert(side.look.texture);
            }
        }
    }
    const MapModel& worldModel = map.models.front();
    for (int face = worldModel.firstFace; face < worldModel.firstFace + worldModel.faceCount; ++face) {
        const MapTextureInfo& look = map.textureInfos[map.faces[face].textureInfo];
        if (!(look.flags & SurfaceFlag::Light)) continue;
        float strength = static_cast<float>(look.value) / 100;
        AddPatches(FaceShape(map, face), map.planes[map.faces[face].planeIndex].normal,
                   textureColours[look.name] * strength);
    }
}

void LightSources::AddPatches(const Polygon& shape, Vector3 normal, Vector3 colour) {
    if (shape.size() < 3) return;
    Bounds bounds;
    bounds.Add(shape);
    Vector3 size = bounds.maxs - bounds.mins;
    for (int axis = 0; axis < 3; ++axis) {
        if (size[axis] <= PatchSize) continue;
        Vector3 across;
        across[axis] = 1;
        SplitPolygon halves = Split(shape, {across, bounds.Centre()[axis]});
        AddPatches(halves.front, normal, colour);
        AddPatches(halves.back, normal, colour);
        return;
    }
    patches.push_back({Centre(shape) + normal * 2, normal, colour, Area(shape)});
}
