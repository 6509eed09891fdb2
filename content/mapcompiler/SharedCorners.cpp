/*
 * Adds corners to faces wherever a corner of some face lies on their edges. ShareCorners first
 * gathers all corners in a CornerGrid, then walks the edges of each face and inserts what the grid
 * finds along them. A face that gained corners is turned so that its fan starts at a usable one.
 * If there is none, it is divided into several faces around its middle.
 */
#include "mapcompiler/SharedCorners.h"

#include <algorithm>
#include <iterator>
#include <span>
#include <tuple>
#include <unordered_map>

namespace {

constexpr float CellSize = 64;
constexpr float Tolerance = 0.05f;

// Finds the corners near an edge without looking at all of them.
class CornerGrid {
public:
    // Corners closer than the tolerance are kept once, but only within a cell; two on either side
    // of a cell border both stay.
    void Add(Vector3 corner) {
        std::vector<Vector3>& cell = cells[Key(Cell(corner.x), Cell(corner.y), Cell(corner.z))];
        bool isKnown =
            std::any_of(cell.begin(), cell.end(), [&](Vector3 other) { return Distance(other, corner) < Tolerance; });
        if (!isKnown) cell.push_back(corner);
    }

    // Between the ends of an edge, in order from the first.
    std::vector<Vector3> Along(Vector3 from, Vector3 to) const {
        Vector3 way = to - from;
        float length = Length(way);
        // The ends leave no room for a corner on so short an edge, and a length of 0 must not
        // become a divisor below.
        if (length < 2 * Tolerance) return {};
        way = way / length;
        Bounds box;
        box.Add(from);
        box.Add(to);
        std::vector<std::pair<float, Vector3>> found;
        // The box is widened because a corner that belongs to the edge may sit just across a cell
        // border: for an edge at y = 64, one at 63.98 is in the cell before.
        for (int x = Cell(box.mins.x - Tolerance); x <= Cell(box.maxs.x + Tolerance); ++x) {
            for (int y = Cell(box.mins.y - Tolerance); y <= Cell(box.maxs.y + Tolerance); ++y) {
                for (int z = Cell(box.mins.z - Tolerance); z <= Cell(box.maxs.z + Tolerance); ++z) {
                    auto cell = cells.find(Key(x, y, z));
                    if (cell == cells.end()) continue;
                    for (Vector3 corner : cell->second) {
                        float place = Dot(corner - from, way);
                        // The edge's own ends are in the grid as well, or a corner merged with
                        // them, and must not be inserted again.
                        bool isBetween = place > 2 * Tolerance && place < length - 2 * Tolerance;
                        if (isBetween && Distance(corner, from + way * place) < Tolerance)
                            found.push_back({place, corner});
                    }
                }
            }
        }
        std::sort(found.begin(), found.end(), [](const auto& a, const auto& b) { return a.first < b.first; });
        std::vector<Vector3> corners;
        for (const auto& [place, corner] : found)
            corners.push_back(corner);
        return corners;
    }

private:
    static int Cell(float x) { return static_cast<int>(std::floor(x / CellSize)); }
    // Keys stay distinct while y and z each span fewer than 4096 cells, which is 262144 units.
    static int64_t Key(int x, int y, int z) { return (int64_t{x} * 4096 + y) * 4096 + z; }

    std::unordered_map<int64_t, std::vector<Vector3>> cells;
};

// Faces are drawn as a fan around their first corner, which therefore mustn't lie in line with its next two neighbours
// on either side. False when no corner will do.
bool StartWhereTheFanOpens(Polygon& shape) {
    size_t count = shape.size();
    auto isBent = [&](size_t a, size_t b, size_t c) {
        Vector3 first = Normalized(shape[b % count] - shape[a % count]);
        return Length(Cross(first, Normalized(shape[c % count] - shape[b % count]))) > 0.001f;
    };
    for (size_t start = 0; start < count; ++start) {
        // The first and the last triangle of the fan must both have an area. A square with one
        // added corner amid each edge can't start at its old corners, but can at an added one.
        // With two added on each edge no start will do.
        if (!isBent(start, start + 1, start + 2) || !isBent(start + count - 2, start + count - 1, start)) continue;
        std::rotate(shape.begin(), shape.begin() + static_cast<ptrdiff_t>(start), shape.end());
        return true;
    }
    return false;
}

// Convex pieces with one more corner in the middle, where their fans begin.
std::vector<Polygon> DivideAroundMiddle(const Polygon& shape) {
    const Vector3 middle = Centre(shape);
    Vector3 normal;
    for (size_t i = 0; i < shape.size(); ++i)
        normal += Cross(shape[i] - middle, shape[(i + 1) % shape.size()] - middle);
    std::vector<Polygon> pieces;
    // Each piece begins at the corner where the last one ended, so they share that edge. A square
    // with two added corners on each edge, 12 in all, gives the pieces 0 to 5, 5 to 10 and 10 to
    // 0: corner 6 lies exactly opposite corner 0 and no longer opens.
    for (size_t first = 0; first < shape.size();) {
        auto opensTo = [&](size_t corner) { // by less than half a turn
            return Dot(Cross(shape[first] - middle, shape[corner % shape.size()] - middle), normal) > 0;
        };
        Polygon piece{middle, shape[first]};
        size_t last = first;
        do
            piece.push_back(shape[++last % shape.size()]);
        while (last < shape.size() && opensTo(last + 1));
        pieces.push_back(std::move(piece));
        first = last;
    }
    return pieces;
}

} // namespace

void ShareCorners(std::vector<BuiltFace>& faces) {
    CornerGrid grid;
    for (const BuiltFace& face : faces) {
        for (Vector3 corner : face.shape)
            grid.Add(corner);
    }
    // New faces wait here, since growing the vector during the loop would invalidate the reference
    // to the current face.
    std::vector<BuiltFace> more;
    for (BuiltFace& face : faces) {
        Polygon shape;
        for (size_t i = 0; i < face.shape.size(); ++i) {
            shape.push_back(face.shape[i]);
            std::vector<Vector3> between = grid.Along(face.shape[i], face.shape[(i + 1) % face.shape.size()]);
            shape.insert(shape.end(), between.begin(), between.end());
        }
        if (shape.size() == face.shape.size()) continue;
        face.shape = std::move(shape);
        if (StartWhereTheFanOpens(face.shape)) continue;
        std::vector<Polygon> pieces = DivideAroundMiddle(face.shape);
        // The first piece takes the place of the old face, so the faces already there keep their
        // indices.
        face.shape = std::move(pieces.front());
        for (Polygon& piece : std::span(pieces).subspan(1))
            more.push_back({face.plane, face.textureInfo, std::move(piece), face.leaves});
    }
    std::ranges::move(more, std::back_inserter(faces));
}
