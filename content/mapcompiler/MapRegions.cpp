/*
 * Decides which regions of a tree can be entered, numbers those as clusters and groups them into
 * areas that portals divide. FindRegions keeps a fixed order: for a closed map a flood from the
 * entities marks the inside, then clusters are numbered, and FindAreas floods again by those
 * clusters. Both floods follow the neighbour lists that RegionFinder draws from the tree's
 * openings. Mistakes in the map end in a SourceError with the place of the entity or the portal.
 */
#include "mapcompiler/MapRegions.h"

#include "sourcetext/SourceError.h"

#include <algorithm>
#include <map>
#include <set>

#include <fmt/format.h>

namespace {

class RegionFinder {
public:
    RegionFinder(const MapTree& tree) : tree(tree), neighbours(tree.regions.size()) {
        // Regions that share several openings list each other several times; the marks in Flood
        // make that harmless.
        for (const MapTree::Opening& opening : tree.openings) {
            neighbours[opening.regions[0]].push_back(opening.regions[1]);
            neighbours[opening.regions[1]].push_back(opening.regions[0]);
        }
    }

    // All regions that can be reached from one, without passing those that `mayEnter` refuses.
    template <class Test> void Flood(int start, std::vector<int>& marks, int mark, const Test& mayEnter) const {
        // Marking a region before it is pushed puts it on the stack at most once. The mark must
        // not be 0, which means not visited, and the start isn't tested with `mayEnter`, so that
        // is up to the caller.
        std::vector<int> open{start};
        marks[start] = mark;
        while (!open.empty()) {
            int region = open.back();
            open.pop_back();
            for (int next : neighbours[region]) {
                if (marks[next] != 0 || !mayEnter(next)) continue;
                marks[next] = mark;
                open.push_back(next);
            }
        }
    }

    bool IsOutermost(int region) const {
        // The root's bounds are those of the brushes plus a margin, so a region that touches them
        // lies outside the walls.
        const Bounds &whole = tree.nodes.front().bounds, &box = tree.regions[region].bounds;
        for (int axis = 0; axis < 3; ++axis) {
            if (box.mins[axis] <= whole.mins[axis] || box.maxs[axis] >= whole.maxs[axis]) return true;
        }
        return false;
    }

    const std::vector<int>& Neighbours(int region) const { return neighbours[region]; }

private:
    const MapTree& tree;
    std::vector<std::vector<int>> neighbours;
};

// Marks with 1 what the map's entities can reach.
std::vector<int> FindInside(const PlaneTable& planes, const MapTree& tree, const RegionFinder& finder,
                            const MapSource& source) {
    std::vector<int> inside(tree.regions.size());
    for (const SourceEntity& entity : source.entities) {
        // An entity with brushes has its origin at the point they turn about, which need not lie
        // in open space, so it is no place to start from.
        if (&entity == &source.World() || !entity.brushes.empty()) continue;
        const MapTree::Leaf& leaf = tree.leaves[tree.LeafAt(planes, entity.origin)];
        // A region that is marked already belongs to an earlier flood, which would have thrown if
        // it had found a way out.
        if (leaf.contents & ContentFlag::Solid || inside[leaf.region]) continue;
        // Everything may be entered, because openings never lead into solid regions: walls stop
        // the flood by themselves.
        finder.Flood(leaf.region, inside, 1, [](int) { return true; });
        for (size_t region = 0; region < inside.size(); ++region) {
            if (inside[region] && finder.IsOutermost(static_cast<int>(region))) {
                Vector3 gap = tree.regions[region].bounds.Centre();
                throw SourceError(entity.place,
                                  fmt::format("a way leads from this entity out of the map, near {:.0f} {:.0f} {:.0f}",
                                              gap.x, gap.y, gap.z));
            }
        }
    }
    return inside;
}

const SourcePlace& PlaceOfPortal(const MapSource& source, int portal) {
    for (const SourceBrush& brush : source.World().brushes) {
        if (brush.portal == portal) return brush.place;
    }
    return source.World().place;
}

void FindAreas(const MapTree& tree, const RegionFinder& finder, const MapSource& source, MapRegions& regions) {
    // The region of a portal isn't open, so the floods stop there and the space on either side
    // gets an area of its own.
    auto isOpen = [&](int region) { return regions.clusters[region] >= 0 && tree.regions[region].portal < 0; };
    int regionCount = static_cast<int>(tree.regions.size());
    // Areas are numbered from 1, which lets 0 mean not visited yet. Two rooms with a portal
    // between them become 1 and 2, and areaCount ends as 3.
    for (int region = 0; region < regionCount; ++region) {
        if (regions.areas[region] == 0 && isOpen(region))
            finder.Flood(region, regions.areas, regions.areaCount++, isOpen);
    }

    std::map<int, std::set<int>> joined; // areas on both sides of each portal
    // A portal may be cut into several regions; their neighbours are gathered under its number, so
    // that it still counts as one.
    for (int region = 0; region < regionCount; ++region) {
        int portal = tree.regions[region].portal;
        if (portal < 0 || regions.clusters[region] < 0) continue;
        for (int next : finder.Neighbours(region)) {
            if (isOpen(next)) joined[portal].insert(regions.areas[next]);
        }
    }
    for (const auto& [portal, areas] : joined) {
        // A single area means that a way leads around the portal, or that just one side of it is
        // open.
        if (areas.size() != 2) {
            const SourcePlace& place = PlaceOfPortal(source, portal);
            throw SourceError(place, fmt::format("a portal must divide two areas, this one touches {}", areas.size()));
        }
        regions.doors.push_back({portal, {*areas.begin(), *areas.rbegin()}});
    }
    // The portal's own regions were left out of the floods; they join the lower of the two areas,
    // as the set is sorted.
    for (int region = 0; region < regionCount; ++region) {
        int portal = tree.regions[region].portal;
        if (portal >= 0 && regions.clusters[region] >= 0) regions.areas[region] = *joined[portal].begin();
    }
}

} // namespace

MapRegions FindRegions(const PlaneTable& planes, const MapTree& tree, const MapSource& source, MapShape shape) {
    RegionFinder finder(tree);
    MapRegions regions;
    regions.clusters.resize(tree.regions.size(), -1);
    regions.areas.resize(tree.regions.size());
    // Unless the map is closed, all regions count as inside and nothing is flooded from the
    // entities.
    std::vector<int> inside(tree.regions.size(), 1);
    if (shape == MapShape::Closed) inside = FindInside(planes, tree, finder, source);
    for (size_t region = 0; region < tree.regions.size(); ++region) {
        if (inside[region] && !tree.regions[region].isSolid) regions.clusters[region] = regions.clusterCount++;
    }
    FindAreas(tree, finder, source, regions);
    return regions;
}
