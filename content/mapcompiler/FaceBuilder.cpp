/*
 * Turns brush sides into the faces that are drawn. A side first loses what sides of other brushes
 * in the same plane paint over; then it sinks through the tree, where parts in hidden leaves drop
 * out and the others note the leaves they can be seen from. What is left is cut along both texture
 * axes into light blocks. BuildFaces drives this side by side and hands the finished list to
 * ShareCorners. The brushes, textureInfos and isSheet share one brush index, so the three have to
 * stay in step.
 */
#include "mapcompiler/FaceBuilder.h"

#include "mapcompiler/SharedCorners.h"

#include <algorithm>

namespace {

// A block of light samples, one each 16 texels, reaches over so many. Where a shape is cut at a sample, one step on
// each side is left for rounding.
constexpr float SampleStep = 16, LargestBlock = 256, CutBlock = LargestBlock - 2 * SampleStep;

// A cutout side narrower than this is taken for the rim of a thin sheet: it isn't drawn, and it
// marks its whole brush as a sheet.
constexpr float SheetWidth = 0.6f;

// What can't be seen from inside a leaf with these contents.
bool Hides(int32_t leafContents, int32_t brushContents) {
    // Solid hides whatever lies in it. See-through contents hide just their own kind: a water side
    // within a water leaf is dropped, while a solid brush's side there stays, because the two
    // share none of these flags.
    if (leafContents & ContentFlag::Solid) return true;
    constexpr int32_t seeThrough = ContentFlag::Liquids | ContentFlag::Window | ContentFlag::Sheer;
    return (leafContents & brushContents & seeThrough) != 0;
}

// Also where the tree was cut at another plane close by: the space between them is too thin for a leaf of its own.
bool LiesOn(const Polygon& shape, const SourcePlane& plane) {
    return std::ranges::all_of(shape,
                               [&](Vector3 corner) { return std::fabs(plane.DistanceTo(corner)) <= SliverWidth; });
}

class FaceBuilder {
public:
    FaceBuilder(const PlaneTable& planes, const std::vector<TreeBrush>& brushes, const MapTree& tree,
                const std::vector<std::vector<int>>& textureInfos, const std::vector<bool>& isSheet)
        : planes(planes), brushes(brushes), tree(tree), textureInfos(textureInfos), isSheet(isSheet) {}

    // The faces come back with textureInfo 0 and some of them without leaves; BuildFaces puts in
    // the first and throws out the second.
    std::vector<BuiltFace> BuildSide(size_t brush, const ConvexSolid::Side& side) const {
        std::vector<BuiltFace> faces;
        for (Polygon& shape : Uncovered(brush, side)) {
            auto parts = SortIntoLeaves(0, {.plane = side.plane, .shape = std::move(shape)}, brushes[brush].contents);
            std::move(parts.begin(), parts.end(), std::back_inserter(faces));
        }
        return faces;
    }

private:
    // Where two brushes share a surface, the later one is painted over the earlier one, and both over back sides.
    bool IsPaintedOver(size_t brush, const ConvexSolid::Side& side, size_t other,
                       const ConvexSolid::Side& cover) const {
        // Equal plane numbers mean the same direction too, so sides that stand back to back don't
        // cover each other. A side without a surface paints nothing. The origin serves as an index
        // here, so it must not be -1.
        if (cover.plane != side.plane || textureInfos[other][cover.origin] < 0) return false;
        auto isBack = [&](size_t which, int origin) {
            return std::ranges::count(brushes[which].backSides, origin) > 0;
        };
        // A back side loses against a front even when its brush comes later; between two of the
        // same sort the higher index wins.
        bool isSideBack = isBack(brush, side.origin), isCoverBack = isBack(other, cover.origin);
        return isSideBack != isCoverBack ? isSideBack : other > brush;
    }

    std::vector<Polygon> Uncovered(size_t brush, const ConvexSolid::Side& side) const {
        std::vector<Polygon> shapes{side.shape};
        // Without back sides a brush yields to later ones alone, so the search can start behind
        // it.
        const bool mayComeEarlier = !brushes[brush].backSides.empty();
        for (size_t other = mayComeEarlier ? 0 : brush + 1; other < brushes.size() && !shapes.empty(); ++other) {
            if (other == brush || !brushes[other].shape.Extent().Touches(brushes[brush].shape.Extent())) continue;
            // The other brush has to hide what it covers: a window in the same plane doesn't take
            // the surface away from a solid wall.
            if (!Hides(brushes[other].contents, brushes[brush].contents)) continue;
            for (const ConvexSolid::Side& cover : brushes[other].shape.Sides())
                if (IsPaintedOver(brush, side, other, cover)) shapes = WithoutPart(shapes, brushes[other].shape, cover);
        }
        return shapes;
    }

    // Pares the shape along the solid's other planes: what lies in front of one is outside and
    // kept, the rest goes on to the next. What remains at the end is covered and dropped. A box
    // that covers the middle of a square thus leaves four pieces around it.
    std::vector<Polygon> WithoutPart(const std::vector<Polygon>& shapes, const ConvexSolid& solid,
                                     const ConvexSolid::Side& cover) const {
        std::vector<Polygon> left;
        for (const Polygon& shape : shapes) {
            std::vector<Polygon> outside;
            Polygon rest = shape;
            for (const ConvexSolid::Side& edge : solid.Sides()) {
                // The shape lies in this plane itself, so it can't divide it.
                if (&edge == &cover) continue;
                SplitPolygon parts = Split(rest, planes[edge.plane]);
                if (!parts.front.empty() && !IsSliver(parts.front)) outside.push_back(std::move(parts.front));
                rest = std::move(parts.back);
                if (rest.empty() || IsSliver(rest)) break;
            }
            if (rest.empty() || IsSliver(rest)) left.push_back(shape); // it wasn't covered at all
            else left.insert(left.end(), outside.begin(), outside.end());
        }
        return left;
    }

    // Where sheets of leaves cross, they hide nothing: what lies within one belongs to the rest of its face.
    bool IsWithinSheets(const MapTree::Leaf& leaf) const {
        return std::ranges::all_of(leaf.brushes, [this](int brush) { return isSheet[brush]; });
    }

    // Returns nothing for a shape that is wholly hidden. A part within sheets comes back without
    // leaves, so that it still counts as there when the halves are put together again.
    std::vector<BuiltFace> SortIntoLeaves(int child, BuiltFace face, int32_t contents) const {
        if (child < 0) {
            // Leaves are negative children: -1 is leaf 0, -3 is leaf 2.
            const MapTree::Leaf& leaf = tree.leaves[-1 - child];
            const bool isHidden = Hides(leaf.contents, contents);
            if (isHidden && !IsWithinSheets(leaf)) return {};
            if (!isHidden) face.leaves = {-1 - child};
            return {std::move(face)};
        }
        const MapTree::Node& node = tree.nodes[child];
        if (LiesOn(face.shape, planes[node.plane])) {
            // A face on the cutting plane goes to the side it looks at, since it is seen from
            // there. Child 0 is in front of the plane.
            const int side = Dot(planes[face.plane].normal, planes[node.plane].normal) > 0 ? 0 : 1;
            return SortIntoLeaves(node.children[side], std::move(face), contents);
        }
        SplitPolygon shapes = Split(face.shape, planes[node.plane]);
        // Where one part is a mere sliver, the whole face goes uncut to the side that has nearly
        // all of it.
        if (IsSliver(shapes.back)) return SortIntoLeaves(node.children[0], std::move(face), contents);
        if (IsSliver(shapes.front)) return SortIntoLeaves(node.children[1], std::move(face), contents);
        auto front = SortIntoLeaves(node.children[0], {face.plane, 0, std::move(shapes.front), {}}, contents);
        auto back = SortIntoLeaves(node.children[1], {face.plane, 0, std::move(shapes.back), {}}, contents);
        // With an area of 100, halves of 60 and 40 give way to the uncut face with the leaves of
        // both. If 5 of it was hidden, the sum of 95 stays below 99.9 and the fragments are kept.
        if (front.size() == 1 && back.size() == 1 &&
            Area(front[0].shape) + Area(back[0].shape) > Area(face.shape) * 0.999f) {
            // Nothing of it was hidden: it stays in one piece.
            face.leaves = std::move(front[0].leaves);
            face.leaves.insert(face.leaves.end(), back[0].leaves.begin(), back[0].leaves.end());
            return {std::move(face)};
        }
        std::move(back.begin(), back.end(), std::back_inserter(front));
        return front;
    }

    // References, so the caller's tables have to outlive the builder.
    const PlaneTable& planes;
    const std::vector<TreeBrush>& brushes;
    const MapTree& tree;
    const std::vector<std::vector<int>>& textureInfos;
    const std::vector<bool>& isSheet;
};

// Cuts the shape across one axis of its texture, into pieces of one light block each.
void CutAcross(Polygon shape, Vector3 axis, float offset, std::vector<Polygon>& pieces) {
    // Places are measured in texels; dividing by the axis' length turns them back into distances
    // in the map, so the axis must not be zero.
    const float length = Length(axis);
    float least = 1e9f, most = -1e9f;
    for (Vector3 corner : shape) {
        const float place = Dot(corner, axis) + offset;
        least = std::min(least, place);
        most = std::max(most, place);
    }
    const auto cutAt = [&](float line) { return Split(shape, {axis / length, (line - offset) / length}); };
    // The block begins at the piece's own first light sample, so that small sides stay whole.
    constexpr float rounding = 0.1f;
    // A piece from 5 to 300: first is 0 and 300 is past 256, so it is cut at 224. The part beyond
    // it begins at 224, its first sample is at 208, and it could stay whole almost as far as 464.
    const float first = std::floor((least - rounding) / SampleStep) * SampleStep;
    if (most + rounding <= first + LargestBlock) return pieces.push_back(std::move(shape));
    // The 0.001 keeps a start of 223.99, which is 224 but for rounding, from falling back a whole
    // step.
    SplitPolygon parts = cutAt(std::floor(least / SampleStep + 0.001f) * SampleStep + CutBlock);
    if (IsSliver(parts.front)) parts = cutAt((least + most) / 2); // a long thin tip is cut where it is wider
    if (IsSliver(parts.front)) return pieces.push_back(std::move(shape));
    if (!IsSliver(parts.back)) CutAcross(std::move(parts.back), axis, offset, pieces);
    CutAcross(std::move(parts.front), axis, offset, pieces);
}

// Columns across s first, then each of them across t, so that a piece fits its block in both
// directions.
std::vector<Polygon> CutForLight(const Polygon& shape, const MapFormat::TextureInfo& look) {
    const auto vector = [](const MapFormat::Point& point) { return Vector3{point.x, point.y, point.z}; };
    std::vector<Polygon> columns, pieces;
    CutAcross(shape, vector(look.sAxis), look.sOffset, columns);
    for (Polygon& column : columns)
        CutAcross(std::move(column), vector(look.tAxis), look.tOffset, pieces);
    return pieces;
}

} // namespace

std::vector<BuiltFace> BuildFaces(const PlaneTable& planes, const std::vector<TreeBrush>& brushes, const MapTree& tree,
                                  const std::vector<std::vector<int>>& textureInfos,
                                  const std::vector<MapFormat::TextureInfo>& textureInfoTable) {
    const auto isEdgeOfSheet = [&](size_t brush, const ConvexSolid::Side& side) {
        const int textureInfo = textureInfos[brush][side.origin];
        return textureInfo >= 0 && textureInfoTable[textureInfo].flags & SurfaceFlag::Cutout &&
               IsSliver(side.shape, SheetWidth);
    };
    // One rim is enough to make a brush a sheet. All brushes are judged before the first face is
    // built, since a leaf may hold later ones too.
    std::vector<bool> isSheet;
    for (size_t brush = 0; brush < brushes.size(); ++brush)
        isSheet.push_back(std::ranges::any_of(
            brushes[brush].shape.Sides(), [&](const ConvexSolid::Side& side) { return isEdgeOfSheet(brush, side); }));

    std::vector<BuiltFace> faces;
    FaceBuilder builder(planes, brushes, tree, textureInfos, isSheet);
    for (size_t brush = 0; brush < brushes.size(); ++brush) {
        for (const ConvexSolid::Side& side : brushes[brush].shape.Sides()) {
            int textureInfo = textureInfos[brush][side.origin];
            if (textureInfo < 0 || textureInfoTable[textureInfo].flags & SurfaceFlag::NeverDrawn) continue;
            if (isEdgeOfSheet(brush, side)) continue; // nobody sees it
            for (BuiltFace& face : builder.BuildSide(brush, side)) {
                // Such a part lay within crossing sheets and wasn't joined to one that can be
                // seen.
                if (face.leaves.empty()) continue;
                for (Polygon& piece : CutForLight(face.shape, textureInfoTable[textureInfo]))
                    faces.push_back({side.plane, textureInfo, std::move(piece), face.leaves});
            }
        }
    }
    // After the last cut, since cutting makes new corners.
    ShareCorners(faces);
    return faces;
}
