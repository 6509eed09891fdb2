/*
 * Builds one body of each sort around the origin and checks that its triangles and its vertex
 * normals face away from there. A table pairs each body's name, for the messages, with a function
 * that adds it to an empty ModelShape.
 */
#include "modelwriter/ModelShape.h"

#include <gtest/gtest.h>

// Clockwise as seen from outside, with normals that point away from the middle.
TEST(ModelShape, AllBodiesShowTheirOutside) {
    struct {
        const char* name;
        void (*add)(ModelShape& shape);
    } const bodies[] = {
        {"box",
         [](ModelShape& shape) {
             shape.AddBox({}, {-3, -4, -5}, {3, 4, 5}, 0.8f);
         }},
        {"long box",
         [](ModelShape& shape) {
             shape.AddBox({}, {-3, -9, -2}, {3, 9, 2});
         }},
        {"bar",
         [](ModelShape& shape) {
             shape.AddBar({}, {{{-6, 0, 0}, 2, 3}, {{0, 0, 0}, 3, 4}, {{6, 0, 0}, 1, 2}}, 0.4f);
         }},
        {"rod",
         [](ModelShape& shape) {
             shape.AddRod({}, {-4, 0, -3}, {4, 0, 3}, 2, 1.5f);
         }},
        {"ball",
         [](ModelShape& shape) {
             shape.AddBall({}, {}, {3, 4, 5});
         }},
        {"tube",
         [](ModelShape& shape) {
             shape.AddTube({}, {{{-4, 0, -1}, 2}, {{0, 0, 0.5f}, 2}, {{4, 0, -1}, 1.5f}});
         }},
        {"skin",
         [](ModelShape& shape) {
             shape.AddSkin({}, {{{0, 0, 5}, 1, 2}, {{0, 0, 0}, 3, 4}, {{0, 0, -5}, 2, 2}}, 8, 5, -5);
         }},
        {"skin with a nose",
         [](ModelShape& shape) {
             shape.AddSkin({}, {{{0, 0, 5}, 1, 2}, {{0, 0, 0}, 3, 4}, {{0, 0, -5}, 2, 2}}, 16, 5, -5, 0.6f);
             // The checks run after this, so the skin has to face outward with the nose as well.
             shape.Push({3, 0, 0}, {2, 1, 3}, {1.5f, 0, 0});
         }},
    };
    for (const auto& body : bodies) {
        ModelShape shape;
        body.add(shape);
        for (const ModelShape::Face& face : shape.faces)
            for (size_t i = 2; i < face.corners.size(); ++i) {
                const auto at = [&](size_t corner) { return shape.vertices[face.corners[corner].vertex].position; };
                // In a fan all triangles share corner 0. In a strip each takes the last three
                // corners, and every second one runs the other way round: 0 1 2 counts as it is, 1
                // 2 3 is reversed.
                const Vector3 a = at(face.isFan ? 0 : i - 2), b = at(i - 1), c = at(i);
                const Vector3 normal = Cross(c - a, b - a) * (face.isFan || i % 2 == 0 ? 1.0f : -1.0f);
                // A triangle without area has no direction to check.
                if (Length(normal) < 0.001f) continue;
                // The sum of the corners is three times the triangle's middle, which is enough for
                // the sign.
                EXPECT_GT(Dot(normal, a + b + c), 0) << body.name;
            }
        for (const ModelShape::Vertex& vertex : shape.vertices)
            EXPECT_GT(Dot(vertex.normal, vertex.position), 0) << body.name;
    }
}
