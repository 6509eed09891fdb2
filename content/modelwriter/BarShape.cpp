/*
 * Builds a bar along x by appending vertices and faces to a ModelShape. Build first turns the
 * sections into rings of eight vertices, then joins neighbouring rings, and last closes both ends.
 * Rings hold indices into the shape's vertices, so later steps look positions up there again. It
 * needs at least one section, and sections in order of growing x.
 */
#include "modelwriter/ModelShape.h"

#include <algorithm>
#include <array>

// Bars have eight sides: four flat ones, and the cut edges between them.

namespace {

constexpr int Sides = 4;
// Neighbours in this list are neighbours on the bar, so side + 1 and side + 3, modulo 4, are the
// sides next to a side.
constexpr std::array<Vector3, Sides> Normals = {Vector3{0, -1, 0}, {0, 0, -1}, {0, 1, 0}, {0, 0, 1}};

class BarBuilder {
public:
    BarBuilder(ModelShape& shape, const ModelShape::Material& material, float edge)
        : shape(shape), material(material), edge(edge) {}

    void Build(const std::vector<ModelShape::Ring>& sections) {
        for (size_t i = 0; i < sections.size(); ++i)
            AddSection(sections, i);
        for (size_t i = 1; i < rings.size(); ++i)
            for (int side = 0; side < Sides; ++side)
                AddSide(rings[i - 1], rings[i], side);
        AddEnd(sections.front(), rings.front(), false);
        AddEnd(sections.back(), rings.back(), true);
    }

private:
    using Corner = ModelShape::Corner;
    struct Ring {
        std::array<std::array<int, 2>, Sides> vertices; // two for each flat side
        float place;                                    // along the material
    };

    // A corner of a cross-section whose edges are cut off so far.
    static Vector3 At(const ModelShape::Ring& section, float cut, int side, int end) {
        // End 0 lies towards the previous side, end 1 towards the next. With width 2, length 3 and
        // cut 0.5, side 0 at end 1 is at y -2 and z -2.5 from the centre.
        const Vector3 normal = Normals[side], along = Normals[(side + (end ? 1 : 3)) % Sides];
        const auto half = [&](Vector3 way) { return way.y != 0 ? section.width : section.length; };
        // With a cut beyond the half extent both ends meet in the middle instead of crossing.
        return section.centre + normal * half(normal) + along * std::max(half(along) - cut, 0.0f);
    }

    int AddVertex(Vector3 place, Vector3 normal) {
        shape.vertices.push_back({place, normal, shape.part, shape.part});
        return static_cast<int>(shape.vertices.size()) - 1;
    }
    Corner CornerAt(int vertex, float u, float v) const { return {vertex, material.At(u, v)}; }

    void AddSection(const std::vector<ModelShape::Ring>& sections, size_t i) {
        // The first and last section stand in for their own missing neighbour, so the slope there
        // comes from one side.
        const ModelShape::Ring &before = sections[i == 0 ? 0 : i - 1],
                               &after = sections[std::min(i + 1, sections.size() - 1)];
        ModelShape::Ring section = sections[i];
        if (i == 0) section.centre.x += edge; // leaves room for the edges at the ends
        if (i + 1 == sections.size()) section.centre.x -= edge;
        const float run = std::max(after.centre.x - before.centre.x, 0.01f);
        Ring& ring = rings.emplace_back();
        ring.place = material.Share(section.centre.x - sections.front().centre.x);
        for (int side = 0; side < Sides; ++side)
            for (int end = 0; end < 2; ++end) {
                // The normal leans by how far the side moves outwards along the bar: growing by 1
                // over 10 gives -0.1 in x, so a widening side faces slightly backwards.
                const float rise = Dot(At(after, edge, side, end) - At(before, edge, side, end), Normals[side]);
                ring.vertices[side][end] =
                    AddVertex(At(section, edge, side, end), Normalized(Normals[side] - Vector3{rise / run, 0, 0}));
            }
    }

    // A flat side, and the cut edge to the next one.
    void AddSide(const Ring& back, const Ring& front, int side) {
        constexpr float worn = ModelShape::WornShare;
        const auto& [from, to] = back.vertices[side];
        const float height = material.Share(Distance(shape.vertices[from].position, shape.vertices[to].position));
        const auto add = [&](std::array<int, 2> first, float top, std::array<int, 2> second, float bottom) {
            shape.faces.push_back(
                {shape.mesh,
                 false,
                 {CornerAt(first[0], back.place, top), CornerAt(first[1], front.place, top),
                  CornerAt(second[0], back.place, bottom), CornerAt(second[1], front.place, bottom)}});
        };
        const auto pair = [&](int s, int end) { return std::array{back.vertices[s][end], front.vertices[s][end]}; };
        add(pair(side, 0), worn, pair(side, 1), worn + height);
        // The cut edge runs from end 1 of this side to end 0 of the next; side 3 leads back to
        // side 0.
        add(pair(side, 1), 0, pair((side + 1) % Sides, 0), worn / 2);
    }

    // A lid, and the cut edges round it.
    void AddEnd(const ModelShape::Ring& end, const Ring& ring, bool isFront) {
        constexpr float worn = ModelShape::WornShare;
        // The lid lies at the unshifted end, and the ring was moved in by edge, so the rim slopes
        // between them. The limits keep a tiny lid on bars thinner than the cut.
        const ModelShape::Ring inner{end.centre, std::max(end.length - edge, 0.01f), std::max(end.width - edge, 0.01f)};
        ModelShape::Face lid{shape.mesh, true, {}}, rim{shape.mesh, false, {}};
        // The ninth step repeats the first place with along at 1 instead of 0, so that the rim
        // closes without its material running backwards. The lid leaves it out.
        for (int i = 0; i <= 2 * Sides; ++i) {
            const int side = i / 2 % Sides;
            const Vector3 place = At(inner, edge / 2, side, i % 2);
            const int vertex = AddVertex(place, {isFront ? 1.0f : -1.0f, 0, 0});
            if (i < 2 * Sides)
                lid.corners.push_back(CornerAt(vertex, material.Share(place.y - end.centre.y + end.width),
                                               worn + material.Share(end.centre.z + end.length - place.z)));
            const float along = static_cast<float>(i) / (2 * Sides);
            const Corner onLid = CornerAt(vertex, along, 0),
                         onSide = CornerAt(ring.vertices[side][i % 2], along, worn / 2);
            // Swapping the rows turns the rim over at the front, as reversing does for the lid.
            rim.corners.push_back(isFront ? onSide : onLid);
            rim.corners.push_back(isFront ? onLid : onSide);
        }
        if (isFront) std::ranges::reverse(lid.corners); // clockwise as seen from outside
        shape.faces.push_back(std::move(lid));
        shape.faces.push_back(std::move(rim));
    }

    ModelShape& shape;
    const ModelShape::Material& material;
    float edge;
    std::vector<Ring> rings;
};

} // namespace

void ModelShape::AddBar(Material material, const std::vector<Ring>& sections, float edge) {
    BarBuilder(*this, material, edge).Build(sections);
}
