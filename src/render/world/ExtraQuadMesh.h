#pragma once

#include "engine/drawing/Mesh.h"
#include "foundation/Vector.h"

#include <array>
#include <span>

// Quads that show the sky and hide what lies behind them, for maps where one would look through the sky into other
// rooms.
struct ExtraQuadMesh {
    using Quad = std::array<Vector3, 4>; // in the engine's axes; upper left, upper right, lower left, lower right

    explicit ExtraQuadMesh(std::span<const Quad> quads);

    engine::Mesh mesh;
};
