#pragma once

#include "engine/drawing/Material.h"
#include "engine/drawing/Mesh.h"
#include "render/effects/EffectDrawing.h"
#include "render/shaders/EffectShaders.h"

#include <array>
#include <limits>
#include <vector>

// Something flat on a surface.
struct SurfaceMark {
    Vector3 position, normal;
    Vector2 halfSize;
    float growth = 0;     // a second, on each side
    float growthTime = 0; // seconds
    float lifetime = std::numeric_limits<float>::infinity();
    int32_t variant = 0;
    float age = 0;

    MarkVertex Look() const;
};

enum class MarkSet { Blood, Pools, BulletMarks, Count };

// The marks that stay in a level. When there is no room the oldest makes place.
class LevelMarks {
public:
    void Add(MarkSet set, const SurfaceMark& mark);
    void Update(float seconds);

private:
    friend class MarkLayer;
    struct Pool {
        std::vector<SurfaceMark> marks;
        size_t next = 0; // to be overwritten
        bool changed = false;
    };
    std::array<Pool, static_cast<size_t>(MarkSet::Count)> pools;
};

// Draws the marks of the current level, and ripples, which soon fade.
class MarkLayer {
public:
    void BindLevel(LevelMarks* newLevel);

    // On a surface with this normal; the position lies half a unit before it.
    void AddMark(MarkSet set, Vector3 position, Vector3 normal, float width);
    // Spreads until it is `grownWidth` wide.
    void AddPool(Vector3 position, Vector3 normal, float width, float grownWidth);
    void AddRipple(Vector3 position, Vector3 normal, float width);

    void Update(float seconds);
    void BuildMesh();
    void Draw(const ViewShaderParams& view, bool isStraight);

private:
    void Add(MarkSet set, SurfaceMark mark);
    void SetMesh(engine::Mesh& mesh, const std::vector<SurfaceMark>& marks);

    LevelMarks* level = nullptr;
    std::array<engine::Mesh, static_cast<size_t>(MarkSet::Count)> meshes;
    std::vector<SurfaceMark> ripples;
    engine::Mesh rippleMesh;
    std::vector<MarkVertex> looks; // of the mesh that is being built
    engine::Material material{EffectShaders::marks};
};
