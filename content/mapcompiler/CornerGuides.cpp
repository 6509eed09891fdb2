#include "mapcompiler/CornerGuides.h"

#include "assets/map/MapData.h"
#include "assets/map/MapReader.h"
#include "mapcompiler/BodySize.h"
#include "mapcompiler/ConvexSolid.h"
#include "mapcompiler/MapCompiler.h"
#include "world/collision/CollisionWorld.h"

#include <algorithm>
#include <cmath>
#include <iterator>

namespace {

constexpr float Deepest = 12; // what juts out farther is an obstacle that one sees and walks around
constexpr float Gap = 0.25f;

// The upright edge of a side that looks along an axis of the map, where somebody may come from in front of it.
struct Corner {
    int axis = 0;               // 0 or 1: the side looks along x or y
    float ahead = 1, aside = 1; // 1 or -1: which way the side looks, and which way the corner points beside it
    Vector3 bottom, top;

    Vector3 Ahead(float distance) const { return Along(axis, ahead * distance); }
    Vector3 Aside(float distance) const { return Along(1 - axis, aside * distance); }

private:
    static Vector3 Along(int axis, float distance) {
        Vector3 way;
        way[axis] = distance;
        return way;
    }
};

class GuideFinder {
public:
    explicit GuideFinder(MapData& map) { world.AttachMap(&map); }

    // How far the corner juts out, where it stops whoever walks along the wall; otherwise 0.
    float DepthOf(const Corner& corner) {
        constexpr float storey = 48;
        const Vector3 beside = corner.Ahead(BodyMaxs.x + Gap) + corner.Aside(BodyMaxs.y + Gap);
        for (float height = -BodyMins.z + Gap; corner.bottom.z + height < corner.top.z + storey; height += storey) {
            const Vector3 above = corner.bottom + beside + Vector3{0, 0, height};
            const TraceResult fall = Sweep(above, {0, 0, -storey - StairHeight});
            if (fall.startSolid || fall.fraction == 1) continue;
            if (const float depth = DepthFrom(corner, fall.endPosition)) return depth;
        }
        return 0;
    }

private:
    // `clear` is a place on the floor from which the player just gets past it.
    float DepthFrom(const Corner& corner, Vector3 clear) {
        constexpr float least = 0.5f, reach = 24, facing = 0.9f;
        const TraceResult wall = Sweep(clear, corner.Aside(-Deepest - Gap));
        const float depth = Distance(wall.endPosition, clear) - Gap;
        if (wall.fraction == 1 || depth < least || Dot(wall.plane.normal, corner.Aside(1)) < facing) return 0;
        const TraceResult stop = Sweep(wall.endPosition, corner.Ahead(-reach));
        if (stop.startSolid || stop.fraction * reach > 1 || Dot(stop.plane.normal, corner.Ahead(1)) < facing) return 0;
        const TraceResult stepUp = Sweep(wall.endPosition + Vector3{0, 0, StairHeight}, corner.Ahead(-reach));
        if (!stepUp.startSolid && stepUp.fraction * reach > 1) return 0;
        return Sweep(clear, corner.Ahead(-reach)).fraction == 1 ? depth : 0;
    }

    TraceResult Sweep(Vector3 from, Vector3 way) {
        return world.TraceThroughTree(from, from + way, BodyMins, BodyMaxs, 0, ContentMask::DeadPlayer);
    }

    CollisionWorld world;
};

std::vector<Corner> CornersOf(const SourceBrush& brush) {
    PlaneTable planes;
    std::vector<int> outward;
    for (const SourceSide& side : brush.sides)
        outward.push_back(planes.Find(side.plane));
    const ConvexSolid solid(planes, outward);
    std::vector<Corner> corners;
    for (const ConvexSolid::Side& side : solid.Sides()) {
        const Vector3 normal = planes[side.plane].normal;
        const int axis = std::fabs(normal.x) == 1 ? 0 : 1;
        if (std::fabs(normal[axis]) != 1) continue;
        Bounds box;
        box.Add(side.shape);
        for (const float aside : {-1.0f, 1.0f}) {
            Corner corner{axis, normal[axis], aside, box.mins, box.maxs};
            corner.bottom[1 - axis] = corner.top[1 - axis] = (aside < 0 ? box.mins : box.maxs)[1 - axis];
            corners.push_back(corner);
        }
    }
    return corners;
}

SourceBrush GuideAt(const Corner& corner, float depth) {
    constexpr float length = 2; // for each unit of depth
    const Vector3 foot = corner.bottom + corner.Aside(-depth), before = foot + corner.Ahead(length * depth);
    const Vector3 slope = Normalized(corner.Ahead(1) + corner.Aside(length));
    SourceBrush guide{.contents = ContentFlag::PlayerClip};
    for (const auto& [normal, point] :
         {std::pair{corner.Ahead(-1), foot}, std::pair{corner.Aside(-1), foot}, std::pair{slope, before},
          std::pair{Vector3{0, 0, -1}, corner.bottom}, std::pair{Vector3{0, 0, 1}, corner.top}})
        guide.sides.push_back({{normal, Dot(normal, point)}, {.texture = ""}});
    return guide;
}

} // namespace

void AddCornerGuides(MapSource& source) {
    MapData map;
    MapReader::Read(CompileMap(source, MapShape::Unseen), map);
    GuideFinder finder(map);
    std::vector<SourceBrush> guides;
    for (const SourceBrush& brush : source.World().brushes) {
        if (!(brush.contents & ContentFlag::Solid)) continue;
        for (const Corner& corner : CornersOf(brush)) {
            const float depth = finder.DepthOf(corner);
            if (depth == 0) continue;
            guides.push_back(GuideAt(corner, depth));
            guides.back().place = brush.place;
        }
    }
    std::ranges::move(guides, std::back_inserter(source.World().brushes));
}
