/*
 * Divides space along the planes of brushes into a binary tree. BuildTree starts with a box around
 * all brushes, and TreeBuilder::Build halves it together with the brush fragments inside: at first
 * only along brushes that divide sight, until a region is fixed, then along the others within that
 * region. Once both halves of a node above the regions are done, its section is sorted down
 * through them to find the openings. Nodes, leaves and regions refer to each other by number,
 * since their vectors grow during the recursion.
 */
#include "mapcompiler/MapTree.h"

#include "assets/map/MapFormat.h"

#include <algorithm>
#include <limits>
#include <set>

namespace {

constexpr size_t CandidateLimit = 48;

// What a brush fills of the space below one node.
struct Fragment {
    ConvexSolid shape;
    int brush = 0;
};

// A negative origin marks a side that came from dividing space and not from the brush. When no
// others are left, the brush covers all of the space below the node.
bool FillsItsSpace(const ConvexSolid& shape) {
    return std::all_of(shape.Sides().begin(), shape.Sides().end(), [](const auto& side) { return side.origin < 0; });
}

class TreeBuilder {
public:
    TreeBuilder(const PlaneTable& planes, const std::vector<TreeBrush>& brushes, MapTree& tree)
        : planes(planes), brushes(brushes), tree(tree) {}

    // Answers the child value of the new node or leaf. `region` is -1 as long as brushes that divide sight still cut.
    int Build(const ConvexSolid& space, std::vector<Fragment> fragments, int region);

private:
    bool IsSolid(const std::vector<Fragment>& fragments) const;
    int ChoosePlane(const std::vector<Fragment>& fragments, bool dividingOnly) const;
    float PlaneCost(const std::vector<Fragment>& fragments, int plane) const;
    int AddRegion(const ConvexSolid& space, const std::vector<Fragment>& fragments);
    int AddLeaf(const ConvexSolid& space, const std::vector<Fragment>& fragments, int region);

    struct RegionPart {
        int region;
        Polygon shape;
    };
    void SortIntoRegions(int child, const Polygon& shape, std::vector<RegionPart>& parts) const;
    void AddOpenings(int node, const Polygon& section);

    const PlaneTable& planes;
    const std::vector<TreeBrush>& brushes;
    MapTree& tree;
    // The region of each node, or -1 above the regions. It grows in step with tree.nodes, so one
    // index serves both.
    std::vector<int> nodeRegions;
};

int TreeBuilder::Build(const ConvexSolid& space, std::vector<Fragment> fragments, int region) {
    bool isSolid = IsSolid(fragments);
    // Solid space isn't cut any further, whatever other brushes lie in it.
    int plane = region < 0 && !isSolid ? ChoosePlane(fragments, true) : -1;
    // No dividing brush cuts here any more, so this space becomes one region, and all that is
    // built below inherits its number.
    if (region < 0 && plane < 0) region = AddRegion(space, fragments);
    if (plane < 0 && !isSolid) plane = ChoosePlane(fragments, false);
    if (plane < 0) return AddLeaf(space, fragments, region);

    std::vector<Fragment> frontFragments, backFragments;
    // A fragment that the plane crosses goes on in both halves under the same brush number.
    for (const Fragment& fragment : fragments) {
        auto [front, back] = fragment.shape.Split(planes, plane);
        if (!front.IsEmpty()) frontFragments.push_back({std::move(front), fragment.brush});
        if (!back.IsEmpty()) backFragments.push_back({std::move(back), fragment.brush});
    }
    // Lets go of the shapes before the recursion, or every level above would keep its own set
    // alive.
    fragments.clear();
    auto [front, back] = space.Split(planes, plane);
    // A plane that doesn't divide the space gets no node; the search goes on with what is left of
    // the fragments.
    if (front.IsEmpty()) return Build(back, std::move(backFragments), region);
    if (back.IsEmpty()) return Build(front, std::move(frontFragments), region);

    int index = static_cast<int>(tree.nodes.size());
    // The node is added before its children, which makes the root number 0.
    tree.nodes.push_back({plane, {}, space.Extent()});
    nodeRegions.push_back(region);
    int frontChild = Build(front, std::move(frontFragments), region);
    int backChild = Build(back, std::move(backFragments), region);
    // Set by index and only now, because building the children may have moved the nodes.
    tree.nodes[index].children[0] = frontChild;
    tree.nodes[index].children[1] = backChild;
    // Nodes within a region need no openings. Both children must be complete here, as AddOpenings
    // walks down through them.
    if (const ConvexSolid::Side* section = back.SideOn(plane); region < 0 && section)
        AddOpenings(index, section->shape);
    return index;
}

bool TreeBuilder::IsSolid(const std::vector<Fragment>& fragments) const {
    return std::any_of(fragments.begin(), fragments.end(), [this](const Fragment& fragment) {
        return (brushes[fragment.brush].contents & ContentFlag::Solid) && FillsItsSpace(fragment.shape);
    });
}

// The plane that cuts few brushes and leaves as many on either side; -1 when there is nothing left to cut along.
int TreeBuilder::ChoosePlane(const std::vector<Fragment>& fragments, bool dividingOnly) const {
    std::set<int> found;
    for (const Fragment& fragment : fragments) {
        if (dividingOnly && !brushes[fragment.brush].dividesSight) continue;
        for (const ConvexSolid::Side& side : fragment.shape.Sides()) {
            // A plane and its reverse count as one candidate. Sides that came from earlier cuts
            // are left out.
            if (side.origin >= 0) found.insert(PlaneTable::Pair(side.plane));
        }
    }
    std::vector<int> candidates(found.begin(), found.end());
    // Keeps the number of planes that are tried at 48 or less: 100 candidates give a step of 3, so
    // 34 of them are tried.
    size_t step = 1 + candidates.size() / CandidateLimit;
    int best = -1;
    float bestCost = std::numeric_limits<float>::max();
    for (size_t i = 0; i < candidates.size(); i += step) {
        float cost = PlaneCost(fragments, candidates[i]);
        if (cost >= bestCost) continue;
        bestCost = cost;
        best = candidates[i];
    }
    return best;
}

float TreeBuilder::PlaneCost(const std::vector<Fragment>& fragments, int plane) const {
    const SourcePlane& shape = planes[plane];
    int front = 0, back = 0, cut = 0;
    for (const Fragment& fragment : fragments) {
        // Measured by the bounding box, so a slanted fragment may count as cut though the plane
        // misses it. That affects the choice of plane, not the correctness of the tree.
        const Reach reach = fragment.shape.Extent().ReachFrom(shape);
        if (reach.nearest >= -PlaneTolerance) ++front;
        else if (reach.farthest <= PlaneTolerance) ++back;
        else ++cut;
    }
    bool isAxial = std::fabs(shape.normal.x + shape.normal.y + shape.normal.z) == 1;
    // Five fragments in front, two behind and one cut cost 3 + 3 = 6; on a slanted plane the same
    // counts cost 26.
    return static_cast<float>(std::abs(front - back) + 3 * cut) + (isAxial ? 0.0f : 20.0f);
}

int TreeBuilder::AddRegion(const ConvexSolid& space, const std::vector<Fragment>& fragments) {
    MapTree::Region region{.isSolid = IsSolid(fragments), .bounds = space.Extent()};
    // A portal marks a region only where its brush fills all of it. For that its sides must have
    // cut already, as those of a brush that divides sight have.
    for (const Fragment& fragment : fragments) {
        if (brushes[fragment.brush].portal >= 0 && FillsItsSpace(fragment.shape))
            region.portal = brushes[fragment.brush].portal;
    }
    tree.regions.push_back(region);
    return static_cast<int>(tree.regions.size()) - 1;
}

int TreeBuilder::AddLeaf(const ConvexSolid& space, const std::vector<Fragment>& fragments, int region) {
    MapTree::Leaf leaf{.region = region, .bounds = space.Extent()};
    for (const Fragment& fragment : fragments) {
        const TreeBrush& brush = brushes[fragment.brush];
        // A brush without contents may have cut the tree, but the leaf doesn't list it.
        if (brush.contents == 0) continue;
        leaf.contents |= brush.contents;
        leaf.brushes.push_back(fragment.brush);
    }
    tree.leaves.push_back(std::move(leaf));
    // Counted after the push, so the first leaf answers -1 and the third -3; -1 - child gives the
    // index back.
    return -static_cast<int>(tree.leaves.size());
}

void TreeBuilder::SortIntoRegions(int child, const Polygon& shape, std::vector<RegionPart>& parts) const {
    // Slivers would join regions that do no more than touch along an edge.
    if (shape.empty() || IsSliver(shape)) return;
    int region = child < 0 ? tree.leaves[-1 - child].region : nodeRegions[child];
    if (region >= 0) {
        // A piece that ends at solid space is dropped, so walls have no openings.
        if (!tree.regions[region].isSolid) parts.push_back({region, shape});
        return;
    }
    const MapTree::Node& node = tree.nodes[child];
    SplitPolygon halves = Split(shape, planes[node.plane]);
    SortIntoRegions(node.children[0], halves.front, parts);
    SortIntoRegions(node.children[1], halves.back, parts);
}

void TreeBuilder::AddOpenings(int node, const Polygon& section) {
    // Each piece that reaches a region in front is sorted again on the back, so an opening joins
    // exactly one region on either side. A front piece with two regions behind it gives two
    // openings. The front region comes first, as the plane looks into it.
    std::vector<RegionPart> frontParts;
    SortIntoRegions(tree.nodes[node].children[0], section, frontParts);
    for (const RegionPart& front : frontParts) {
        std::vector<RegionPart> backParts;
        SortIntoRegions(tree.nodes[node].children[1], front.shape, backParts);
        for (RegionPart& back : backParts)
            tree.openings.push_back({{front.region, back.region}, tree.nodes[node].plane, std::move(back.shape)});
    }
}

} // namespace

int MapTree::LeafAt(const PlaneTable& planes, Vector3 point) const {
    // Without nodes the whole tree is leaf 0, which -1 stands for.
    int child = nodes.empty() ? -1 : 0;
    while (child >= 0)
        child = nodes[child].children[planes[nodes[child].plane].DistanceTo(point) > 0 ? 0 : 1];
    return -1 - child;
}

MapTree BuildTree(PlaneTable& planes, const std::vector<TreeBrush>& brushes, float margin) {
    Bounds bounds;
    std::vector<Fragment> fragments;
    for (size_t i = 0; i < brushes.size(); ++i) {
        bounds.Add(brushes[i].shape.Extent());
        fragments.push_back({brushes[i].shape, static_cast<int>(i)});
    }
    Vector3 border{margin, margin, margin};
    // The planes of this box are added to the table as well, next to those of the brushes.
    ConvexSolid space = ConvexSolid::Box(planes, {bounds.mins - border, bounds.maxs + border});
    MapTree tree;
    TreeBuilder(planes, brushes, tree).Build(space, std::move(fragments), -1);
    return tree;
}
