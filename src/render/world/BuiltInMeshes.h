#pragma once

#include <array>
#include <memory>
#include <string_view>

namespace engine {
class Mesh;
}

// The whole target. Its top edge has v = 0.
std::unique_ptr<engine::Mesh> BuildFullScreenQuad();

// A box around the eye, one mesh for each side: north, south, west, east, top, bottom. From inside, a picture's lower
// edge has v = 0.
std::array<std::unique_ptr<engine::Mesh>, 6> BuildSkyBoxMeshes();

// Upright walls that show the sky and hide what lies behind them, each from its lower corner to the upper one across:
// "x y z x y z", in the map's axes, and then the next. None for an empty text.
std::unique_ptr<engine::Mesh> BuildSkyWalls(std::string_view corners);

// What a light of radius 1 reaches, and what a lamp along x lights.
std::unique_ptr<engine::Mesh> BuildLightSphere();
std::unique_ptr<engine::Mesh> BuildLightPyramid();
