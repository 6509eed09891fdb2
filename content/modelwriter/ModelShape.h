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
    // A square field of the picture, all measured from 0 to 1 from its upper left corner.
    struct Material {
        float left = 0, top = 0, size = 0.25f;
        float reach = 24; // how much of a body the field covers

        // A place within the field, each way from 0 to 1, as one in the picture.
        Vector2 At(float u, float v) const;
        // How much of the field a length covers: small things show a part of it.
        float Share(float length) const;
    };
    static constexpr float WornShare = 1.0f / 12; // of a material, from above, is what edges show
    struct Vertex {
        Vector3 position, normal;
        int part = 0;
        int otherPart = 0; // at a joint it follows both parts half
    };
    // A cross-section of a body.
    struct Ring {
        Vector3 centre;
        float length = 1, width = 1; // half of it, along x and y if it is level
        int part = 0, otherPart = 0;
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

    // The top may be smaller or larger than the floor. Edges are cut off as AddBar does it.
    void AddBox(Material material, Vector3 mins, Vector3 maxs, float topScale = 1);
    // Round, from one point to another; with different radii a cone.
    void AddRod(Material material, Vector3 from, Vector3 to, float fromRadius, float toRadius, int sides = 8);
    void AddBall(Material material, Vector3 centre, Vector3 radii, int sides = 10);
    // Round, through all joints, as a finger is. Its ends are round, too.
    struct Joint {
        Vector3 place;
        float radius = 1;
    };
    void AddTube(Material material, const std::vector<Joint>& joints, int sides = 8);
    // Runs along x over cross-sections, from the back; their lengths are heights here. Edges are cut off so far.
    void AddBar(Material material, const std::vector<Ring>& sections, float edge);
    // A smooth skin over rings, from the uppermost down. The material is wrapped round it once: its middle is in front,
    // its upper and lower edge at the given heights, or where the rings end.
    // `front`, up to 1, crowds its sides and the material there.
    void AddSkin(Material material, const std::vector<Ring>& rings, int sides, float top, float bottom,
                 float front = 0);
    // Which share of the way round such a skin another share shows.
    static float Crowded(float share, float front);
    // Moves what is near a place, most in its middle, so that a smooth body gets a nose.
    void Push(Vector3 place, Vector3 reach, Vector3 way);
    // Once more what the strips have within a box, hidden `depth` behind it, with what lies so far aside in the
    // material: a part that comes forward shows other eyes, or another mouth. In its middle the picture is drawn down
    // by `frown`, so that brows sink toward the nose.
    void AddMask(Material material, Vector3 mins, Vector3 maxs, float depth, Vector2 aside, float frown = 0);
    // All that another shape holds, moved; its parts and meshes stay.
    void Add(const ModelShape& other, const Matrix4x4& place);

private:
    void SmoothNormals(const std::vector<bool>& isMoved);
    int AddVertex(Vector3 position, Vector3 normal);
    int AddVertex(const Ring& ring, Vector3 position, Vector3 normal);
    void AddBand(const std::vector<Corner>& below, const std::vector<Corner>& above);
    void AddDisc(Material material, Vector3 centre, Vector3 axis, Vector3 side, float radius, int sides);
};
