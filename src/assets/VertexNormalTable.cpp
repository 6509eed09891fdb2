/*
 * Computes unit vectors spread over a sphere: it halves the edges of an icosahedron's triangles
 * twice and pushes each corner out to length 1. VertexNormals builds the table at its first call
 * and returns the same one from then on. Entries are chosen by number, so the order of Corners,
 * Faces and the calls in Split is part of the result.
 */
#include "assets/VertexNormalTable.h"

#include <cmath>

namespace {

constexpr float X = 0.525731112f, Z = 0.850650808f;
constexpr Vector3 Corners[] = {{-X, 0, Z}, {X, 0, Z},   {-X, 0, -Z}, {X, 0, -Z}, {0, Z, X},  {0, Z, -X},
                               {0, -Z, X}, {0, -Z, -X}, {Z, X, 0},   {-Z, X, 0}, {Z, -X, 0}, {-Z, -X, 0}};
constexpr int Faces[][3] = {{0, 4, 1}, {0, 9, 4},  {9, 5, 4},  {4, 5, 8},  {4, 8, 1},  {8, 10, 1}, {8, 3, 10},
                            {5, 3, 8}, {5, 2, 3},  {2, 7, 3},  {7, 10, 3}, {7, 6, 10}, {7, 11, 6}, {11, 0, 6},
                            {0, 1, 6}, {6, 1, 10}, {9, 0, 11}, {9, 11, 2}, {9, 2, 5},  {7, 2, 11}};

float ToSixDecimals(float value) {
    return static_cast<float>(std::round(static_cast<double>(value) * 1e6) / 1e6);
}

void Add(std::vector<Vector3>& table, Vector3 point) {
    const Vector3 unit = point / Length(point);
    // Neighbouring triangles share corners, so the same direction turns up repeatedly, perhaps
    // with slightly different rounding. The first one keeps its place in the table.
    for (const Vector3& known : table)
        if (Distance(known, unit) < 1e-4f) return;
    table.push_back({ToSixDecimals(unit.x), ToSixDecimals(unit.y), ToSixDecimals(unit.z)});
}

// The order in which the halved triangles use their corners is the order of the table.
void Split(std::vector<Vector3>& table, Vector3 a, Vector3 b, Vector3 c, int depth) {
    if (depth == 0) {
        for (Vector3 corner : {a, b, c})
            Add(table, corner);
        return;
    }
    // The midpoints stay on the flat triangle and are brought to length 1 only in Add. Doing it
    // here would make the second halving yield other directions.
    const Vector3 ab = (a + b) * 0.5f, bc = (b + c) * 0.5f, ca = (c + a) * 0.5f;
    Split(table, a, ab, ca, depth - 1);
    Split(table, b, bc, ab, depth - 1);
    Split(table, c, ca, bc, depth - 1);
    Split(table, ab, bc, ca, depth - 1);
}

std::vector<Vector3> MakeTable() {
    std::vector<Vector3> table;
    // Depth 2 makes 16 triangles of each face: 20 * 16 * 3 = 960 corners, of which 162 differ.
    for (const auto& [a, b, c] : Faces)
        Split(table, Corners[a], Corners[b], Corners[c], 2);
    return table;
}

} // namespace

const std::vector<Vector3>& VertexNormals() {
    static const std::vector<Vector3> table = MakeTable();
    return table;
}
