#pragma once

#include "engine/drawing/Shader.h"

// Pieces that the programs of several shaders share.
namespace CommonShaders {

inline constexpr std::string_view View = R"glsl(
uniform mat4 ModelMatrix, ViewProjection;
uniform vec4 ViewPosition;
uniform float Time, Gamma, LightStyleValues[64];

// Pictures are painted for the screen: at full light and the usual gamma of 0.6 they look as they were painted.
vec3 Shown(vec3 colour, vec3 light) {
    vec3 lit = pow(max(light, 0.0), vec3(Gamma));
#ifdef USUAL
    return colour * lit;
#endif
    return abs(Gamma - 0.6) < 0.001 ? colour * lit : pow(max(colour, 0.0), vec3(Gamma / 0.6)) * lit;
}
)glsl";

// What opaque passes write: all that lights and effects of the picture need, or, STRAIGHT, the picture itself. Its
// alpha is the light, for what is laid on a surface.
inline constexpr std::string_view Solid = R"glsl(
layout(location = 0) out vec4 Target0;
#ifdef STRAIGHT
void Solid(vec3 colour, float glow, vec3 light, vec3 normal) {
    vec3 lit = Shown(vec3(1.0), light);
    Target0 = vec4(Shown(colour, light) * (1.0 + glow), max(lit.r, max(lit.g, lit.b)));
}

void Sky(vec3 colour) { Target0 = vec4(Shown(colour, vec3(1.0)), 1.0); }
#else
layout(location = 1) out vec4 Target1;
layout(location = 2) out vec4 Target2;
layout(location = 3) out float Target3;

void Solid(vec3 colour, float glow, vec3 light, vec3 normal) {
    Target0 = vec4(colour, 0.5 * glow); // which may exceed 1
    Target1 = vec4(light, 0.0);
    Target2 = vec4(normal, 0.0);
    Target3 = 1.0 / gl_FragCoord.w;
}

void Sky(vec3 colour) {
    Target0 = vec4(colour, 0.0);
    Target1 = vec4(1.0);
    Target2 = vec4(0.0);
    Target3 = 1e6; // nothing else is as far
}
#endif
)glsl";

// What opaque passes have left, for those that look at it again; behind View. The ways run from the eye to what is
// seen, in the view's own axes: right, up and back.
inline constexpr std::string_view Seen = R"glsl(
uniform sampler2D NormalTexture, DistanceTexture;
uniform vec4 TargetSize, ViewSlopes;
uniform mat4 BillboardMatrix;
vec3 WayTo(vec2 point, float ahead) { return ahead * vec3(point * ViewSlopes.xy + ViewSlopes.zw, -1.0); }
vec3 WayTo(vec2 point) { return WayTo(point, textureLod(DistanceTexture, point, 0.0).r); }
vec3 WayTo(ivec2 texel) { return WayTo((vec2(texel) + 0.5) * TargetSize.zw, texelFetch(DistanceTexture, texel, 0).r); }
vec3 PlaceOf(vec3 way) { return ViewPosition.xyz + mat3(BillboardMatrix) * way; }
)glsl";

// The whole target; its top row has v = 0.
inline constexpr std::string_view ScreenVertex = R"glsl(
in vec2 Position, TexCoord0;
out vec2 uv;
void main() {
    uv = TexCoord0;
    gl_Position = vec4(Position, 0.0, 1.0);
}
)glsl";

// What passes that light views see write: how near a thing is to the light, from 1 down to 0 at the end of its reach,
// and the square of that.
inline constexpr std::string_view CasterFragment = R"glsl(
in vec3 place;
uniform vec4 LightPosition;
uniform float LightRange;
out vec4 Nearness;
void main() {
#ifdef CUTOUT
    CutOut();
#endif
    float near = max(1.0 - distance(place, LightPosition.xyz) / LightRange, 0.0);
    vec2 slope = clamp(vec2(dFdx(near), dFdy(near)), -0.05, 0.05);
    Nearness = vec4(near, near * near + 0.25 * dot(slope, slope), 0.0, 0.0);
}
)glsl";

inline constexpr engine::PassState SolidState{
    .depthTest = engine::DepthTest::Nearer, .depthWrite = true, .cullBack = true};
inline constexpr engine::PassState SolidBothSidesState{.depthTest = engine::DepthTest::Nearer, .depthWrite = true};
// Onto the resolved picture.
inline constexpr engine::PassState OverState{.depthTest = engine::DepthTest::Nearer, .blend = engine::Blend::Over};

} // namespace CommonShaders
