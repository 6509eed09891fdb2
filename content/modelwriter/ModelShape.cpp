#include "modelwriter/ModelShape.h"

#include "foundation/Quaternions.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

namespace {

constexpr float Worn = 1.0f / 12; // of a material is for edges

// A place within a material's field, kept off its edges so that neighbours don't show from afar.
Vector2 InField(const ModelShape::Material& material, float u, float v) {
    constexpr float Margin = 0.015f; // of the whole picture's quarter
    const float margin = std::min(Margin, 0.06f * material.size);
    const auto within = [&](float value) {
        return margin + std::clamp(value, 0.0f, 1.0f) * (material.size - 2 * margin);
    };
    return {material.left + within(u), material.top + within(v)};
}

Vector3 AnySideOf(Vector3 axis) {
    return Normalized(Cross(axis, std::fabs(axis.z) < 0.9f ? Vector3{0, 0, 1} : Vector3{1, 0, 0}));
}

Vector3 Around(Vector3 side, Vector3 other, int step, int steps) {
    const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(step) / static_cast<float>(steps);
    return side * std::cos(angle) + other * std::sin(angle);
}

// How much of a material's field a length covers: small things show a part of it.
float Share(const ModelShape::Material& material, float length) {
    return std::min(length / material.reach, 1.0f);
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
    const Vector3 half = (maxs - mins) * 0.5f;
    const float smallest = std::min({half.x, half.y, half.z}), edge = std::clamp(0.08f * smallest, 0.02f, 0.5f);
    ModelShape bar;
    bar.mesh = mesh;
    bar.part = part;
    const auto add = [&](float length, float width, float height, const Matrix4x4& turn) {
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
        const float share = Share(material, 2 * radius);
        face.corners.push_back(
            {AddVertex(centre + way * radius, axis), InField(material, u * share, Worn + (1 - Worn) * v * share)});
    }
    faces.push_back(std::move(face));
}

void ModelShape::AddRod(Material material, Vector3 from, Vector3 to, float fromRadius, float toRadius, int sides) {
    const Vector3 axis = Normalized(to - from), side = AnySideOf(axis), other = Cross(axis, side);
    const float length = Distance(from, to),
                width = Share(material, 2 * std::numbers::pi_v<float> * std::max(fromRadius, toRadius));
    Face wall{mesh, false, {}};
    for (int i = 0; i <= sides; ++i) {
        const Vector3 way = Around(side, other, i, sides);
        const Vector3 normal = Normalized(way * length + axis * (fromRadius - toRadius));
        const float v = Worn + (1 - Worn) * width * static_cast<float>(i) / static_cast<float>(sides);
        wall.corners.push_back({AddVertex(from + way * fromRadius, normal), InField(material, 0, v)});
        wall.corners.push_back({AddVertex(to + way * toRadius, normal), InField(material, Share(material, length), v)});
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
            const Vector3 normal = Normalized(Vector3{way.x / radii.x, way.y / radii.y, way.z / radii.z});
            const Vector3 place = centre + Vector3{way.x * radii.x, way.y * radii.y, way.z * radii.z};
            const float u = static_cast<float>(step) / static_cast<float>(sides);
            above.push_back({AddVertex(place, normal), InField(material, u, 1 - tilt / std::numbers::pi_v<float>)});
        }
        if (ring > 0) AddBand(below, above);
        std::swap(above, below);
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

void ModelShape::AddBar(Material material, const std::vector<Ring>& sections, float edge) {
    // The corners of an octagon, two for each flat side: right, below, left, above.
    constexpr int Sides = 4;
    constexpr std::array<Vector3, Sides> Normals = {Vector3{0, -1, 0}, {0, 0, -1}, {0, 1, 0}, {0, 0, 1}};
    const auto at = [&](const Ring& section, float cut, int side, int end) {
        const Vector3 normal = Normals[side], along = Normals[(side + (end ? 1 : 3)) % Sides];
        const auto half = [&](Vector3 way) { return way.y != 0 ? section.width : section.length; };
        return section.centre + normal * half(normal) + along * std::max(half(along) - cut, 0.0f);
    };
    struct Section {
        std::array<std::array<int, 2>, Sides> vertices;
        float place;
    };
    std::vector<Section> rings;
    for (size_t i = 0; i < sections.size(); ++i) {
        Ring ring = sections[i];
        if (i == 0) ring.centre.x += edge;
        if (i + 1 == sections.size()) ring.centre.x -= edge;
        const Ring &before = sections[i == 0 ? 0 : i - 1], &after = sections[std::min(i + 1, sections.size() - 1)];
        Section& section = rings.emplace_back();
        section.place = Share(material, ring.centre.x - sections.front().centre.x);
        for (int side = 0; side < Sides; ++side)
            for (int end = 0; end < 2; ++end) {
                const float rise = Dot(at(after, edge, side, end) - at(before, edge, side, end), Normals[side]);
                const float run = std::max(after.centre.x - before.centre.x, 0.01f);
                section.vertices[side][end] =
                    AddVertex(at(ring, edge, side, end), Normalized(Normals[side] + Vector3{-rise / run, 0, 0}));
            }
    }
    const auto corner = [&](int vertex, float u, float v) { return Corner{vertex, InField(material, u, v)}; };
    for (size_t i = 1; i < rings.size(); ++i) {
        const Section &back = rings[i - 1], &front = rings[i];
        for (int side = 0; side < Sides; ++side) {
            const int next = (side + 1) % Sides;
            const float height = Worn + Share(material, Distance(vertices[back.vertices[side][0]].position,
                                                                 vertices[back.vertices[side][1]].position));
            faces.push_back(
                {mesh,
                 false,
                 {corner(back.vertices[side][0], back.place, Worn), corner(front.vertices[side][0], front.place, Worn),
                  corner(back.vertices[side][1], back.place, height),
                  corner(front.vertices[side][1], front.place, height)}});
            faces.push_back(
                {mesh,
                 false,
                 {corner(back.vertices[side][1], back.place, 0), corner(front.vertices[side][1], front.place, 0),
                  corner(back.vertices[next][0], back.place, Worn / 2),
                  corner(front.vertices[next][0], front.place, Worn / 2)}});
        }
    }
    // The ends, and the cut edges round them.
    for (const bool isFront : {false, true}) {
        const Ring& end = isFront ? sections.back() : sections.front();
        const Section& ring = isFront ? rings.back() : rings.front();
        const Ring inner{end.centre, std::max(end.length - edge, 0.01f), std::max(end.width - edge, 0.01f)};
        Face lid{mesh, true, {}}, rim{mesh, false, {}};
        for (int i = 0; i <= 2 * Sides; ++i) {
            const int side = i / 2 % Sides;
            const Vector3 place = at(inner, edge / 2, side, i % 2);
            const int vertex = AddVertex(place, {isFront ? 1.0f : -1.0f, 0, 0});
            if (i < 2 * Sides)
                lid.corners.push_back(corner(vertex, Share(material, place.y - end.centre.y + end.width),
                                             Worn + Share(material, end.centre.z + end.length - place.z)));
            const float along = static_cast<float>(i) / (2 * Sides);
            const Corner pair[] = {corner(vertex, along, 0), corner(ring.vertices[side][i % 2], along, Worn / 2)};
            rim.corners.push_back(pair[isFront ? 1 : 0]);
            rim.corners.push_back(pair[isFront ? 0 : 1]);
        }
        if (isFront) std::ranges::reverse(lid.corners); // clockwise as seen from outside
        faces.push_back(std::move(lid));
        faces.push_back(std::move(rim));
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
    for (size_t i = 1; i < rings.size(); ++i)
        AddBand(corners[i], corners[i - 1]);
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
