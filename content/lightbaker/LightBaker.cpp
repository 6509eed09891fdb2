/*
 * Works out how much light reaches each sample of a map's faces and puts it into the map's file.
 * Direct light from lamps, glowing patches and the sun comes first, then what surfaces, sky and
 * surroundings throw back, and last the weathering that darkens or tints the result. Each of these
 * passes shares the faces out among threads, which trace through maps of their own and write only
 * to the face they were given. The light is stored once the passes are over; it can also be
 * carried from one map file to another.
 */
#include "lightbaker/LightBaker.h"

#include "assets/map/MapData.h"
#include "assets/map/MapFile.h"
#include "assets/map/MapReader.h"
#include "foundation/GameMath.h"
#include "foundation/Numbers.h"
#include "lightbaker/FaceLight.h"
#include "lightbaker/Weathering.h"
#include "sourcetext/SourceError.h"
#include "world/collision/CollisionWorld.h"

#include <algorithm>
#include <atomic>
#include <cstring>
#include <memory>
#include <numbers>
#include <set>
#include <thread>

namespace {

constexpr float SkyDistance = 16384; // farther than any level is wide
constexpr float LampRadius = 5;      // lamps aren't points: it softens their shadows
// LightFrom takes this off the strength, so a lamp that shines straight on a face ends at about 7
// times its reach: 1 / (7.06 * 7.06 + 0.1) is 0.02.
constexpr float FaintLight = 0.02f;  // so much less of each lamp, and it ends somewhere
constexpr float FaintGlow = 0.002f;
constexpr int HemisphereRays = 48;
constexpr float BounceLimit = 1.2f;

Vector3 Multiplied(Vector3 a, Vector3 b) {
    return {a.x * b.x, a.y * b.y, a.z * b.z};
}

// A copy of the map for one thread: traces leave marks in it.
struct TraceMap {
    MapData map;
    CollisionWorld world;

    explicit TraceMap(const std::vector<std::byte>& file) {
        MapReader::Read(file, map);
        world.AttachMap(&map);
    }
    TraceResult Trace(Vector3 from, Vector3 to) {
        // This is the tree of the world alone, so doors and other models that move cast no shadow
        // and stop no ray.
        return world.TraceThroughTree(from, {}, {}, to, map.models[0].headNode, ContentFlag::Solid);
    }
    bool IsClear(Vector3 from, Vector3 to) { return Trace(from, to).fraction == 1; }
    bool SeesSky(Vector3 from, Vector3 direction) {
        TraceResult hit = Trace(from, from + direction * SkyDistance);
        // The sky is a surface that must be hit; a ray that meets nothing at all doesn't count as
        // seeing it.
        return hit.fraction < 1 && (hit.surface->flags & SurfaceFlag::Sky) != 0;
    }
};

class LightBaker {
public:
    LightBaker(const MapSource& source, const std::vector<std::byte>& file)
        : file(file), data(file), sources(source, data.map), faces(FindFaces(source, data.map, sources)) {
        SetUpHemisphere();
    }

    void Bake() {
        ForAllFaces([this](TraceMap& tracer, int face) { AddDirectLight(tracer, faces[face]); });
        // Kept apart until all faces are done, because ThrownBack reads the samples of other faces
        // meanwhile. Added at once, light would bounce a second time from some faces, depending on
        // which thread was faster.
        std::vector<std::vector<Vector3>> bounced(faces.size());
        ForAllFaces([&](TraceMap& tracer, int face) { bounced[face] = FindBouncedLight(tracer, faces[face]); });
        for (size_t face = 0; face < faces.size(); ++face) {
            for (size_t i = 0; i < bounced[face].size(); ++i)
                faces[face].samples[0][i] += bounced[face][i];
            // After the bounced light, so that it lifts only what is still dark, and before the
            // weathering, so that this shows on doors too.
            if (faces[face].moves) BrightenDarkest(faces[face]);
        }
        ForAllFaces([this](TraceMap& tracer, int face) { Weather(tracer, faces[face]); });
    }

    const std::vector<FaceLight>& Faces() const { return faces; }
    // Names the lamps that somewhere burn although they are switched off.
    std::vector<std::string> Warnings() const;

private:
    static void BrightenDarkest(FaceLight& face);
    void SetUpHemisphere();
    template <class Work> void ForAllFaces(const Work& work);
    void AddDirectLight(TraceMap& tracer, FaceLight& face);
    Vector3 LightFrom(TraceMap& tracer, const PointLight& light, Vector3 point, Vector3 normal) const;
    Vector3 GlowAt(TraceMap& tracer, const std::vector<const LightPatch*>& patches, Vector3 point,
                   Vector3 normal) const;
    Vector3 SunAt(TraceMap& tracer, const FaceLight& face, Vector3 normal, int s, int t) const;
    std::vector<Vector3> FindBouncedLight(TraceMap& tracer, const FaceLight& face) const;
    Vector3 GatherAt(TraceMap& tracer, Vector3 point, const FaceLight& face) const;
    Vector3 ThrownBack(const TraceMap& tracer, const TraceResult& hit) const;
    static void Weather(TraceMap& tracer, FaceLight& face);

    // Only referred to, and read again by each thread of each pass, so it must not change before
    // Bake is over.
    const std::vector<std::byte>& file;
    // The order of these three matters: the sources are made from the map in data, and the faces
    // from both.
    TraceMap data;
    LightSources sources;
    std::vector<FaceLight> faces;
    std::vector<Vector3> hemisphere; // directions about +z, denser near the pole
};

// Doors are lit where they stand closed, so their edges would be black when they open.
void LightBaker::BrightenDarkest(FaceLight& face) {
    constexpr float least = 0.03f;
    for (Vector3& light : face.samples[0])
        light = {std::max(light.x, least), std::max(light.y, least), std::max(light.z, least)};
}

void LightBaker::SetUpHemisphere() {
    for (int i = 0; i < HemisphereRays; ++i) {
        float share = (static_cast<float>(i) + 0.5f) / HemisphereRays;
        // The root spreads the rays evenly over a disc; raised onto the sphere they crowd toward
        // the pole just as slanting light weakens, so GatherAt can take a plain mean. The first
        // ray has a height of 0.995, the last of 0.10.
        float radius = std::sqrt(share), angle = static_cast<float>(i) * 2.3999632f; // turns by the golden angle
        hemisphere.push_back({radius * std::cos(angle), radius * std::sin(angle), std::sqrt(1 - share)});
    }
}

// The threads take the next face from a shared counter, so slow faces don't hold up the others.
// The work may change only what belongs to its face. The call returns when all is done: the
// threads are joined as their vector goes, which happens before the counter goes.
template <class Work> void LightBaker::ForAllFaces(const Work& work) {
    std::atomic<int> next = 0;
    std::vector<std::jthread> threads;
    // The library may answer 0 when it doesn't know the number of processors.
    for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); ++i) {
        threads.emplace_back([&] {
            auto tracer = std::make_unique<TraceMap>(file);
            for (int face = next++; face < static_cast<int>(faces.size()); face = next++)
                work(*tracer, face);
        });
    }
}

// First picks the lamps and patches that can matter to the face as a whole, judged by its bounds,
// so that the costly traces for each sample are spent on few of them.
void LightBaker::AddDirectLight(TraceMap& tracer, FaceLight& face) {
    Bounds bounds;
    bounds.Add(face.shape);
    std::vector<const PointLight*> points;
    for (const PointLight& light : sources.points) {
        // The nearest that a sample may be, with a step to spare; the least of 1 keeps the
        // divisions below sound.
        const float distance = std::max(bounds.DistanceTo(light.position) - FaceLight::SampleStep, 1.0f),
                    share = distance / light.reach;
        // The normals of a round face lean away from its plane, so a lamp behind that plane may
        // still light it; it is taken as shining straight on.
        const float height = face.cornerNormals.empty() ? Dot(light.position - face.first, face.normal) : distance;
        if (height > 0 && height / distance / (share * share + 0.1f) > FaintLight) points.push_back(&light);
    }
    std::vector<const LightPatch*> patches;
    for (const LightPatch& patch : sources.patches) {
        const float distance = std::max(bounds.DistanceTo(patch.position) - FaceLight::SampleStep, 1.0f);
        // The formula of GlowAt with both surfaces facing each other squarely, the best case. A
        // patch with an area of 256 drops out at about 202 units.
        const bool isBright = patch.area > FaintGlow * (distance * distance * std::numbers::pi_v<float> + patch.area);
        if (isBright && Dot(patch.position - face.first, face.normal) > 0) patches.push_back(&patch);
    }
    for (int t = 0; t < face.height; ++t) {
        for (int s = 0; s < face.width; ++s) {
            Vector3 point = face.SamplePoint(static_cast<float>(s), static_cast<float>(t));
            // SamplePoint stands one unit before the face, but NormalAt measures areas on the face
            // itself.
            const Vector3 normal = face.NormalAt(point - face.normal);
            size_t place = static_cast<size_t>(t) * face.width + s;
            for (const PointLight* light : points) {
                Vector3 amount = LightFrom(tracer, *light, point, normal);
                // A lamp that is hidden or too weak here must not use up one of the few style
                // slots.
                if (SqrLength(amount) <= 1e-6f) continue;
                // Asked before Style, which would put the light among the samples that always
                // count without a word. Warnings reads this later; of several such lamps the face
                // remembers the last.
                if (!face.HasRoomFor(light->style)) face.unswitched = light;
                face.Style(light->style)[place] += amount;
            }
            face.samples[0][place] += GlowAt(tracer, patches, point, normal) + SunAt(tracer, face, normal, s, t);
        }
    }
}

// Strength falls with the square of the distance measured in reaches; the 0.1 bounds it close to
// the lamp. Straight on it is 10 - 0.02 right beside the lamp and 1 / 1.1 - 0.02 = 0.89 at its
// reach.
Vector3 LightBaker::LightFrom(TraceMap& tracer, const PointLight& light, Vector3 point, Vector3 normal) const {
    Vector3 way = light.position - point;
    float distance = Length(way), slope = Dot(way, normal) / distance;
    float share = distance / light.reach;
    float strength = slope / (share * share + 0.1f) - FaintLight;
    // Put this way round it also turns down a point right in the lamp, where the slope is 0 / 0.
    if (!(strength > 0)) return {};
    auto isClear = [&](Vector3 corner) { return tracer.IsClear(point, light.position + corner * LampRadius); };
    // Two of four corners of a tetrahedron about the lamp. If they agree they stand for the other
    // two as well; if not, those are traced too, and with one of them clear the sample gets 2 / 4
    // of the light.
    int seen = isClear({0.6f, 0.6f, 0.6f}) + isClear({-0.6f, -0.6f, 0.6f});
    if (seen == 1) seen += isClear({-0.6f, 0.6f, -0.6f}) + isClear({0.6f, -0.6f, -0.6f}); // at the rim of a shadow
    else seen *= 2;
    return light.colour * (strength * static_cast<float>(seen) / 4);
}

Vector3 LightBaker::GlowAt(TraceMap& tracer, const std::vector<const LightPatch*>& patches, Vector3 point,
                           Vector3 normal) const {
    Vector3 sum;
    for (const LightPatch* patchAhead : patches) {
        const LightPatch& patch = *patchAhead;
        Vector3 way = patch.position - point;
        float square = SqrLength(way);
        // Both slopes times the share of the view that the patch fills. The area in the divisor
        // keeps this below 1 close by: an area of 256 faced squarely from 16 units gives 256 /
        // (256 * 3.14 + 256) = 0.24.
        float strength = Dot(way, normal) * -Dot(way, patch.normal) * patch.area /
                         (square * (square * std::numbers::pi_v<float> + patch.area));
        // Each slope is looked at by itself, since two surfaces turned away from each other would
        // give a positive product.
        if (Dot(way, normal) <= 0 || Dot(way, patch.normal) >= 0 || strength < FaintGlow) continue;
        if (tracer.IsClear(point, patch.position)) sum += patch.colour * strength;
    }
    return sum;
}

// Of a sample at the rim of a shadow so much is lit as the sun meets of its square, or slanting shadows had steps.
Vector3 LightBaker::SunAt(TraceMap& tracer, const FaceLight& face, Vector3 normal, int s, int t) const {
    constexpr float third = 1.0f / 3, slopeOfLeaves = 0.6f, thickness = 2.6f;
    const float facing = Dot(sources.towardSun, normal), slope = face.isCutout ? slopeOfLeaves : facing;
    if (SqrLength(sources.sun) == 0 || slope <= 0) return {};
    // Only cutouts get this far with the sun behind them. Their rays start on the far side, 1.6
    // units behind the sheet, as the sample is one unit before it.
    const Vector3 toLitSide = facing < 0 ? face.normal * -thickness : Vector3{};
    const auto isLit = [&](int column, int row) {
        const Vector3 point = face.SamplePoint(static_cast<float>(s) + third * static_cast<float>(column),
                                               static_cast<float>(t) + third * static_cast<float>(row));
        return tracer.SeesSky(point + toLitSide, sources.towardSun);
    };
    // The corners of a grid of three by three within the sample's square. Where they agree, four
    // rays are enough; otherwise the other five are traced as well, and 2 corners with 3 of those
    // give 5 / 9 of the sun.
    const int corners = isLit(-1, -1) + isLit(1, 1) + isLit(-1, 1) + isLit(1, -1);
    if (corners == 0 || corners == 4) return sources.sun * (slope * static_cast<float>(corners) / 4);
    const int sides = isLit(0, 0) + isLit(-1, 0) + isLit(1, 0) + isLit(0, -1) + isLit(0, 1);
    return sources.sun * (slope * static_cast<float>(corners + sides) / 9);
}

// It changes slowly: it is found at every third sample and spread evenly over those between.
std::vector<Vector3> LightBaker::FindBouncedLight(TraceMap& tracer, const FaceLight& face) const {
    constexpr int step = 3;
    constexpr float almostToFace = 0.9f; // a sample lies a unit before it
    // Enough columns that the last one falls on the face's last sample: a width of 8 gives four,
    // at 0, 3, 6 and 7. The face needs at least two samples each way, or there is no pair to blend
    // between.
    int columns = (face.width + step - 2) / step + 1, rows = (face.height + step - 2) / step + 1;
    std::vector<Vector3> found;
    for (int row = 0; row < rows; ++row) {
        for (int column = 0; column < columns; ++column) {
            int s = std::min(column * step, face.width - 1), t = std::min(row * step, face.height - 1);
            const Vector3 point = face.SamplePoint(static_cast<float>(s), static_cast<float>(t));
            Vector3 light = GatherAt(tracer, point, face);
            // Where a wall leans over the face the point lies in it, and gets nothing: there it is right on the face.
            if (SqrLength(light) == 0) light = GatherAt(tracer, point - face.normal * almostToFace, face);
            found.push_back(light);
        }
    }
    auto between = [&](int row, int s) {
        // The last pair may stand closer than three samples, so the share is taken of the real
        // gap: at a width of 8, sample 7 lies 1 / 1 of the way from 6 to 7.
        int column = std::min(s / step, columns - 2), end = std::min((column + 1) * step, face.width - 1);
        float share = static_cast<float>(s - column * step) / static_cast<float>(end - column * step);
        const Vector3* place = &found[static_cast<size_t>(row) * columns + column];
        return GameMath::LerpVector(place[0], place[1], share);
    };
    std::vector<Vector3> bounced;
    for (int t = 0; t < face.height; ++t) {
        int row = std::min(t / step, rows - 2), end = std::min((row + 1) * step, face.height - 1);
        float share = static_cast<float>(t - row * step) / static_cast<float>(end - row * step);
        for (int s = 0; s < face.width; ++s)
            bounced.push_back(GameMath::LerpVector(between(row, s), between(row + 1, s), share));
    }
    return bounced;
}

// What all surfaces around a point throw there.
Vector3 LightBaker::GatherAt(TraceMap& tracer, Vector3 point, const FaceLight& face) const {
    const Vector3 normal = face.NormalAt(point - face.normal);
    // Two directions square to the normal and to each other, on which the rays of the hemisphere
    // are laid.
    Vector3 side = Normalized(face.sStep - normal * Dot(face.sStep, normal)), other = Cross(normal, side), sum;
    for (Vector3 ray : hemisphere) {
        Vector3 direction = side * ray.x + other * ray.y + normal * ray.z;
        // On a round surface the normal leans, and some rays would run into the face itself; they
        // are mirrored in its plane.
        if (const float under = Dot(direction, face.normal); under < 0) direction -= face.normal * (2 * under);
        TraceResult hit = tracer.Trace(point, point + direction * SkyDistance);
        // Such a ray adds nothing but still counts in the mean. If they all start inside a wall
        // the result is zero, by which FindBouncedLight knows to try again nearer to the face.
        if (hit.fraction == 1 || hit.startSolid) continue;
        // Corners and niches get less of the light that is everywhere.
        float openness = Clamp01(hit.fraction * SkyDistance / 96);
        sum += hit.surface->flags & SurfaceFlag::Sky ? sources.sky : ThrownBack(tracer, hit);
        // A surface 24 units away leaves 24 / 96, a quarter, and from 96 units on it counts in
        // full.
        sum += sources.ambient * openness;
    }
    return sum / HemisphereRays;
}

// Finds the face that a ray has hit by looking through the leaf before it for one in the same
// plane whose grid covers the spot. Only the samples of slot 0 are read, so the light of lamps in
// slots of their own doesn't bounce.
Vector3 LightBaker::ThrownBack(const TraceMap& tracer, const TraceResult& hit) const {
    const MapData& map = tracer.map;
    // A little way off the surface, so that the point falls in the open leaf and not in the wall.
    const MapLeafView& leaf = map.leafViews[tracer.world.LeafAtPoint(hit.endPosition + hit.plane.normal * 0.1f)];
    for (int i = 0; i < leaf.leafFaceCount; ++i) {
        int index = map.leafFaces[leaf.firstLeafFace + i];
        const FaceLight& face = faces[index];
        if (Dot(face.normal, hit.plane.normal) < 0.999f) continue;
        Vector3 offset = hit.endPosition - face.first;
        if (std::fabs(Dot(offset, face.normal)) > 0.5f) continue;
        // Counts steps along the grid, with a half added to reach the nearest sample: 40 units
        // along a step of 16 are 2.5, which makes 3.
        int s = ToInt32(Dot(offset, face.sStep) / SqrLength(face.sStep) + 0.5f);
        int t = ToInt32(Dot(offset, face.tStep) / SqrLength(face.tStep) + 0.5f);
        if (s < 0 || t < 0 || s >= face.width || t >= face.height) continue;
        Vector3 light = face.samples[0][static_cast<size_t>(t) * face.width + s];
        // Few rays meet the small spot right beside a lamp; those that do must not outshine all others.
        float most = std::max({light.x, light.y, light.z, BounceLimit});
        // Light of (4.8, 2.4, 1.2) is brought down to (1.2, 0.6, 0.3) and keeps its hue; what is
        // below the limit has a factor of 1.
        return Multiplied(light * (BounceLimit / most), face.colour);
    }
    return {};
}

// Stored light and screens both make darkness fainter than it is here: what one sees is about the 0.4th power.
void LightBaker::Weather(TraceMap& tracer, FaceLight& face) {
    // The inverse of 0.4: a tone of 0.8 leaves 0.57 of the light, which then looks about 0.8 times
    // as bright.
    constexpr float power = 2.5f;
    const float grain = std::max(Length(face.sStep), Length(face.tStep));
    if (grain > 4 * FaceLight::SampleStep) return; // far land, which the air has made even
    const bool isWall = std::fabs(face.normal.z) < 0.5f;
    for (int t = 0; t < face.height; ++t) {
        for (int s = 0; s < face.width; ++s) {
            const Vector3 place = face.SamplePoint(static_cast<float>(s), static_cast<float>(t));
            // Floors and ceilings keep this greatest height; for a wall it becomes the distance
            // down to what lies below, if that is nearer.
            float toFloor = HighestSplash;
            if (isWall) toFloor *= tracer.Trace(place, place - Vector3{0, 0, HighestSplash}).fraction;
            const Vector3 tone = WeatheredTone(place, face.NormalAt(place - face.normal), grain, toFloor);
            const Vector3 share{std::pow(tone.x, power), std::pow(tone.y, power), std::pow(tone.z, power)};
            // All styles alike, or the stains would change when a lamp is switched.
            for (std::vector<Vector3>& samples : face.samples) {
                Vector3& light = samples[static_cast<size_t>(t) * face.width + s];
                light = Multiplied(light, share);
            }
        }
    }
}

std::vector<std::string> LightBaker::Warnings() const {
    // Many faces may name the same lamp; the set keeps each message once and in order.
    std::set<std::string> warnings;
    for (const FaceLight& face : faces) {
        if (!face.unswitched) continue;
        const SourcePlace& lamp = face.unswitched->place;
        warnings.insert(SourceError(lamp,
                                    "this lamp can't go out everywhere: a wall near it has four light styles already. "
                                    "Give it the `style` of another one, or move it away")
                            .what());
    }
    return {warnings.begin(), warnings.end()};
}

} // namespace

// The baker refers to the very bytes that StoreLight appends to. That works because Bake, which
// reads them, has ended by then, and the warnings need only what the baker holds itself.
std::vector<std::string> BakeLight(const MapSource& source, std::vector<std::byte>& map) {
    LightBaker baker(source, map);
    baker.Bake();
    StoreLight(baker.Faces(), map);
    return baker.Warnings();
}

// Both files must have the same faces in the same order, because the face records are copied over
// whole. Their light offsets stay right, as they count from the start of the lighting, wherever
// that comes to lie.
void TakeLight(const std::vector<std::byte>& lit, std::vector<std::byte>& map) {
    const MapFile from(lit);
    MapFormat::Header header;
    std::memcpy(&header, map.data(), sizeof(header));
    std::ranges::copy(from.Bytes(MapFormat::Faces), map.begin() + header.lumps[MapFormat::Faces].offset);
    const auto lighting = from.Bytes(MapFormat::Lighting);
    // Taken before the insertion, while the map's size is still the place where the lighting will
    // begin.
    header.lumps[MapFormat::Lighting] = {static_cast<int32_t>(map.size()), static_cast<int32_t>(lighting.size())};
    map.insert(map.end(), lighting.begin(), lighting.end());
    std::memcpy(map.data(), &header, sizeof(header));
}
