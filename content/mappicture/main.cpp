#include "assets/map/MapData.h"
#include "assets/map/MapReader.h"
#include "foundation/GameMath.h"
#include "foundation/Numbers.h"
#include "levelreader/LevelReader.h"
#include "lightbaker/LightBaker.h"
#include "lightbaker/LightSources.h"
#include "mapcompiler/MapCompiler.h"
#include "world/collision/CollisionWorld.h"

#include <algorithm>
#include <cstdio>
#include <exception>
#include <fstream>

// Draws a level without the game's renderer, by tracing through the loaded map: from above with the ceilings taken off,
// or as somebody sees it who stands there. For looking at a level while its source is being written.

namespace {

constexpr int Width = 960, Height = 640;

class MapPainter {
public:
    MapPainter(const std::vector<std::byte>& file, const MapSource& source) {
        MapReader::Read(file, map);
        world.AttachMap(&map);
        colours = LightSources(source, map).textureColours;
    }

    const MapModel& World() const { return map.models.front(); }

    Vector3 ColourAt(Vector3 from, Vector3 direction) {
        constexpr int32_t visible = ContentFlag::Solid | ContentFlag::Liquids | ContentFlag::Window;
        TraceResult hit =
            world.TraceThroughTree(from, {}, {}, from + direction * 8000, map.models[0].headNode, visible);
        if (hit.startSolid) return {0.02f, 0.02f, 0.02f};
        if (hit.fraction == 1) return {};
        if (hit.surface->flags & SurfaceFlag::Sky) return {0.45f, 0.5f, 0.65f};
        Vector3 colour = colours[hit.surface->name];
        Vector3 light =
            LightAt(hit, direction) + Vector3{1, 1, 1} * (hit.surface->flags & SurfaceFlag::Light ? 1.0f : 0.0f);
        return {colour.x * light.x, colour.y * light.y, colour.z * light.z};
    }

private:
    Vector3 LightAt(const TraceResult& hit, Vector3 direction) const {
        const MapLeafView& leaf = map.leafViews[world.LeafAtPoint(hit.endPosition + hit.plane.normal * 0.1f)];
        for (int i = 0; i < leaf.leafFaceCount; ++i) {
            const MapFace& face = map.faces[map.leafFaces[leaf.firstLeafFace + i]];
            const MapPlane& plane = map.planes[face.planeIndex];
            const MapTextureInfo& look = map.textureInfos[face.textureInfo];
            // Not by the struck plane: close to an edge that may be one without a surface.
            if (Dot(plane.normal, direction) >= 0) continue;
            if (std::fabs(Dot(hit.endPosition, plane.normal) - plane.distance) > 0.1f) continue;
            float s = (Dot(hit.endPosition, look.sAxis) + look.sOffset - static_cast<float>(face.textureMins.x)) / 16;
            float t = (Dot(hit.endPosition, look.tAxis) + look.tOffset - static_cast<float>(face.textureMins.y)) / 16;
            float right = static_cast<float>(face.lightImageSize.x - 1),
                  bottom = static_cast<float>(face.lightImageSize.y - 1);
            if (s < -0.1f || t < -0.1f || s > right + 0.1f || t > bottom + 0.1f) continue;
            s = std::clamp(s, 0.0f, right);
            t = std::clamp(t, 0.0f, bottom);
            auto sample = [&](int x, int y) {
                x = std::min(x, face.lightImageSize.x - 1);
                y = std::min(y, face.lightImageSize.y - 1);
                const std::byte* place = &map.lightSamples[face.lightImageOffset + (y * face.lightImageSize.x + x) * 3];
                auto part = [&](int k) { return std::to_integer<int>(place[k]) / 128.0f; };
                return Vector3{part(0), part(1), part(2)};
            };
            int x = ToInt32(s), y = ToInt32(t);
            float fx = s - static_cast<float>(x), fy = t - static_cast<float>(y);
            return (sample(x, y) * (1 - fx) + sample(x + 1, y) * fx) * (1 - fy) +
                   (sample(x, y + 1) * (1 - fx) + sample(x + 1, y + 1) * fx) * fy;
        }
        return {1, 0, 1};
    }

    MapData map;
    CollisionWorld world;
    std::map<std::string, Vector3> colours;
};

template <class Ray> void Paint(const char* path, MapPainter& painter, const Ray& rayAt) {
    std::ofstream out(path, std::ios::binary);
    out << "P6 " << Width << " " << Height << " 255\n";
    for (int y = 0; y < Height; ++y) {
        for (int x = 0; x < Width; ++x) {
            auto [from, direction] = rayAt(static_cast<float>(x) / Width, static_cast<float>(y) / Height);
            Vector3 colour = painter.ColourAt(from, direction);
            for (int axis = 0; axis < 3; ++axis)
                out.put(static_cast<char>(ToInt32(255 * std::sqrt(Clamp01(colour[axis])))));
        }
    }
}

} // namespace

int main(int argumentCount, char** arguments) {
    if (argumentCount != 4 && argumentCount != 8) {
        std::fputs("usage: map_picture LEVEL PICTURE.ppm HEIGHT\n"
                   "       map_picture LEVEL PICTURE.ppm X Y Z PITCH YAW\n",
                   stderr);
        return 2;
    }
    try {
        MapSource source = ReadLevel(arguments[1]);
        std::vector<std::byte> map = CompileMap(source, MapShape::Closed);
        BakeLight(source, map);
        MapPainter painter(map, source);
        std::vector<float> numbers;
        for (int i = 3; i < argumentCount; ++i)
            numbers.push_back(ParseFloat(arguments[i]).value_or(0));
        if (numbers.size() == 1) {
            Vector3 mins = painter.World().mins, size = painter.World().maxs - mins;
            float scale = std::max(size.x, size.y * Width / Height);
            Paint(arguments[2], painter, [&](float x, float y) {
                Vector3 from{mins.x + x * scale, mins.y + (1 - y) * scale * Height / Width, numbers[0]};
                return std::pair{from, Vector3{0, 0, -1}};
            });
        } else {
            Axes view = GameMath::AnglesToAxes({numbers[3], numbers[4], 0});
            Paint(arguments[2], painter, [&](float x, float y) {
                Vector3 way = view.forward + view.right * (x * 2 - 1) + view.up * ((1 - 2 * y) * Height / Width);
                return std::pair{Vector3{numbers[0], numbers[1], numbers[2]}, Normalized(way)};
            });
        }
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
