#pragma once

#include "engine/drawing/Shader.h"

// How effects are drawn. Their meshes are points in the game's axes; each becomes a quad.
namespace EffectShaders {

namespace SpritePass {
inline constexpr int Over = 0;
inline constexpr int OverWorld = 1; // also over what stands before it, but for the held weapon
inline constexpr int Solid = 2;
inline constexpr int Screen = 4;     // along the lower edge of the screen
inline constexpr int OverAfar = 5;   // thinner before the eye, where it would hide the fight
inline constexpr int BeforeBody = 6; // for what begins inside of a body
inline constexpr int BehindBody = 7;
} // namespace SpritePass

namespace MarkPass {
inline constexpr int IntoColour = 0; // of a surface, which keeps its light
inline constexpr int OntoPicture = 1;
} // namespace MarkPass

extern const engine::Shader particles;
extern const engine::Shader marks;
extern const engine::Shader tracers;
extern const engine::Shader trails;
extern const engine::Shader rain;
// In the space of the weapon in the player's hand.
extern const engine::Shader muzzleFlash;
extern const engine::Shader stream;

} // namespace EffectShaders
