/*
 * Makes a hand from closed tubes: a palm, four fingers and a thumb. HandShape::Add lists level
 * rings for each, and TubeBuilder turns them into vertices, bands between rings and a closed lower
 * end. Where two parts meet, a ring names both, so the joints line up with those that CloseFingers
 * in FigureMotion turns. Places are written for the left hand and mirrored for the right.
 */
#include "modelwriter/HandShape.h"

#include "modelwriter/FigureMotion.h"

#include <cmath>
#include <numbers>
#include <span>

namespace {

using Ring = ModelShape::Ring;

// Narrow tubes over level rings, from the top down, whose corners all rings of a face share.
class TubeBuilder {
public:
    TubeBuilder(ModelShape& shape, const ModelShape::Material& material) : shape(shape), material(material) {}

    void Add(std::span<const Ring> rings, int sides) {
        // Earlier tubes are already in the shape, so corners count from here: ring r, side s is
        // first + r * sides + s.
        const auto first = static_cast<int>(shape.vertices.size());
        for (size_t i = 0; i < rings.size(); ++i)
            for (int side = 0; side < sides; ++side)
                AddVertex(rings[i], (static_cast<float>(side) + 0.5f) / static_cast<float>(sides),
                          i + 1 == rings.size());
        for (int ring = 1; ring < static_cast<int>(rings.size()); ++ring) {
            ModelShape::Face band{shape.mesh, false, {}};
            // The extra round comes back to the first corner and closes the band: 4 sides give 10
            // corners, lower and upper in turn.
            for (int side = 0; side <= sides; ++side)
                for (const int row : {ring, ring - 1})
                    band.corners.push_back(CornerAt(first + row * sides + side % sides));
            shape.faces.push_back(std::move(band));
        }
        ModelShape::Face end{shape.mesh, true, {}};
        for (int side = 0; side < sides; ++side)
            end.corners.push_back(CornerAt(first + (static_cast<int>(rings.size()) - 1) * sides + side));
        shape.faces.push_back(std::move(end));
    }

private:
    void AddVertex(const Ring& ring, float share, bool isLast) {
        const float angle = 2 * std::numbers::pi_v<float> * share;
        const Vector3 way{std::cos(angle), std::sin(angle), 0};
        // At right angles to an ellipse, hence divided by the radii, which must not be 0. The last
        // ring also serves the end face, so its normals lean down, by 45 degrees where the ring is
        // round.
        const Vector3 normal{way.x / ring.length, way.y / ring.width, isLast ? -1 / ring.width : 0};
        shape.vertices.push_back({ring.centre + Vector3{way.x * ring.length, way.y * ring.width, 0}, Normalized(normal),
                                  ring.part, ring.otherPart});
    }

    // The material lies on it as seen from the side.
    ModelShape::Corner CornerAt(int vertex) const {
        constexpr float width = 5, top = 12, height = 8.2f;
        const Vector3 place = shape.vertices[vertex].position;
        // Depth y plays no part, so both faces of the hand show the same. Down from z 12 to 3.8
        // the second share goes from 0 to 1, and x 0 is in the middle.
        return {vertex, material.At(0.5f + place.x / width, (top - place.z) / height)};
    }

    ModelShape& shape;
    const ModelShape::Material& material;
};

} // namespace

void HandShape::Add(ModelShape& shape, const ModelShape::Material& material, bool isLeft) {
    const int hand = isLeft ? FigureMotion::LeftHand : FigureMotion::RightHand,
              fingers = isLeft ? FigureMotion::LeftFingers : FigureMotion::RightFingers,
              tips = isLeft ? FigureMotion::LeftFingertips : FigureMotion::RightFingertips,
              thumb = isLeft ? FigureMotion::LeftThumb : FigureMotion::RightThumb;
    const auto at = [&](float x, float inward, float z) {
        const Vector3 place{x, Wrist.y - inward, z};
        // Only the centres are mirrored. Corners go round the same way in both hands, so the faces
        // keep facing outwards.
        return isLeft ? place : OnTheRight(place);
    };
    TubeBuilder tubes(shape, material);
    const Ring palm[] = {{at(0.1f, 0, 12), 1.4f, 1.1f, hand, hand},
                         {at(0.3f, 0.1f, 9.9f), 1.9f, 1.05f, hand, hand},
                         {at(0.2f, 0, 7.7f), 2.1f, 0.75f, hand, hand}};
    tubes.Add(palm, 8);

    constexpr float thickness = 0.62f;
    // From front to back; the length counts from the finger joint to the end.
    constexpr struct { float x, length; } all[] = {{1.55f, 1.7f}, {0.62f, 2.1f}, {-0.32f, 1.9f}, {-1.2f, 1.3f}};
    for (const auto& [x, length] : all) {
        // The first two rings lie at the joints and belong to the parts on both sides of them; the
        // last two move with the tips alone.
        const Ring finger[] = {
            {at(x, 0, Knuckles.z), thickness, thickness, hand, fingers},
            {at(x, 0, FingerJoints.z), 0.95f * thickness, 0.95f * thickness, fingers, tips},
            {at(x, 0, FingerJoints.z - 0.75f * length), 0.85f * thickness, 0.85f * thickness, tips, tips},
            {at(x, 0.05f, FingerJoints.z - length), 0.45f * thickness, 0.45f * thickness, tips, tips}};
        tubes.Add(finger, 4);
    }
    // The root stays with the hand while the other rings follow the thumb, so the band between
    // them stretches as it closes.
    const Ring ofThumb[] = {{at(1.2f, 0.3f, 10.4f), 0.9f, 0.8f, hand, hand},
                            {at(2.3f, 0.8f, 8.4f), 0.65f, 0.62f, thumb, thumb},
                            {at(2.6f, 1, 6.9f), 0.4f, 0.4f, thumb, thumb}};
    tubes.Add(ofThumb, 4);
}
