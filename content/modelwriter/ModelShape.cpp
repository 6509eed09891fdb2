/*
 * Builds simple bodies as vertices and faces, each face a fan or a strip of corners that pair a
 * vertex index with a place in the shared picture. Bodies are appended to the same two lists under
 * the shape's current mesh and, unless a ring names its own, its current part, so both must be set
 * beforehand. Rows of corners become strips through AddBand, flat ends become fans. Push and
 * AddMask work on what is already there, so they come after the skin they change.
 */
#include "modelwriter/ModelShape.h"

#include "foundation/Quaternions.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <numbers>

namespace {

// The axis must have length 1. A helper almost parallel to it would give a cross product near
// zero, without a usable direction; so from |z| = 0.9 on, x takes the place of z.
Vector3 AnySideOf(Vector3 axis) {
    return Normalized(Cross(axis, std::fabs(axis.z) < 0.9f ? Vector3{0, 0, 1} : Vector3{1, 0, 0}));
}

Vector3 Around(Vector3 side, Vector3 other, float share) {
    const float angle = 2 * std::numbers::pi_v<float> * share;
    return side * std::cos(angle) + other * std::sin(angle);
}

Vector3 Around(Vector3 side, Vector3 other, int step, int steps) {
    return Around(side, other, static_cast<float>(step) / static_cast<float>(steps));
}

} // namespace

// The default size of 0.25 gives a margin of 0.015, so u from 0 to 1 runs from left + 0.015 to
// left + 0.235. Values beyond 0 to 1 stick to the edge instead of reaching into a neighbour.
Vector2 ModelShape::Material::At(float u, float v) const {
    constexpr float widest = 0.015f; // kept off the field's edges, so that neighbours don't show from afar
    const float margin = std::min(widest, 0.06f * size);
    const auto within = [&](float value) { return margin + std::clamp(value, 0.0f, 1.0f) * (size - 2 * margin); };
    return {left + within(u), top + within(v)};
}

float ModelShape::Material::Share(float length) const {
    return std::min(length / reach, 1.0f);
}

Matrix4x4 TurnMatrix(float yaw, float pitch, float roll) {
    return Matrix4x4::Rotate(EulerRotation({0, 0, yaw}) * EulerRotation({0, pitch, 0}) * EulerRotation({roll, 0, 0}));
}

// Both parts are the same, so the averaging in ModelSource::Pose moves the vertex with this part
// alone.
int ModelShape::AddVertex(Vector3 position, Vector3 normal) {
    vertices.push_back({position, normal, part, part});
    return static_cast<int>(vertices.size()) - 1;
}

int ModelShape::AddVertex(const Ring& ring, Vector3 position, Vector3 normal) {
    vertices.push_back({position, normal, ring.part, ring.otherPart});
    return static_cast<int>(vertices.size()) - 1;
}

void ModelShape::AddBox(Material material, Vector3 mins, Vector3 maxs, float topScale) {
    const Vector3 half = (maxs - mins) * 0.5f;
    const float smallest = std::min({half.x, half.y, half.z}), edge = std::clamp(0.08f * smallest, 0.02f, 0.5f);
    ModelShape bar;
    // Add keeps the parts and meshes of what it copies, so the bar must carry them from the start.
    bar.mesh = mesh;
    bar.part = part;
    const auto add = [&](float length, float width, float height, const Matrix4x4& turn) {
        // Only the far end is scaled by topScale, so a box with a different top must stand
        // upright, whichever side is longest: a pitch of -90 raises +x to +z.
        bar.AddBar(material, {{{-length, 0, 0}, height, width}, {{length, 0, 0}, height * topScale, width * topScale}},
                   edge);
        Add(bar, Matrix4x4::Translate((mins + maxs) * 0.5f) * turn);
    };
    // Lengthwise, as its grain runs.
    if (topScale != 1 || half.z > std::max(half.x, half.y)) add(half.z, half.y, half.x, TurnMatrix(0, -90, 0));
    else if (half.y > half.x) add(half.y, half.x, half.z, TurnMatrix(90, 0, 0));
    else add(half.x, half.y, half.z, {});
}

void ModelShape::AddDisc(Material material, Vector3 centre, Vector3 axis, Vector3 side, float radius, int sides) {
    if (radius <= 0) return;
    const Vector3 other = Cross(side, axis); // clockwise as seen against the axis
    Face face{mesh, true, {}};
    for (int i = 0; i < sides; ++i) {
        const Vector3 way = Around(side, other, i, sides);
        const float u = 0.5f + Dot(way, side) * 0.5f, v = 0.5f + Dot(way, other) * 0.5f;
        // A disc of radius 6 is 12 wide, so with a reach of 24 it shows half the field: u goes up
        // to 0.5, v from 1/12 to about 0.54.
        const float share = material.Share(2 * radius);
        face.corners.push_back(
            {AddVertex(centre + way * radius, axis), material.At(u * share, WornShare + (1 - WornShare) * v * share)});
    }
    faces.push_back(std::move(face));
}

void ModelShape::AddRod(Material material, Vector3 from, Vector3 to, float fromRadius, float toRadius, int sides) {
    const Vector3 axis = Normalized(to - from), side = AnySideOf(axis), other = Cross(axis, side);
    const float length = Distance(from, to),
                width = material.Share(2 * std::numbers::pi_v<float> * std::max(fromRadius, toRadius));
    Face wall{mesh, false, {}};
    // One step more than there are sides: the last pair lies on the first but has the far end of
    // v, so the material doesn't run backwards across the last side.
    for (int i = 0; i <= sides; ++i) {
        const Vector3 way = Around(side, other, i, sides);
        // Leans the normal toward the thinner end. A cone of length 4 that narrows from radius 3
        // to 0 gets 4 parts outward and 3 along the axis, thus 0.8 and 0.6.
        const Vector3 normal = Normalized(way * length + axis * (fromRadius - toRadius));
        const float v = WornShare + (1 - WornShare) * width * static_cast<float>(i) / static_cast<float>(sides);
        wall.corners.push_back({AddVertex(from + way * fromRadius, normal), material.At(0, v)});
        wall.corners.push_back({AddVertex(to + way * toRadius, normal), material.At(material.Share(length), v)});
    }
    faces.push_back(std::move(wall));
    AddDisc(material, from, -axis, side, fromRadius, sides);
    AddDisc(material, to, axis, side, toRadius, sides);
}

void ModelShape::AddBall(Material material, Vector3 centre, Vector3 radii, int sides) {
    const int rings = std::max(sides / 2, 3);
    std::vector<Corner> above, below;
    for (int ring = 0; ring <= rings; ++ring) {
        const float tilt = std::numbers::pi_v<float> * static_cast<float>(ring) / static_cast<float>(rings);
        above.clear();
        for (int step = 0; step <= sides; ++step) {
            const Vector3 level = Around({1, 0, 0}, {0, 1, 0}, step, sides);
            const Vector3 way{level.x * std::sin(tilt), level.y * std::sin(tilt), -std::cos(tilt)};
            // Divided by the radii, not multiplied: on a flattened ball the normals turn toward
            // the short axis. No radius may be 0.
            const Vector3 normal = Normalized(Vector3{way.x / radii.x, way.y / radii.y, way.z / radii.z});
            const Vector3 place = centre + Vector3{way.x * radii.x, way.y * radii.y, way.z * radii.z};
            const float u = static_cast<float>(step) / static_cast<float>(sides);
            above.push_back({AddVertex(place, normal), material.At(u, 1 - tilt / std::numbers::pi_v<float>)});
        }
        if (ring > 0) AddBand(below, above);
        std::swap(above, below);
    }
}

// Needs at least two joints, and neighbours at different places, since directions and slopes are
// taken from the distances between them.
void ModelShape::AddTube(Material material, const std::vector<Joint>& joints, int sides) {
    // Two extra rings round off each end: with radius 2 they lie 1.2 and 2 beyond it, with radii
    // of 1.6 and 0.1. As 0.6 and 0.8 mark a point on the unit circle, the cap follows a half ball.
    const auto beyond = [](const Joint& end, const Joint& before, float far, float width) {
        return Joint{end.place + Normalized(end.place - before.place) * (far * end.radius), width * end.radius};
    };
    const Joint &first = joints.front(), &second = joints[1], &last = joints.back(), &lastButOne = joints.end()[-2];
    std::vector<Joint> rings{beyond(first, second, 1, 0.05f), beyond(first, second, 0.6f, 0.8f)};
    rings.insert(rings.end(), joints.begin(), joints.end());
    rings.insert(rings.end(), {beyond(last, lastButOne, 0.6f, 0.8f), beyond(last, lastButOne, 1, 0.05f)});

    const float width = material.Share(2 * std::numbers::pi_v<float> * first.radius);
    Vector3 side = AnySideOf(Normalized(second.place - first.place));
    std::vector<Corner> before, now;
    float length = 0;
    for (size_t i = 0; i < rings.size(); ++i) {
        const Joint &from = rings[i == 0 ? 0 : i - 1], &to = rings[std::min(i + 1, rings.size() - 1)];
        const Vector3 axis = Normalized(to.place - from.place);
        // Carries the last ring's side over, less what points along the new axis. AnySideOf for
        // each ring could switch its helper midway along a bend.
        side = Normalized(side - axis * Dot(side, axis)); // so that it isn't twisted
        const float narrowing = (from.radius - to.radius) / Distance(from.place, to.place);
        length += Distance(from.place, rings[i].place);
        now.clear();
        for (int step = 0; step <= sides; ++step) {
            const Vector3 way = Around(side, Cross(axis, side), step, sides);
            const float v = WornShare + width * static_cast<float>(step) / static_cast<float>(sides);
            now.push_back({AddVertex(rings[i].place + way * rings[i].radius, Normalized(way + axis * narrowing)),
                           material.At(material.Share(length), v)});
        }
        if (i > 0) AddBand(before, now);
        std::swap(before, now);
    }
}

// A strip between two rows of corners that run anticlockwise as seen from above.
void ModelShape::AddBand(const std::vector<Corner>& below, const std::vector<Corner>& above) {
    Face band{mesh, false, {}};
    for (size_t i = 0; i < below.size(); ++i) {
        band.corners.push_back(below[i]);
        band.corners.push_back(above[i]);
    }
    faces.push_back(std::move(band));
}

float ModelShape::Crowded(float share, float front) {
    constexpr float turn = 2 * std::numbers::pi_v<float>;
    return share + front * std::sin(turn * share) / turn;
}

// Rings come from the top down, so each band takes the later ring as its lower row. Top and bottom
// must differ, as heights are divided by their difference.
void ModelShape::AddSkin(Material material, const std::vector<Ring>& rings, int sides, float top, float bottom,
                         float front) {
    const auto at = [&](const Ring& ring, int side) {
        const float share = Crowded(static_cast<float>(side) / static_cast<float>(sides), front);
        const Vector3 way = Around({-1, 0, 0}, {0, -1, 0}, share); // from the back by the right side
        return ring.centre + Vector3{way.x * ring.length, way.y * ring.width, 0};
    };
    std::vector<std::vector<Corner>> corners(rings.size());
    for (size_t i = 0; i < rings.size(); ++i) {
        const Ring &above = rings[i == 0 ? 0 : i - 1], &below = rings[std::min(i + 1, rings.size() - 1)];
        for (int side = 0; side <= sides; ++side) {
            // The direction along the ring is taken between the neighbours on both sides. Sides -1
            // and sides + 1 wrap round the circle, so both columns at the seam in the back get
            // matching normals.
            const Vector3 around = at({{}, rings[i].length, rings[i].width, 0, 0}, side + 1) -
                                   at({{}, rings[i].length, rings[i].width, 0, 0}, side - 1);
            const Vector3 normal = Normalized(Cross(around, at(above, side) - at(below, side)));
            const Vector3 place = at(rings[i], side);
            // Even steps, although the places are crowded, so the material is drawn together along
            // with the sides. With top 60 and bottom 40, a height of 45 gives v = 0.75.
            const float u = static_cast<float>(side) / static_cast<float>(sides);
            corners[i].push_back(
                {AddVertex(rings[i], place, normal), material.At(u, (top - place.z) / (top - bottom))});
        }
    }
    for (size_t i = 1; i < rings.size(); ++i)
        AddBand(corners[i], corners[i - 1]);
    for (const bool isTop : {true, false}) {
        const Ring& ring = isTop ? rings.front() : rings.back();
        Face lid{mesh, true, {}};
        for (int i = 0; i < sides; ++i) {
            const int side = isTop ? sides - i : i; // clockwise as seen from outside
            // The lid has its own vertices for a flat normal, but takes its picture places from
            // the skin's rim, so the colours continue across the edge.
            lid.corners.push_back({AddVertex(ring, at(ring, side), {0, 0, isTop ? 1.0f : -1.0f}),
                                   corners[isTop ? 0 : rings.size() - 1][side].place});
        }
        if (ring.length > 0) faces.push_back(std::move(lid));
    }
}

// Vertices within an ellipsoid move by the square of their nearness: halfway out, near is 0.75 and
// the move 0.5625 of way. No component of reach may be 0.
void ModelShape::Push(Vector3 place, Vector3 reach, Vector3 way) {
    std::vector<bool> isMoved(vertices.size());
    for (size_t i = 0; i < vertices.size(); ++i) {
        const Vector3 off = vertices[i].position - place;
        const float near = 1 - SqrLength(Vector3{off.x / reach.x, off.y / reach.y, off.z / reach.z});
        if (near <= 0) continue;
        // Depends on the place alone, so vertices that share one, as at a skin's seam, stay
        // together.
        vertices[i].position += way * (near * near);
        isMoved[i] = true;
    }
    SmoothNormals(isMoved);
}

void ModelShape::AddMask(Material material, Vector3 mins, Vector3 maxs, float depth, Vector2 aside, float frown) {
    const Vector2 field = material.At(1, 1) - material.At(0, 0), shift{field.x * aside.x, field.y * aside.y};
    const auto isWithin = [&](const Corner& corner) {
        const Vector3 at = vertices[corner.vertex].position;
        return at.x > mins.x && at.y > mins.y && at.z > mins.z && at.x < maxs.x && at.y < maxs.y && at.z < maxs.z;
    };
    const Vector3 middle = (mins + maxs) * 0.5f, reach = maxs - middle;
    const auto drawnDown = [&](Vector3 at) {
        // 1 in the middle, 0 at the box's sides, 0.25 halfway out in both directions. Taking v
        // from higher up in the picture makes it appear lower.
        const float near = (1 - std::fabs(at.y - middle.y) / reach.y) * (1 - std::fabs(at.z - middle.z) / reach.z);
        return Vector2{0, -frown * near * field.y};
    };
    std::map<int, int> copies; // of vertices
    const auto copy = [&](const Corner& corner) {
        // By value, because AddVertex may move the vertices in memory. The copy belongs to the
        // shape's current part, not to the part of the original.
        const Vertex vertex = vertices[corner.vertex];
        if (!copies.contains(corner.vertex))
            copies[corner.vertex] = AddVertex(vertex.position - Vector3{depth, 0, 0}, vertex.normal);
        return Corner{copies[corner.vertex], corner.place + shift + drawnDown(vertex.position)};
    };
    // Goes over a copy, as the loop appends to faces and must not visit its own new bands.
    for (const Face& face : std::vector(faces)) {
        Face band{mesh, false, {}};
        for (size_t i = 1; !face.isFan && i < face.corners.size(); i += 2)
            if (isWithin(face.corners[i - 1]) && isWithin(face.corners[i]))
                band.corners.insert(band.corners.end(), {copy(face.corners[i - 1]), copy(face.corners[i])});
        if (band.corners.size() > 2) faces.push_back(std::move(band));
    }
}

// Of the faces that have moved.
void ModelShape::SmoothNormals(const std::vector<bool>& isMoved) {
    // Sums the normals of the triangles at each vertex. The cross product grows with the area, so
    // large triangles count for more.
    std::vector<Vector3> normals(vertices.size());
    for (const Face& face : faces) {
        const auto moved = [&](const Corner& corner) { return isMoved[corner.vertex]; };
        if (std::ranges::none_of(face.corners, moved)) continue;
        for (size_t i = 2; i < face.corners.size(); ++i) {
            const int corners[] = {face.corners[face.isFan ? 0 : i - 2].vertex, face.corners[i - 1].vertex,
                                   face.corners[i].vertex};
            const Vector3 a = vertices[corners[0]].position;
            Vector3 normal = Cross(vertices[corners[1]].position - a, vertices[corners[2]].position - a);
            // The triangles of a strip turn alternately one way and the other; the old normal
            // tells which side is outside.
            if (Dot(normal, vertices[corners[1]].normal) < 0) normal = -normal;
            for (const int corner : corners)
                normals[corner] += normal;
        }
    }
    // Vertices that stayed may have been summed from only some of their faces, so they keep their
    // old normals.
    for (size_t i = 0; i < vertices.size(); ++i)
        if (isMoved[i]) vertices[i].normal = Normalized(normals[i]);
}

void ModelShape::Add(const ModelShape& other, const Matrix4x4& place) {
    // Shifts the indexes of the corners: with 100 vertices already here, corner vertex 3 of the
    // other shape becomes 103.
    const auto first = static_cast<int>(vertices.size());
    for (const Vertex& vertex : other.vertices)
        vertices.push_back({place.TransformPoint(vertex.position), Normalized(place.TransformDirection(vertex.normal)),
                            vertex.part, vertex.otherPart});
    for (Face face : other.faces) {
        for (Corner& corner : face.corners)
            corner.vertex += first;
        faces.push_back(std::move(face));
    }
}
