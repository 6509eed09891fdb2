/*
 * Computes the simple meshes that drawing needs besides those of the map and models: a quad over
 * the screen, walls and box of the sky, and the volumes of lights. Each function fills vertices
 * and indices and hands them to a new mesh that the caller owns. The layout given to Set must
 * describe the vertex type exactly, component by component.
 */
#include "render/world/BuiltInMeshes.h"

#include "engine/drawing/Mesh.h"
#include "foundation/Vector.h"

#include <cmath>
#include <numbers>
#include <sstream>
#include <string>
#include <vector>

using engine::VertexAttribute;

// For corners in the order upper left, upper right, lower left, lower right. Both triangles turn
// the same way, so culling treats them alike; every quad here must keep that order.
static constexpr int32_t QuadIndices[] = {0, 1, 2, 2, 1, 3};

static std::unique_ptr<engine::Mesh> BuildFromPlaces(std::span<const Vector3> places,
                                                     std::span<const int32_t> indices) {
    constexpr engine::VertexAttributeDescriptor layout[] = {{VertexAttribute::Position, {}, 3}};
    auto mesh = std::make_unique<engine::Mesh>();
    mesh->Set(layout, places, indices);
    return mesh;
}

std::unique_ptr<engine::Mesh> BuildFullScreenQuad() {
    struct ScreenQuadVertex {
        float x, y, u, v;
    };
    constexpr engine::VertexAttributeDescriptor layout[] = {{VertexAttribute::Position, {}, 2},
                                                            {VertexAttribute::TexCoord0, {}, 2}};
    // Places are already in clip space, from -1 to 1, and v is 0 at the top.
    constexpr ScreenQuadVertex corners[] = {{-1, 1, 0, 0}, {1, 1, 1, 0}, {-1, -1, 0, 1}, {1, -1, 1, 1}};
    auto mesh = std::make_unique<engine::Mesh>();
    mesh->Set(layout, corners, QuadIndices);
    return mesh;
}

std::unique_ptr<engine::Mesh> BuildSkyWalls(std::string_view corners) {
    std::vector<Vector3> places;
    std::vector<int32_t> indices;
    std::istringstream numbers{std::string(corners)};
    // Six numbers make a wall that stands upright between two corners. Reading ends at the first
    // group that is incomplete or no number, and the walls before it are kept. From "0 0 0 64 0
    // 128" comes a wall 64 long and 128 high.
    for (Vector3 low, high; numbers >> low.x >> low.y >> low.z >> high.x >> high.y >> high.z;) {
        // Has to come before the places are added, while their count is still the number of this
        // wall's first corner: 0, then 4, then 8.
        for (int32_t corner : QuadIndices)
            indices.push_back(static_cast<int32_t>(places.size()) + corner);
        for (float height : {high.z, low.z}) {
            // The game's height becomes the engine's y, and the game's y its z.
            places.push_back({low.x, height, low.y});
            places.push_back({high.x, height, high.y});
        }
    }
    // Null when not a single wall could be read, so callers must check.
    return places.empty() ? nullptr : BuildFromPlaces(places, indices);
}

std::array<std::unique_ptr<engine::Mesh>, 6> BuildSkyBoxMeshes() {
    struct SkyBoxVertex {
        Vector4 positionAndU, normalAndV;
    };
    // As seen from the middle: the direction of the upper left corner, and the ways to the right and down.
    struct Side {
        Vector3 corner, right, down;
    };
    constexpr engine::VertexAttributeDescriptor layout[] = {{VertexAttribute::Position, {}, 4},
                                                            {VertexAttribute::TexCoord0, {}, 4}};
    constexpr float reach = 5000, inset = 1.0f / 512; // half a texel, so that the edges of the pictures don't show
    constexpr Side sides[] = {
        {{-1, 1, 1}, {2, 0, 0}, {0, -2, 0}}, {{1, 1, -1}, {-2, 0, 0}, {0, -2, 0}}, {{-1, 1, -1}, {0, 0, 2}, {0, -2, 0}},
        {{1, 1, 1}, {0, 0, -2}, {0, -2, 0}}, {{-1, 1, 1}, {0, 0, -2}, {2, 0, 0}},  {{1, -1, 1}, {0, 0, -2}, {-2, 0, 0}},
    };
    std::array<std::unique_ptr<engine::Mesh>, 6> meshes;
    for (size_t i = 0; i < meshes.size(); ++i) {
        const auto& [corner, right, down] = sides[i];
        // Half of both ways from the corner leads to the middle of the side; negated, it points at
        // the viewer. For the first side the middle is (0, 0, 1) and the normal (0, 0, -1).
        const Vector3 normal = (corner + right * 0.5f + down * 0.5f) * -1.0f;
        SkyBoxVertex vertices[4];
        for (int v = 0; v < 4; ++v) {
            // Counts the corners in the order of QuadIndices: 1 is column 1, row 0, and 2 is
            // column 0, row 1.
            const auto column = static_cast<float>(v % 2), row = static_cast<float>(v / 2);
            const Vector3 place = (corner + right * column + down * row) * reach;
            vertices[v].positionAndU = {place.x, place.y, place.z, column == 0 ? inset : 1 - inset};
            // Here v is largest in the upper row, contrary to the full-screen quad.
            vertices[v].normalAndV = {normal.x, normal.y, normal.z, row == 0 ? 1 - inset : inset};
        }
        meshes[i] = std::make_unique<engine::Mesh>();
        meshes[i]->Set(layout, vertices, QuadIndices);
    }
    return meshes;
}

// Places 0 and 1 are the lower and upper pole, followed by seven for each meridian from bottom to
// top: 58 in all. They lie at radius 1, so the flat triangles between them run slightly inside the
// true sphere.
std::unique_ptr<engine::Mesh> BuildLightSphere() {
    constexpr int meridians = 8, rings = 7; // beside the poles
    constexpr float pi = std::numbers::pi_v<float>;
    std::vector<Vector3> places = {{0, -1, 0}, {0, 1, 0}};
    std::vector<int32_t> indices;
    for (int m = 0; m < meridians; ++m) {
        const float around = 2 * pi * static_cast<float>(m) / meridians;
        // The remainder joins the last meridian to the first: for m = 7, here is 51 and next is 2
        // again.
        const int here = 2 + m * rings, next = 2 + (m + 1) % meridians * rings;
        for (int ring = 0; ring < rings; ++ring) {
            const float up = pi * static_cast<float>(ring + 1) / (rings + 1);
            places.push_back({-std::sin(up) * std::cos(around), -std::cos(up), std::sin(up) * std::sin(around)});
            // The lowest ring closes to the pole with one triangle; each higher one forms a quad
            // with the ring below it.
            if (ring == 0) indices.insert(indices.end(), {0, here, next});
            else
                indices.insert(indices.end(), {here + ring - 1, here + ring, next + ring - 1, next + ring - 1,
                                               here + ring, next + ring});
        }
        indices.insert(indices.end(), {here + rings - 1, 1, next + rings - 1});
    }
    return BuildFromPlaces(places, indices);
}

// The tip is at zero and the base at x = 1, reaching 1 to each side, which is an opening of 90
// degrees. Four triangles form the sides and the last two close the base.
std::unique_ptr<engine::Mesh> BuildLightPyramid() {
    constexpr Vector3 places[] = {{0, 0, 0}, {1, 1, -1}, {1, 1, 1}, {1, -1, -1}, {1, -1, 1}};
    constexpr int32_t indices[] = {0, 1, 2, 0, 2, 4, 0, 4, 3, 0, 3, 1, 1, 3, 2, 2, 3, 4};
    return BuildFromPlaces(places, indices);
}
