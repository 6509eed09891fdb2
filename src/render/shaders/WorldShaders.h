#pragma once

#include "engine/drawing/Shader.h"

#include <array>

// How each material of the world is drawn. Where the two visual styles differ, there is one shader for each.
//
// Opaque passes fill four targets: colour and half the glow; light, 1 being full; the normal in the engine's axes, none
// for the sky; and how far ahead of the eye it is, in game units.
namespace WorldShaders {

// Of all opaque surfaces and models: what a light sees of them, for shadows.
inline constexpr int CasterPass = 8;

extern const engine::Shader clear; // has only one pass, 0

namespace SkyPass {
inline constexpr int Box = 0;
inline constexpr int Wall = 1; // hides parts of the map
} // namespace SkyPass
extern const engine::Shader sky;

namespace SurfacePass {
inline constexpr int Glowing = 0;
inline constexpr int Usual = 2;  // only in the rich style
inline constexpr int Plain = 4;  // for faces that neither glow nor have more than one light image
inline constexpr int Cutout = 1; // added to any of them
} // namespace SurfacePass
extern const std::array<engine::Shader, 2> surfaces;

// Of liquids, whether one sees through them or not.
namespace LiquidPass {
inline constexpr int Still = 0;
inline constexpr int Flowing = 1;
} // namespace LiquidPass
extern const engine::Shader opaqueLiquids;

namespace PanePass {
inline constexpr int Glass = 0;
inline constexpr int Liquid = 1;     // plus its own pass
inline constexpr int Refracting = 3; // added to any of them
inline constexpr int Falls = 6;      // water that falls, which refracts nothing
} // namespace PanePass
extern const engine::Shader translucentSurfaces;

namespace ModelPass {
inline constexpr int OwnLight = 0;
inline constexpr int Lamps = 1;
inline constexpr int NoLamps = 2;
} // namespace ModelPass
extern const engine::Shader staticModels;
extern const engine::Shader animatedModels;
extern const engine::Shader heldWeapon; // always lit by lamps

namespace TranslucentModelPass {
inline constexpr int Usual = 0;
inline constexpr int LightBeam = 1; // only of static ones
} // namespace TranslucentModelPass
extern const engine::Shader translucentStaticModels;
extern const engine::Shader translucentAnimatedModels;

// Lights add to what the opaque passes left, shadows on the ground take from it. First marks the pixels in the light's
// volume, then lights them.
namespace LightPass {
inline constexpr int Mark = 0;
inline constexpr int Lit = 1;
inline constexpr int Shadowed = 2;   // not of shadows on the ground
inline constexpr int FlatGround = 3; // only of them: on a level floor, at once
} // namespace LightPass
extern const engine::Shader groundShadow;
extern const engine::Shader pointLight;
extern const engine::Shader spotlight;

namespace ResolvePass {
inline constexpr int Usual = 0;
inline constexpr int Occluded = 1; // added, as is the next
inline constexpr int FilmTone = 2;
inline constexpr int UsualGamma = 4; // cheaper, without the two
} // namespace ResolvePass
extern const engine::Shader resolve;

namespace OcclusionPass {
inline constexpr int Coarse = 0;
inline constexpr int Fine = 1;
} // namespace OcclusionPass
extern const engine::Shader occlusion;

namespace GlowPass {
inline constexpr int ShrinkBrightest = 0; // only what exceeds full light goes on
inline constexpr int Shrink = 1;
inline constexpr int Add = 2;
} // namespace GlowPass
extern const engine::Shader glow;

namespace BlurPass {
inline constexpr int OneDirection = 0;
inline constexpr int Copy = 1;
} // namespace BlurPass
extern const engine::Shader blur;

namespace CompositePass {
inline constexpr int Adjusted = 0; // in brightness and contrast
inline constexpr int AsItIs = 1;
inline constexpr int Quick = 3; // without a graphics card
inline constexpr int Tint = 4;  // what he feels, over one of them
} // namespace CompositePass
extern const std::array<engine::Shader, 2> composite;

} // namespace WorldShaders
