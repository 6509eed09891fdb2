/*
 * Renders posed models into a small picture in software, with a depth buffer and one lamp. Draw
 * turns their faces into triangles as the viewer sees them, fits these to a square by the extent
 * of one pose, draws them on a canvas finer than the result and averages that down. Triangles
 * without a skin go the same way but leave holes.
 */
#include "modelwriter/ModelPicture.h"

#include "modelwriter/ModelWriter.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace {

constexpr int Fineness = 3; // points across a texel, for soft edges

struct DrawnCorner {
    Vector3 place; // right, down and towards the viewer
    Vector3 normal;
    Vector2 texture;
};
struct Triangle {
    std::array<DrawnCorner, 3> corners;
    const engine::Picture* skin; // none: it only hides what is behind it
};

std::vector<Triangle> TrianglesOf(const ModelSource& model, const engine::Picture* skin, int frame,
                                  const Matrix4x4& turn) {
    const std::vector<ModelShape::Vertex> vertices = model.Pose(frame);
    std::vector<Triangle> triangles;
    for (const ModelShape::Face& face : model.shape.faces) {
        const auto corner = [&](size_t i) {
            const ModelShape::Vertex& vertex = vertices[face.corners[i].vertex];
            const Vector3 place = turn.TransformPoint(vertex.position), normal = turn.TransformDirection(vertex.normal);
            return DrawnCorner{{place.y, -place.z, place.x}, {normal.y, -normal.z, normal.x}, face.corners[i].place};
        };
        // A fan keeps corner 0 and a strip moves on: four corners give 0 1 2 and 0 2 3 as a fan, 0
        // 1 2 and 1 2 3 as a strip. Neighbours in a strip wind in opposite ways, which
        // Canvas::Draw allows for.
        for (size_t i = 2; i < face.corners.size(); ++i)
            triangles.push_back({{corner(face.isFan ? 0 : i - 2), corner(i - 1), corner(i)}, skin});
    }
    return triangles;
}

// Moves everything as if the pose were to fill most of a square.
void Fit(std::vector<Triangle>& triangles, const std::vector<Triangle>& pose, float side) {
    Vector3 mins{1e9f, 1e9f, 0}, maxs{-1e9f, -1e9f, 0};
    for (const Triangle& triangle : pose)
        for (const DrawnCorner& corner : triangle.corners) {
            mins = {std::min(mins.x, corner.place.x), std::min(mins.y, corner.place.y), 0};
            maxs = {std::max(maxs.x, corner.place.x), std::max(maxs.y, corner.place.y), 0};
        }
    // The longer side decides, so nothing is distorted: a pose 46 wide and 92 high on a side of
    // 384 is scaled by 3.84. The 0.01 keeps a pose without extent from dividing by zero. Depth is
    // scaled too, but not shifted.
    const float scale = 0.92f * side / std::max({maxs.x - mins.x, maxs.y - mins.y, 0.01f});
    const Vector3 centre = (mins + maxs) * 0.5f, middle{side / 2, side / 2, 0};
    for (Triangle& triangle : triangles)
        for (DrawnCorner& corner : triangle.corners)
            corner.place = (corner.place - centre) * scale + middle;
}

class Canvas {
public:
    explicit Canvas(int side)
        : side(side), colours(static_cast<size_t>(side) * side, Colour{0, 0, 0, 0}), depths(colours.size(), -1e9f) {}

    void Draw(const Triangle& triangle) {
        const auto& [a, b, c] = triangle.corners;
        const auto area = [](Vector3 p, Vector3 q, Vector3 r) {
            return (q.x - p.x) * (r.y - p.y) - (q.y - p.y) * (r.x - p.x);
        };
        // Twice the signed area. Dividing by it makes the shares positive inside the triangle
        // whichever way it winds, so back faces are drawn as well; zero means that it is seen
        // edge-on.
        const float whole = area(a.place, b.place, c.place);
        if (whole == 0) return;
        const auto [left, right] = std::minmax({a.place.x, b.place.x, c.place.x});
        const auto [top, bottom] = std::minmax({a.place.y, b.place.y, c.place.y});
        for (int y = std::max(0, static_cast<int>(top)); y < side && static_cast<float>(y) <= bottom; ++y)
            for (int x = std::max(0, static_cast<int>(left)); x < side && static_cast<float>(x) <= right; ++x) {
                const Vector3 point{static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f, 0};
                const float ofA = area(point, b.place, c.place) / whole, ofB = area(a.place, point, c.place) / whole;
                const float ofC = 1 - ofA - ofB;
                if (ofA < 0 || ofB < 0 || ofC < 0) continue;
                const size_t texel = static_cast<size_t>(y) * side + x;
                const float depth = a.place.z * ofA + b.place.z * ofB + c.place.z * ofC;
                // Larger is nearer, and at equal depth what was drawn first stays. Points without
                // a skin store their depth too, so they blot out what lies behind them, whether it
                // was drawn before or comes later.
                if (depth <= depths[texel]) continue;
                depths[texel] = depth;
                colours[texel] = triangle.skin
                                     ? Lit(*triangle.skin, a.texture * ofA + b.texture * ofB + c.texture * ofC,
                                           Normalized(a.normal * ofA + b.normal * ofB + c.normal * ofC))
                                     : Colour{0, 0, 0, 0};
            }
    }

    engine::Picture Shrink() const {
        const int size = side / Fineness;
        engine::Picture picture = engine::Picture::Empty(size, size);
        for (int y = 0; y < size; ++y)
            for (int x = 0; x < size; ++x) {
                Colour sum{0, 0, 0, 0};
                for (int i = 0; i < Fineness * Fineness; ++i) {
                    const Colour& point = colours[(static_cast<size_t>(y) * Fineness + i / Fineness) * side +
                                                  static_cast<size_t>(x) * Fineness + i % Fineness];
                    sum = {sum.r + point.r, sum.g + point.g, sum.b + point.b, sum.a + point.a};
                }
                // A point's alpha is 1 or 0, so the sum counts the seen ones. With 4 of 9 seen the
                // colour is the mean of those 4 and the alpha 4/9; dividing the colour by 9 as
                // well would darken the edges. The 1 is for texels where nothing is seen.
                const float seen = std::max(sum.a, 1.0f);
                picture.Put(x, y, {sum.r / seen, sum.g / seen, sum.b / seen, sum.a / (Fineness * Fineness)});
            }
        return picture;
    }

private:
    static Colour Lit(const engine::Picture& skin, Vector2 place, Vector3 normal) {
        // The lamp is up on the left, on the viewer's side. A surface facing the viewer gets about
        // 1.1 of light, which is why the channels are capped below.
        const Vector3 lamp = Normalized(Vector3{-0.5f, -0.8f, 0.6f});
        const float light = 0.55f + 0.75f * std::max(Dot(normal, lamp), 0.0f) + 0.15f * std::fabs(normal.z);
        const auto column = static_cast<int>(place.x * static_cast<float>(skin.width));
        const auto row = static_cast<int>(place.y * static_cast<float>(skin.height));
        const uint8_t* texel = skin.At(column, row);
        const auto channel = [&](int i) { return std::min(static_cast<float>(texel[i]) / 255 * light, 1.0f); };
        return {channel(0), channel(1), channel(2), 1};
    }

    int side;
    std::vector<Colour> colours;
    std::vector<float> depths;
};

} // namespace

engine::Picture ModelPicture::Draw(const std::vector<const ModelSource*>& models, const Skins& skins,
                                   const std::vector<const ModelSource*>& wearer) const {
    // The right factor acts first: the model turns about its own upright axis, then the result is
    // tilted.
    const Matrix4x4 turn = TurnMatrix(0, pitch, 0) * TurnMatrix(yaw, 0, 0);
    std::vector<Triangle> triangles, pose;
    const auto add = [&](std::vector<Triangle>& list, const ModelSource& model, bool isSeen, int wanted) {
        // A model that is to be seen needs its skin in the map, or at() throws; the wearer and the
        // fitted pose need none.
        const std::vector<Triangle> more = TrianglesOf(model, isSeen ? &skins.at(model.skin) : nullptr, wanted, turn);
        list.insert(list.end(), more.begin(), more.end());
    };
    for (const ModelSource* model : wearer)
        add(triangles, *model, false, frame);
    for (const ModelSource* model : models)
        add(triangles, *model, true, frame);
    // Fitting by a fixed frame gives pictures of several frames the same scale and centre; what
    // leaves the square in the others is cut off by the canvas.
    for (const ModelSource* model : wearer.empty() ? models : wearer)
        add(pose, *model, false, fittedFrame < 0 ? frame : fittedFrame);
    Fit(triangles, pose, static_cast<float>(size * Fineness));
    Canvas canvas(size * Fineness);
    for (const Triangle& triangle : triangles)
        canvas.Draw(triangle);
    return canvas.Shrink();
}
