#pragma once

#include "foundation/Matrix4x4.h"

#include <cstdint>
#include <string>
#include <vector>

// Turns about x, then y, then z, in degrees. Positive pitch lowers what is in front, positive yaw turns to the left.
Matrix4x4 TurnMatrix(float yaw, float pitch, float roll);

// The geometry of a model before it is posed: simple bodies, each belonging to a part that can move by itself. x is
// forward, z up. All models share one picture with a field for each material.
class ModelShape {
public:
    // Field 0 is the upper left one; there are 4 x 4.
    using Material = int;

    struct Vertex {
        Vector3 position, normal;
        int part = 0;
    };
    struct Corner {
        int vertex = 0;
        Vector2 place; // in the picture, 0 to 1, from its upper left corner
    };
    struct Face {
        int mesh = 0;
        bool isFan = true; // or a strip
        std::vector<Corner> corners;
    };

    std::vector<Vertex> vertices;
    std::vector<Face> faces;
    int mesh = 0; // what the next bodies belong to
    int part = 0;

    // The top may be smaller or larger than the floor.
    void AddBox(Material material, Vector3 mins, Vector3 maxs, float topScale = 1);
    // Round, from one point to another; with different radii a cone.
    void AddRod(Material material, Vector3 from, Vector3 to, float fromRadius, float toRadius, int sides = 8);
    void AddBall(Material material, Vector3 centre, Vector3 radii, int sides = 10);
    // All that another shape holds, moved; its parts and meshes stay.
    void Add(const ModelShape& other, const Matrix4x4& place);

private:
    int AddVertex(Vector3 position, Vector3 normal);
    void AddDisc(Material material, Vector3 centre, Vector3 axis, Vector3 side, float radius, int sides);
};
