/*
 * Lays a grid of light samples over each face of a compiled map, holds the light gathered there,
 * and writes it into the map's file. FindFaces needs two rounds, since the normals of round
 * surfaces come from neighbours that must be known first. Slot 0 of a face is there from the start
 * and belongs to style 0; Style adds further slots as lamps need them. Styles and samples grow
 * together, so StoreLight can write both in the same order.
 */
#include "lightbaker/FaceLight.h"

#include "assets/map/MapData.h"
#include "foundation/Numbers.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>
#include <map>

static constexpr size_t MostStyles = std::tuple_size_v<decltype(MapFormat::Face::lightStyles)>;

// Samples of the rim lie outside the face, perhaps in a wall; they take the nearest place inside.
Vector3 FaceLight::SamplePoint(float s, float t) const {
    Vector3 point = first + sStep * s + tStep * t;
    // Pushing the point in from one edge can carry it out over another near a sharp corner, so the
    // edges are gone through twice.
    for (int pass = 0; pass < 2; ++pass) {
        for (size_t i = 0; i < shape.size(); ++i) {
            Vector3 corner = shape[i];
            // The corners run clockwise as seen from before the face: an edge along x with a
            // normal along z gives an inward way along -y.
            Vector3 inward = Normalized(Cross(shape[(i + 1) % shape.size()] - corner, normal));
            float depth = Dot(point - corner, inward);
            if (depth < 0.5f) point += inward * (0.5f - depth);
        }
    }
    return point + normal;
}

// Weighs the corners' normals by areas, so that a corner counts more the nearer the point is to
// the two edges that meet there. The point must lie on the face itself. In the middle of a 64 by
// 64 square each weight is 65536 * 4096 / (2048 * 2048) = 64. The least area of 0.001 keeps a
// point on an edge from dividing by zero.
Vector3 FaceLight::NormalAt(Vector3 point) const {
    if (cornerNormals.empty()) return normal;
    const auto area = [](Vector3 a, Vector3 b, Vector3 c) { return std::max(Length(Cross(b - a, c - a)), 0.001f); };
    constexpr float enough = 65536; // or amid a wide face the sum is too short to have a direction
    const size_t count = shape.size();
    Vector3 sum;
    for (size_t i = 0; i < count; ++i) {
        const Vector3 before = shape[(i + count - 1) % count], corner = shape[i], after = shape[(i + 1) % count];
        sum += cornerNormals[i] *
               (enough * area(before, corner, after) / (area(before, corner, point) * area(corner, after, point)));
    }
    return Normalized(sum);
}

bool FaceLight::HasRoomFor(int style) const {
    return styles.size() < MostStyles || std::ranges::find(styles, style) != styles.end();
}

// A new style gets a dark grid of its own. That may move the outer vector, so a reference from an
// earlier call doesn't outlast one that adds a style.
std::vector<Vector3>& FaceLight::Style(int style) {
    if (!HasRoomFor(style)) return samples[0];
    const auto place = std::ranges::find(styles, style);
    const size_t slot = place - styles.begin();
    if (place == styles.end()) styles.push_back(style);
    samples.resize(styles.size(), std::vector<Vector3>(static_cast<size_t>(width) * height));
    return samples[slot];
}

namespace {

// The point of the face's plane with given texture coordinates, by the inverse of the three conditions.
void LaySamples(FaceLight& face, const MapFace& record, const MapTextureInfo& look, const MapPlane& plane,
                Vector3 origin) {
    const float volume = Dot(look.sAxis, Cross(look.tAxis, plane.normal));
    // A step of perS raises s by 1 and leaves t and the distance from the plane alone; perT and
    // perDistance do the same for theirs. With textureMins.x at -32 and sOffset at 8, the first
    // sample lies where the product with sAxis is -40, before the origin is added.
    const Vector3 perS = Cross(look.tAxis, plane.normal) / volume, perT = Cross(plane.normal, look.sAxis) / volume;
    const Vector3 perDistance = Cross(look.sAxis, look.tAxis) / volume;
    face.first = origin + perS * (static_cast<float>(record.textureMins.x) - look.sOffset) +
                 perT * (static_cast<float>(record.textureMins.y) - look.tOffset) + perDistance * plane.distance;
    face.sStep = perS * FaceLight::SampleStep;
    face.tStep = perT * FaceLight::SampleStep;
    face.width = record.lightImageSize.x;
    face.height = record.lightImageSize.y;
    face.samples.resize(1, std::vector<Vector3>(static_cast<size_t>(face.width) * face.height));
}

// Gives the corners of round surfaces the normals between those of all sides that meet there.
void RoundOff(std::vector<FaceLight>& faces, const MapData& map, const LightSources& lights) {
    // About 53 degrees: sides of an eight-sided pillar turn by 45 (cosine 0.71) and blend, those
    // of a six-sided one turn by 60 (cosine 0.5) and stay apart.
    constexpr float sharpest = 0.6f; // the cosine between the sides of a real edge
    std::map<std::array<long, 3>, std::vector<Vector3>> meeting;
    // Counts in quarter units: 9.99 and 10.01 both become 40.
    const auto place = [](Vector3 corner) { // the same for corners that differ by a hair
        return std::array{std::lround(corner.x * 4), std::lround(corner.y * 4), std::lround(corner.z * 4)};
    };
    const auto isRound = [&](size_t face) {
        return lights.IsRound(map.textureInfos[map.faces[face].textureInfo].name, faces[face].normal);
    };
    for (size_t i = 0; i < faces.size(); ++i) {
        if (!isRound(i)) continue;
        for (Vector3 corner : faces[i].shape) {
            std::vector<Vector3>& normals = meeting[place(corner)];
            // A side cut into several faces counts once, or it would pull the shared normal its
            // way.
            if (std::ranges::count(normals, faces[i].normal) == 0) normals.push_back(faces[i].normal);
        }
    }
    for (size_t i = 0; i < faces.size(); ++i) {
        if (!isRound(i)) continue;
        for (Vector3 corner : faces[i].shape) {
            Vector3 sum;
            // The face's own normal is among these, so the sum has a direction. One normal is
            // added for each corner, in the order of shape, as NormalAt expects.
            for (Vector3 normal : meeting[place(corner)])
                if (Dot(normal, faces[i].normal) > sharpest) sum += normal;
            faces[i].cornerNormals.push_back(Normalized(sum));
        }
    }
}

// Surfaces are drawn by multiplying picture and light as they stand, although screens show half the value much darker
// than half the light. So dim light is stored brighter; what is too bright loses strength, not its colour.
Vector3 StoredLight(Vector3 light) {
    constexpr float fullBrightness = 128;
    float most = std::max({light.x, light.y, light.z});
    if (!(most > 0)) return {};
    // A light of 0.25 gets the strength 0.45 and is stored as about 57, not 32. The cap keeps the
    // strongest channel at 1.99 * 128 = 254.7, which still fits a byte.
    float strength = std::min(std::pow(most, 0.65f) * 1.1f, 1.99f);
    return light * (fullBrightness * strength / most);
}

} // namespace

std::vector<FaceLight> FindFaces(const MapSource& source, const MapData& map, const LightSources& lights) {
    // Looked up by the model's number, so they must stand in the models' order: the world first,
    // then the entities with brushes as the source lists them.
    std::vector<Vector3> origins{{}}; // of the models
    for (const SourceEntity& entity : source.entities) {
        if (&entity != &source.World() && !entity.brushes.empty()) origins.push_back(entity.origin);
    }
    std::vector<FaceLight> faces(map.faces.size());
    for (size_t model = 0; model < map.models.size(); ++model) {
        for (int i = 0; i < map.models[model].faceCount; ++i) {
            const int index = map.models[model].firstFace + i;
            const MapFace& record = map.faces[index];
            const MapTextureInfo& look = map.textureInfos[record.textureInfo];
            const MapPlane& plane = map.planes[record.planeIndex];
            FaceLight& face = faces[index];
            face.normal = plane.normal;
            if (const auto colour = lights.textureColours.find(look.name); colour != lights.textureColours.end())
                face.colour = colour->second;
            face.moves = model != 0;
            face.isCutout = look.flags & SurfaceFlag::Cutout;
            for (Vector3 corner : FaceShape(map, index))
                face.shape.push_back(corner + origins[model]);
            LaySamples(face, record, look, plane, origins[model]);
        }
    }
    // Only now are the shapes and normals of all faces known.
    RoundOff(faces, map, lights);
    return faces;
}

void StoreLight(const std::vector<FaceLight>& faces, std::vector<std::byte>& file) {
    MapFormat::Header header;
    std::memcpy(&header, file.data(), sizeof(header));
    MapFormat::Lump& lighting = header.lumps[MapFormat::Lighting];
    lighting.offset = static_cast<int32_t>(file.size());
    for (size_t i = 0; i < faces.size(); ++i) {
        // Found anew for each face, since the bytes appended for the one before may have moved the
        // file in memory.
        std::byte* place = file.data() + header.lumps[MapFormat::Faces].offset + i * sizeof(MapFormat::Face);
        MapFormat::Face record;
        std::memcpy(&record, place, sizeof(record));
        // Counted in bytes from the start of the lighting, not of the file.
        record.lightOffset = static_cast<int32_t>(file.size()) - lighting.offset;
        for (size_t slot = 0; slot < faces[i].styles.size(); ++slot)
            record.lightStyles[slot] = static_cast<uint8_t>(faces[i].styles[slot]);
        std::memcpy(place, &record, sizeof(record));
        // The grids of the styles follow one another, three bytes a sample: 5 by 4 samples in two
        // styles take 120 bytes.
        for (const std::vector<Vector3>& samples : faces[i].samples) {
            for (Vector3 sample : samples) {
                Vector3 stored = StoredLight(sample);
                for (int axis = 0; axis < 3; ++axis)
                    file.push_back(static_cast<std::byte>(ToInt32(stored[axis])));
            }
        }
    }
    lighting.length = static_cast<int32_t>(file.size()) - lighting.offset;
    std::memcpy(file.data(), &header, sizeof(header));
}
