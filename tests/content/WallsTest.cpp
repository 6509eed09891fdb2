#include "assets/map/MapData.h"
#include "assets/map/MapFormat.h"
#include "assets/map/MapReader.h"
#include "engine/Resources.h"
#include "support/BuiltLevel.h"
#include "support/ShippedGame.h"
#include "world/collision/CollisionWorld.h"
#include "world/collision/MapVisibility.h"
#include "world/navigation/GraphFile.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <numbers>
#include <optional>
#include <string>
#include <vector>

#include <fmt/format.h>

namespace {

// A level as the game ships it, for looks from all places that people know the way to.
class SeenLevel {
public:
    explicit SeenLevel(const std::string& name)
        : nodes(ReadNavGraph(engine::Resources::ReadFile("maps/graph/" + name + ".bytes").value())) {
        MapReader::Read(engine::Resources::ReadFile("maps/" + name + ".bytes").value(), map);
        world.AttachMap(&map);
        seen.SetMap(&map);
    }

    // Where looks end at nothing, each as a line to read.
    std::vector<std::string> FindGaps() {
        constexpr int looks = 256;
        constexpr float goldenAngle = std::numbers::pi_v<float> * 0.7639320f; // no two looks go the same way
        std::vector<std::string> gaps;
        int number = 0;
        for (const NavNode& node : nodes) {
            const Vector3 eye = node.position + Vector3{0, 0, node.IsLow() ? 0 : EyeHeight};
            seen.DecodeVisibleRow(map.leaves[world.LeafAtPoint(eye)].cluster);
            for (int i = 0; i < looks; ++i) {
                const float turn = goldenAngle * static_cast<float>(number++ % 10000);
                const float rise = (2 * static_cast<float>(i) + 1) / looks - 1, width = std::sqrt(1 - rise * rise);
                const Vector3 way{width * std::cos(turn), width * std::sin(turn), rise};
                if (const std::optional<Vector3> gap = FindGap(eye, way); gap && IsWide(eye, *gap))
                    gaps.push_back(fmt::format("{:.0f} {:.0f} {:.0f} from {:.0f} {:.0f} {:.0f}", gap->x, gap->y, gap->z,
                                               eye.x, eye.y, eye.z));
            }
        }
        return gaps;
    }

private:
    static constexpr float EyeHeight = 22, Sight = 12000;
    static constexpr float Margin = 2; // narrower gaps at edges can't be seen

    // The place where a look ends at a wall that isn't drawn, or at a sky below the sea.
    std::optional<Vector3> FindGap(Vector3 eye, Vector3 way) {
        const TraceResult end = world.TraceThroughWorld(eye, {}, {}, eye + way * Sight, ContentMask::Solid);
        if (end.startSolid || end.fraction == 1) return {};
        const bool isSky = end.surface->flags & SurfaceFlag::Sky, isUnseen = end.surface->name.empty();
        const bool isGap = isSky ? world.ContentsFromNode(end.endPosition - way, 0) & ContentFlag::Water
                                 : !isUnseen && !IsSeen(end.endPosition, 0);
        return isGap ? std::optional(end.endPosition) : std::nullopt;
    }

    bool IsWide(Vector3 eye, Vector3 gap) {
        constexpr Vector3 aside[]{{Margin, 0, 0}, {0, Margin, 0}, {0, 0, Margin}};
        return std::ranges::all_of(aside, [&](Vector3 step) {
            return FindGap(eye, Normalized(gap + step - eye)) && FindGap(eye, Normalized(gap - step - eye));
        });
    }

    // Whether a leaf below the node that can be seen has a face at the place.
    bool IsSeen(Vector3 place, int32_t node) const {
        if (node < 0) return IsSeenInLeaf(place, -1 - node);
        const MapNode& split = map.nodes[node];
        const float distance = Dot(split.plane->normal, place) - split.plane->distance;
        return (distance > -Margin && IsSeen(place, split.children[0])) ||
               (distance < Margin && IsSeen(place, split.children[1]));
    }

    bool IsSeenInLeaf(Vector3 place, int32_t leaf) const {
        if (!seen.TestVisibleCluster(map.leaves[leaf].cluster)) return false;
        const MapLeafView& view = map.leafViews[leaf];
        const auto first = map.leafFaces.begin() + view.firstLeafFace;
        return std::any_of(first, first + view.leafFaceCount,
                           [&](int32_t face) { return LiesOn(place, map.faces[face]); });
    }

    bool LiesOn(Vector3 place, const MapFace& face) const {
        const MapPlane& plane = map.planes[face.planeIndex];
        if (std::fabs(Dot(plane.normal, place) - plane.distance) > Margin) return false;
        float turn = 0; // of a gaze from the place along the outline: once around, or back to where it began
        for (int32_t i = 0; i < face.edgeCount; ++i) {
            const Vector3 from = map.CornerOf(face, i) - place;
            const Vector3 to = map.CornerOf(face, (i + 1) % face.edgeCount) - place;
            const Vector3 way = to - from;
            const float nearest = std::clamp(-Dot(from, way) / Dot(way, way), 0.0f, 1.0f);
            if (Length(from + way * nearest) < Margin) return true;
            turn += std::atan2(Dot(Cross(from, to), plane.normal), Dot(from, to));
        }
        return std::fabs(turn) > std::numbers::pi_v<float>;
    }

    MapData map;
    std::vector<NavNode> nodes;
    CollisionWorld world;
    VisibilityRows seen; // from the place at hand
};

} // namespace

TEST(Walls, HaveAFaceWhereverOneLooks) {
    if (!ShippedGame::IsBuilt()) GTEST_SKIP() << "`ninja playable` builds the levels";
    engine::Resources::SetContentFolder(BuiltLevel::Folder);
    for (const std::string& name : BuiltLevel::Names()) {
        const std::vector<std::string> gaps = SeenLevel(name).FindGaps();
        EXPECT_TRUE(gaps.empty()) << name << ": " << gaps.size() << " looks end at nothing, such as at "
                                  << gaps.front();
    }
    engine::Resources::SetContentFolder("");
}
