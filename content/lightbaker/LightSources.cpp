/*
 * Gathers what lights a map from two inputs. The source gives the world's sun, sky and ambient
 * keys, the lamps, and the colours and curved sides of textures; the compiled map gives the
 * glowing faces of its first model. The constructor does this once, and order counts: texture
 * colours have to be filled in before glowing faces look theirs up by name. Direction makes the
 * keys of the curved sides both when they are stored and when IsRound asks for them.
 */
#include "lightbaker/LightSources.h"

#include "assets/map/MapData.h"
#include "foundation/Numbers.h"

#include <cmath>
#include <vector>

namespace {

constexpr float PatchSize = 48;

// A missing key and a text that is no number both give `otherwise`.
float ReadNumber(const SourceEntity& entity, const std::string& key, float otherwise) {
    const std::string* text = entity.Find(key);
    return text ? ParseFloat(*text).value_or(otherwise) : otherwise;
}

// Whether it lies between two others of its brush as on a drum or a bell.
bool IsCurved(const SourceBrush& brush, const SourceSide& side) {
    // About 2.6 and 38.7 degrees. Sides of a twelve-sided drum turn by 30 degrees (cosine 0.866)
    // and count; those of an eight-sided one turn by 45 (0.707) and don't.
    constexpr float flattest = 0.999f, sharpest = 0.78f; // the cosines between sides of a curve
    constexpr float askew = 0.12f;
    std::vector<Vector3> beside;
    for (const SourceSide& other : brush.sides) {
        const float cosine = Dot(side.plane.normal, other.plane.normal);
        if (other.look.texture == side.look.texture && cosine > sharpest && cosine < flattest)
            beside.push_back(other.plane.normal);
    }
    // Two neighbours prove a curve when they are farther from each other than the first is from
    // this side, and all three normals lie nearly in one plane. On the twelve-sided drum the
    // neighbours are 60 degrees apart, and 0.5 is less than 0.866. A normal paired with itself
    // fails the first test, so no zero cross product gets normalized.
    for (Vector3 one : beside)
        for (Vector3 other : beside)
            if (Dot(one, other) < Dot(one, side.plane.normal) - 0.01f &&
                std::fabs(Dot(Normalized(Cross(one, other)), side.plane.normal)) < askew)
                return true;
    return false;
}

} // namespace

bool LightSources::IsRound(const std::string& texture, Vector3 normal) const {
    return roundSides.contains({texture, Direction(normal)});
}

std::array<long, 3> LightSources::Direction(Vector3 normal) {
    // Whole steps of 1/64 can serve as a key in a set where raw floats would differ by rounding:
    // 0.7071 becomes 45.
    constexpr float fine = 64;
    return {std::lround(normal.x * fine), std::lround(normal.y * fine), std::lround(normal.z * fine)};
}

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
        // Entities without the key read as 0 and drop out here.
        if (light < 1 || entity.Find("_daylight")) continue;
        points.push_back({entity.origin, entity.VectorOf("colour", {1, 0.95f, 0.85f}), light / 3,
                          static_cast<int>(ReadNumber(entity, "style", 0)), entity.place});
    }
    for (const SourceEntity& entity : source.entities) {
        for (const SourceBrush& brush : entity.brushes) {
            for (const SourceSide& side : brush.sides) {
                // When sides with the same texture differ in colour, the last one read counts.
                textureColours[side.look.texture] = side.look.colour;
                if (side.look.isRound || IsCurved(brush, side))
                    roundSides.insert({side.look.texture, Direction(side.plane.normal)});
            }
        }
    }
    const MapModel& worldModel = map.models.front();
    for (int face = worldModel.firstFace; face < worldModel.firstFace + worldModel.faceCount; ++face) {
        const MapTextureInfo& look = map.textureInfos[map.faces[face].textureInfo];
        if (!(look.flags & SurfaceFlag::Light)) continue;
        // A value of 100 is strength 1, so 250 gives 2.5.
        float strength = static_cast<float>(look.value) / 100;
        AddPatches(FaceShape(map, face), map.planes[map.faces[face].planeIndex].normal,
                   textureColours[look.name] * strength);
    }
}

// Halves the shape across the first axis on which it is too long and starts again with both
// halves. A square of 100 by 100 goes to 50, then 25 on each axis: 16 patches of area 625,
// together as large as the whole.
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
    // Lifted two units off the face, so that the patch doesn't lie in its own surface.
    patches.push_back({Centre(shape) + normal * 2, normal, colour, Area(shape)});
}
