#pragma once

#include "engine/drawing/Shader.h"

#include <array>

// How each material of the world is drawn. Where the two visual styles differ, there is one shader for each.
//
// Opaque passes fill four targets: colour and half the glow; light, 1 being full; the normal; the place and its
// distance from the eye, 0 for the sky. All in the engine's axes and game units.
namespace WorldShaders {

// Of the opaque surfaces and models: what a light sees of them, for shadows.
inline constexpr int CasterPassNumber = 8;

// Of the opaque surfaces, after the usual passes: for faces that neither glow nor have more than one light image, and
// the same with holes.
inline constexpr int PlainPassNumber = 4;

extern const engine::Shader clear;
extern const engine::Shader sky;
extern const std::array<engine::Shader, 2> surfaces;
extern const engine::Shader warpSurfaces;
extern const engine::Shader translucentSurfaces;

extern const engine::Shader staticModels;
extern const engine::Shader animatedModels;
extern const engine::Shader translucentStaticModels;
extern const engine::Shader translucentAnimatedModels;
extern const engine::Shader viewModel;

// Lights add to what the opaque passes left. First marks the pixels in the light's volume, then lights them.
extern const engine::Shader groundShadow;
extern const engine::Shader pointLight;
extern const engine::Shader spotlight;

extern const engine::Shader resolve;
extern const engine::Shader occlusion;
extern const engine::Shader glow;
extern const engine::Shader blur;
extern const std::array<engine::Shader, 2> composite;

} // namespace WorldShaders
