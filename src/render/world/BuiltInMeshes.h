#pragma once

#include <array>
#include <memory>

namespace engine {
class Mesh;
}

// The whole target. Its top edge has v = 0.
std::unique_ptr<engine::Mesh> BuildFullScreenQuad();

// A box around the eye, one mesh for each side: north, south, west, east, top, bottom. From inside, a picture's lower
// edge has v = 0.
std::array<std::unique_ptr<engine::Mesh>, 6> BuildSkyBoxMeshes();

// What a light of radius 1 reaches, and what a lamp along x lights.
std::unique_ptr<engine::Mesh> BuildLightSphere();
std::unique_ptr<engine::Mesh> BuildLightPyramid();
