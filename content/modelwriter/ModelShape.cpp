#include "modelwriter/ModelShape.h"

#include "foundation/Quaternions.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

namespace {

// A place within a material's field, kept off its edges so that neighbours don't show from afar.
Vector2 InField(ModelShape::Material material, float u, float v) {
    constexpr float Size = 1.0f / ModelShape::Material::FieldsPerRow, Margin = 0.06f;
    const auto within = [&](float value) {
        return Margin + std::clamp(value, 0.0f, 1.0f) * (static_cast<float>(material.span) - 2 * Margin);
    };
    return {(static_cast<float>(material.column) + within(u)) * Size,
            (static_cast<float>(material.row) + within(v)) * Size};
}

Vector3 AnySideOf(Vector3 axis) {
    return Normalized(Cross(axis, std::fabs(axis.z) < 0.9f ? Vector3{0, 0, 1} : Vector3{1, 0, 0}));
}

Vector3 Around(Vector3 side, Vector3 other, int step, int steps) {
    const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(step) / static_cast<float>(steps);
    return side * std::cos(angle) + other * std::sin(angle);
}

// How much of a material's field a length covers: small things show a part of it.
float Share(float length) {
    constexpr float WholeField = 24;
    return std::min(length / WholeField, 1.0f);
}

} // namespace

Matrix4x4 TurnMatrix(float yaw, float pitch, float roll) {
    return Matrix4x4::Rotate(EulerRotation({0, 0, yaw}) * EulerRotation({0, pitch, 0}) * EulerRotation({roll, 0, 0}));
}

int ModelShape::AddVertex(Vector3 position, Vector3 normal) {
    vertices.push_back({position, normal, part, part});
    return static_cast<int>(vertices.size()) - 1;
}

int ModelShape::AddVertex(const Ring& ring, Vector3 position, Vector3 normal) {
    vertices.push_back({position, normal, ring.part, ring.otherPart});
    return static_cast<int>(vertices.size()) - 1;
}

void ModelShape::AddBox(Material material, Vector3 mins, Vector3 maxs, float topScale) {
    const Vector3 middle = (mins + maxs) * 0.5f;
    const auto corner = [&](int x, int y, int z) {
        Vector3 place{x ? maxs.x : mins.x, y ? maxs.y : mins.y, z ? maxs.z : mins.z};
        if (z)
            place = {middle.x + (place.x - middle.x) * topScale, middle.y + (place.y - middle.y) * topScale, place.z};
        return place;
    };
    // clockwise as seen from outside, the upper left corner first
    const std::array<std::array<Vector3, 4>, 6> sides = {{
        {corner(1, 0, 1), corner(1, 1, 1), corner(1, 1, 0), corner(1, 0, 0)},
        {corner(0, 1, 1), corner(0, 0, 1), corner(0, 0, 0), corner(0, 1, 0)},
        {corner(1, 1, 1), corner(0, 1, 1), corner(0, 1, 0), corner(1, 1, 0)},
        {corner(0, 0, 1), corner(1, 0, 1), corner(1, 0, 0), corner(0, 0, 0)},
        {corner(0, 1, 1), corner(1, 1, 1), corner(1, 0, 1), corner(0, 0, 1)},
        {corner(0, 0, 0), corner(1, 0, 0), corner(1, 1, 0), corner(0, 1, 0)},
    }};
    for (const auto& side : sides) {
        const Vector3 normal = Normalized(Cross(side[2] - side[0], side[1] - side[0]));
        const float width = Share(Distance(side[0], side[1])), height = Share(Distance(side[1], side[2]));
        const Vector2 places[] = {{0, 0}, {width, 0}, {width, height}, {0, height}};
        Face face{mesh, true, {}};
        for (int i = 0; i < 4; ++i)
            face.corners.push_back({AddVertex(side[i], normal), InField(material, places[i].x, places[i].y)});
        faces.push_back(std::move(face));
    }
}

void ModelShape::AddDisc(Material material, Vector3 centre, Vector3 axis, Vector3 side, float radius, int sides) {
    if (radius <= 0) return;
    const Vector3 other = Cross(side, axis); // clockwise as seen against the axis
    Face face{mesh, true, {}};
    for (int i = 0; i < sides; ++i) {
        const Vector3 way = Around(side, other, i, sides);
        const float u = 0.5f + Dot(way, side) * 0.5f, v = 0.5f + Dot(way, other) * 0.5f;
        const float share = Share(2 * radius);
        face.corners.push_back({AddVertex(centre + way * radius, axis), InField(material, u * share, v * share)});
    }
    faces.push_back(std::move(face));
}

void ModelShape::AddRod(Material material, Vector3 from, Vector3 to, float fromRadius, float toRadius, int sides) {
    const Vector3 axis = Normalized(to - from), side = AnySideOf(axis), other = Cross(axis, side);
    const float length = Distance(from, to),
                width = Share(2 * std::numbers::pi_v<float> * std::max(fromRadius, toRadius));
    Face wall{mesh, false, {}};
    for (int i = 0; i <= sides; ++i) {
        const Vector3 way = Around(side, other, i, sides);
        const Vector3 normal = Normalized(way * length + axis * (fromRadius - toRadius));
        const float u = width * static_cast<float>(i) / static_cast<float>(sides);
        wall.corners.push_back({AddVertex(from + way * fromRadius, normal), InField(material, u, Share(length))});
        wall.corners.push_back({AddVertex(to + way * toRadius, normal), InField(material, u, 0)});
    }
    faces.push_back(std::move(wall));
    AddDisc(material, from, -axis, side, fromRadius, sides);
    AddDisc(material, to, axis, side, toRadius, sides);
}

void ModelShape::AddBall(Material material, Vector3 centre, Vector3 radii, int sides) {
    const int rings = std::max(sides / 2, 3);
    const auto add = [&](Face& band, int ring, int step) {
        const float tilt = std::numbers::pi_v<float> * static_cast<float>(ring) / static_cast<float>(rings);
        const Vector3 level = Around({1, 0, 0}, {0, 1, 0}, step, sides);
        const Vector3 way{level.x * std::sin(tilt), level.y * std::sin(tilt), -std::cos(tilt)};
        const Vector3 normal = Normalized(Vector3{way.x / radii.x, way.y / radii.y, way.z / radii.z});
        const float u = static_cast<float>(step) / static_cast<float>(sides), v = 1 - tilt / std::numbers::pi_v<float>;
        const Vector3 place = centre + Vector3{way.x * radii.x, way.y * radii.y, way.z * radii.z};
        band.corners.push_back({AddVertex(place, normal), InField(material, u, v)});
    };
    for (int ring = 0; ring < rings; ++ring) {
        Face band{mesh, false, {}};
        for (int step = 0; step <= sides; ++step) {
            add(band, ring, step);
            add(band, ring + 1, step);
        }
        faces.push_back(std::move(band));
    }
}

void ModelShape::AddSkin(Material material, const std::vector<Ring>& rings, int sides, float top, float bottom) {
    const auto at = [&](const Ring& ring, int side) {
        const Vector3 way = Around({-1, 0, 0}, {0, -1, 0}, side, sides); // from the back by the right side
        return ring.centre + Vector3{way.x * ring.length, way.y * ring.width, 0};
    };
    std::vector<std::vector<Corner>> corners(rings.size());
    for (size_t i = 0; i < rings.size(); ++i) {
        const Ring &above = rings[i == 0 ? 0 : i - 1], &below = rings[std::min(i + 1, rings.size() - 1)];
        for (int side = 0; side <= sides; ++side) {
            const Vector3 around = at({{}, rings[i].length, rings[i].width, 0, 0}, side + 1) -
                                   at({{}, rings[i].length, rings[i].width, 0, 0}, side - 1);
            const Vector3 normal = Normalized(Cross(around, at(above, side) - at(below, side)));
            const Vector3 place = at(rings[i], side);
            const float u = static_cast<float>(side) / static_cast<float>(sides);
            corners[i].push_back(
                {AddVertex(rings[i], place, normal), InField(material, u, (top - place.z) / (top - bottom))});
        }
    }
    for (size_t i = 1; i < rings.size(); ++i) {
        Face band{mesh, false, {}};
        for (int side = 0; side <= sides; ++side) {
            band.corners.push_back(corners[i][side]);
            band.corners.push_back(corners[i - 1][side]);
        }
        faces.push_back(std::move(band));
    }
    for (const bool isTop : {true, false}) {
        const Ring& ring = isTop ? rings.front() : rings.back();
        Face lid{mesh, true, {}};
        for (int i = 0; i < sides; ++i) {
            const int side = isTop ? sides - i : i; // clockwise as seen from outside
            lid.corners.push_back({AddVertex(ring, at(ring, side), {0, 0, isTop ? 1.0f : -1.0f}),
                                   corners[isTop ? 0 : rings.size() - 1][side].place});
        }
        if (ring.length > 0) faces.push_back(std::move(lid));
    }
}

void ModelShape::Add(const ModelShape& other, const Matrix4x4& place) {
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
