#include "mapcompiler/ClusterVisibility.h"

#include "assets/map/MapFormat.h"

#include <algorithm>
#include <cstring>
#include <numeric>

namespace {

using ClusterSet = std::vector<uint64_t>;

bool Contains(const ClusterSet& set, int cluster) {
    return set[cluster / 64] >> (cluster % 64) & 1;
}

void Insert(ClusterSet& set, int cluster) {
    set[cluster / 64] |= uint64_t{1} << (cluster % 64);
}

// One direction through an opening.
struct Gate {
    int target = 0;
    SourcePlane plane; // looks into the target
    Polygon shape;
    ClusterSet mayReach; // an upper bound of what can be seen through it
    ClusterSet sees;
    int steps = 0; // taken behind it
    bool isDone = false;
};

struct Sides {
    bool front = false, back = false;
};

// Where a polygon has corners; on neither side when all lie on the plane.
Sides SidesOf(const Polygon& polygon, const SourcePlane& plane) {
    Sides sides;
    for (Vector3 corner : polygon) {
        const float distance = plane.DistanceTo(corner);
        sides.front |= distance > PlaneTolerance;
        sides.back |= distance < -PlaneTolerance;
        if (sides.front && sides.back) break;
    }
    return sides;
}

// Follows lines of sight from gate to gate. What is left of a gate shrinks with each further one, since all lines must
// pass between the edges of those before; where nothing is left, sight ends. A hall full of pillars has more lines than
// anybody can follow: after many steps all that a gate may reach counts as seen.
class SightFinder {
public:
    SightFinder(int clusterCount, const std::vector<ClusterOpening>& openings);

    std::vector<ClusterSet> FindVisible();

private:
    struct Step {
        Polygon source, passed; // what is left of the first gate and of the latest one
        ClusterSet mayReach;
    };

    void FindReach(Gate& gate) const;
    void Follow(Gate& first, int cluster, const Step& step) const;
    template <class Keep>
    static void CutBetween(Polygon& shape, const Polygon& behind, const Polygon& ahead, const Keep& keep);

    int clusterCount;
    size_t words;
    std::vector<Gate> gates;
    std::vector<std::vector<int>> gatesOf;
};

SightFinder::SightFinder(int clusterCount, const std::vector<ClusterOpening>& openings)
    : clusterCount(clusterCount), words((clusterCount + 63) / 64), gatesOf(clusterCount) {
    for (const ClusterOpening& opening : openings) {
        for (int side = 0; side < 2; ++side) {
            gatesOf[opening.clusters[1 - side]].push_back(static_cast<int>(gates.size()));
            gates.push_back({.target = opening.clusters[side],
                             .plane = side == 0 ? opening.plane : opening.plane.Flipped(),
                             .shape = opening.shape,
                             .mayReach = ClusterSet(words),
                             .sees = ClusterSet(words)});
        }
    }
}

// Every cluster behind the gate that a chain of gates leads to which all look away from it.
void SightFinder::FindReach(Gate& gate) const {
    auto liesAhead = [](const Polygon& shape, const SourcePlane& plane) {
        return std::any_of(shape.begin(), shape.end(), [&](Vector3 p) { return plane.DistanceTo(p) > PlaneTolerance; });
    };
    std::vector<int> open{gate.target};
    Insert(gate.mayReach, gate.target);
    while (!open.empty()) {
        int cluster = open.back();
        open.pop_back();
        for (int index : gatesOf[cluster]) {
            const Gate& next = gates[index];
            if (Contains(gate.mayReach, next.target) || !liesAhead(next.shape, gate.plane)) continue;
            if (!liesAhead(gate.shape, next.plane.Flipped())) continue;
            Insert(gate.mayReach, next.target);
            open.push_back(next.target);
        }
    }
}

// Cuts a shape at every plane through an edge of the first of two others and a corner of the second that has the two on
// either side: what is left lies on the second one's side, or on that of the first.
template <class Keep>
void SightFinder::CutBetween(Polygon& shape, const Polygon& behind, const Polygon& ahead, const Keep& keep) {
    for (size_t i = 0; i < behind.size(); ++i) {
        const Vector3 edge = behind[(i + 1) % behind.size()] - behind[i];
        for (Vector3 corner : ahead) {
            const Vector3 normal = Cross(edge, corner - behind[i]);
            const float length = Length(normal);
            if (length < 0.1f) continue;
            SourcePlane plane{normal / length, Dot(normal / length, behind[i])};
            const Sides aheadSides = SidesOf(ahead, plane); // most planes cut it
            if (aheadSides.front && aheadSides.back) continue;
            const Sides behindSides = SidesOf(behind, plane);
            if (behindSides.front == behindSides.back) continue;
            if (behindSides.front ? aheadSides.front : aheadSides.back) continue;
            keep(shape, behindSides.front ? plane.Flipped() : plane);
            if (shape.empty()) return;
        }
    }
}

void SightFinder::Follow(Gate& first, int cluster, const Step& step) const {
    constexpr int mostSteps = 1000;
    if (first.steps == mostSteps) return;
    if (++first.steps == mostSteps) first.sees = first.mayReach;
    Insert(first.sees, cluster);
    for (int index : gatesOf[cluster]) {
        const Gate& gate = gates[index];
        if (!Contains(step.mayReach, gate.target)) continue;
        const ClusterSet& beyond = gate.isDone ? gate.sees : gate.mayReach;
        Step next{.source = {}, .passed = {}, .mayReach = ClusterSet(words)};
        bool hasNews = false;
        for (size_t i = 0; i < words; ++i) {
            next.mayReach[i] = step.mayReach[i] & beyond[i];
            hasNews = hasNews || (next.mayReach[i] & ~first.sees[i]);
        }
        if (!hasNews) continue;

        next.passed = gate.shape;
        KeepFront(next.passed, first.plane);
        if (next.passed.empty() || IsSliver(next.passed)) continue;
        next.source = step.source;
        KeepBack(next.source, gate.plane);
        if (next.source.empty() || IsSliver(next.source)) continue;
        if (!step.passed.empty()) {
            CutBetween(next.passed, next.source, step.passed, KeepFront);
            CutBetween(next.passed, step.passed, next.source, KeepBack);
            if (next.passed.empty() || IsSliver(next.passed)) continue;
        }
        Follow(first, gate.target, next);
    }
}

std::vector<ClusterSet> SightFinder::FindVisible() {
    for (Gate& gate : gates)
        FindReach(gate);
    // Those that reach little come first; their results cut the others short.
    auto reach = [](const Gate& gate) {
        return std::transform_reduce(gate.mayReach.begin(), gate.mayReach.end(), 0, std::plus(),
                                     [](uint64_t word) { return std::popcount(word); });
    };
    std::vector<std::pair<int, int>> order;
    for (size_t i = 0; i < gates.size(); ++i)
        order.push_back({reach(gates[i]), static_cast<int>(i)});
    std::sort(order.begin(), order.end());

    std::vector<ClusterSet> visible(clusterCount, ClusterSet(words));
    for (auto [size, index] : order) {
        Gate& gate = gates[index];
        Follow(gate, gate.target, {.source = gate.shape, .passed = {}, .mayReach = gate.mayReach});
        gate.isDone = true;
    }
    for (int cluster = 0; cluster < clusterCount; ++cluster) {
        Insert(visible[cluster], cluster);
        for (int index : gatesOf[cluster]) {
            for (size_t i = 0; i < words; ++i)
                visible[cluster][i] |= gates[index].sees[i];
        }
    }
    return visible;
}

std::vector<ClusterSet> FindHearable(const std::vector<ClusterSet>& visible) {
    std::vector<ClusterSet> hearable = visible;
    for (ClusterSet& row : hearable) {
        ClusterSet seen = row;
        for (size_t cluster = 0; cluster < visible.size(); ++cluster) {
            if (!Contains(seen, static_cast<int>(cluster))) continue;
            for (size_t i = 0; i < row.size(); ++i)
                row[i] |= visible[cluster][i];
        }
    }
    return hearable;
}

// A byte of eight clusters each; zero bytes stand as one zero and their number.
void AppendRow(std::vector<std::byte>& lump, const ClusterSet& row, int clusterCount) {
    std::vector<uint8_t> bytes(row.size() * 8);
    std::memcpy(bytes.data(), row.data(), bytes.size());
    bytes.resize((clusterCount + 7) / 8);
    for (size_t i = 0; i < bytes.size(); ++i) {
        lump.push_back(std::byte{bytes[i]});
        if (bytes[i] != 0) continue;
        size_t run = 1;
        while (run < 255 && i + run < bytes.size() && bytes[i + run] == 0)
            ++run;
        lump.push_back(static_cast<std::byte>(run));
        i += run - 1;
    }
}

} // namespace

std::vector<std::byte> BuildVisibility(int clusterCount, const std::vector<ClusterOpening>& openings) {
    std::vector<ClusterSet> visible = SightFinder(clusterCount, openings).FindVisible();
    std::vector<ClusterSet> hearable = FindHearable(visible);

    std::vector<MapFormat::VisibilityOffsets> offsets(clusterCount);
    std::vector<std::byte> lump(sizeof(int32_t) + sizeof(offsets[0]) * clusterCount);
    for (int cluster = 0; cluster < clusterCount; ++cluster) {
        offsets[cluster].visible = static_cast<int32_t>(lump.size());
        AppendRow(lump, visible[cluster], clusterCount);
        offsets[cluster].hearable = static_cast<int32_t>(lump.size());
        AppendRow(lump, hearable[cluster], clusterCount);
    }
    std::memcpy(lump.data(), &clusterCount, sizeof(int32_t));
    std::memcpy(lump.data() + sizeof(int32_t), offsets.data(), sizeof(offsets[0]) * clusterCount);
    return lump;
}
