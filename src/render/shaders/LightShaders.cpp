/*
 * Adds point lights and spotlights to surfaces that are already drawn, and darkens the ground
 * around things. A light is drawn as a volume, in two passes: Mark notes in the stencil which
 * pixels have their surface inside, then Lit or Shadowed shades those and clears the note. Place
 * and normal come from the distance and normal textures that the opaque passes filled. So the two
 * passes of one volume must follow each other directly, with the same matrices, before the next
 * volume begins.
 */
#include "render/shaders/CommonShaders.h"
#include "render/shaders/WorldShaders.h"

using namespace CommonShaders;
using namespace WorldShaders;
using engine::Blend;
using engine::DepthTest;
using engine::ShaderPass;
using engine::Stencil;

namespace {

// Declares its matrices itself, because it is used without View. It passes nothing on: the
// fragment programs find their place from gl_FragCoord.
constexpr std::string_view VolumeVertex = R"glsl(
in vec3 Position;
uniform mat4 ViewProjection, ModelMatrix;
void main() { gl_Position = ViewProjection * (ModelMatrix * vec4(Position, 1.0)); }
)glsl";

// How much of a light at the far end of the way falls on the pixel's surface. No program here discards: that would
// leave the mark of a pixel for the next light.
constexpr std::string_view Lit = R"glsl(
uniform vec4 LightPosition;
uniform float LightRange;
out vec4 Light;
vec3 place = PlaceOf(WayTo(ivec2(gl_FragCoord.xy))), toLight = LightPosition.xyz - place;
float Falling() {
    float way = length(toLight), fade = clamp(1.0 - way / LightRange, 0.0, 1.0);
    toLight /= max(way, 0.01);
    vec3 normal = texelFetch(NormalTexture, ivec2(gl_FragCoord.xy), 0).xyz;
    return fade * fade * max(dot(normal, toLight), 0.0);
}
)glsl";

// The share of light that passes by what the light view holds. Edges are soft, since the view is smoothed.
constexpr std::string_view Shadow = R"glsl(
float Passing(vec2 seen) {
    float near = 1.0 - distance(LightPosition.xyz, place) / LightRange, unit = 1.0 / LightRange;
    float spread = max(seen.y - seen.x * seen.x, unit * unit), before = seen.x - near - 2.0 * unit;
    return before <= 0.0 ? 1.0 : smoothstep(0.25, 1.0, spread / (spread + before * before));
}
)glsl";

constexpr std::string_view PointFragment = R"glsl(
uniform vec4 LightColour;
uniform samplerCube ShadowTexture;
void main() {
    float light = Falling();
#ifdef SHADOW
    light *= Passing(textureLod(ShadowTexture, -toLight, 0.0).rg);
#endif
    Light = vec4(LightColour.rgb * light, 0.0);
}
)glsl";

// The picture of a lamp's reflector.
constexpr std::string_view SpotFragment = R"glsl(
uniform mat4 LightViewProjection;
uniform vec4 LightColour, LightDirection;
uniform float LightFocus;
uniform sampler2D MainTexture, ShadowTexture;
void main() {
    float light = Falling() * pow(max(-dot(toLight, LightDirection.xyz), 0.0), LightFocus);
    vec4 clip = LightViewProjection * vec4(place, 1.0);
    vec2 at = clip.xy / clip.w;
    float rim = clip.w > 0.0 && length(at) < 1.0 ? textureLod(MainTexture, 0.5 * at + 0.5, 0.0).r : 0.0;
#ifdef SHADOW
    light *= Passing(textureLod(ShadowTexture, clip.xy / clip.w * vec2(0.5, -0.5) + 0.5, 0.0).rg);
#endif
    Light = vec4(LightColour.rgb * light * rim, 0.0);
}
)glsl";

// What a thing takes from the light around the place where it stands. The volume reaches from there to both sides.
constexpr std::string_view GroundFragment = R"glsl(
uniform mat4 GroundMatrix;
out vec4 Light;
void main() {
    vec3 place = PlaceOf(WayTo(ivec2(gl_FragCoord.xy)));
    float facing = texelFetch(NormalTexture, ivec2(gl_FragCoord.xy), 0).y;
    vec3 at = (GroundMatrix * vec4(place, 1.0)).xyz;
    float shade = smoothstep(1.0, 0.1, length(at.xz)) * smoothstep(1.0, 0.1, abs(at.y)) * smoothstep(0.3, 0.8, facing);
    shade *= smoothstep(0.012, 0.0, at.y); // not on top of the thing itself
    Light = vec4(vec3(1.0 - 0.8 * shade), 1.0);
}
)glsl";

// A face of the volume behind the surface flips the pixel's mark. A surface inside has one such
// face and stays marked; one in front of the volume has two, which cancel, and one beyond it has
// none. Depth is clamped so that no face is cut off at the near or far plane, which would upset
// that count.
constexpr ShaderPass Mark{
    .number = LightPass::Mark,
    .vertex = {VolumeVertex},
    .fragment = {"void main() {}"},
    .state = {
        .depthTest = DepthTest::Nearer, .depthClamp = true, .colourTargets = 0, .stencil = Stencil::InvertBehind}};

// Lit needs the functions of Seen, and Shadow needs the place that Lit works out. Falling() also
// turns toLight into a unit vector, so the fragment text has to call it before it uses toLight as
// a direction. A plainer of -1 means that there is no simpler pass; the shadowed ones name Lit.
constexpr ShaderPass Lights(int number, std::string_view fragment, std::string_view defines, int plainer = -1) {
    return {.number = number,
            .vertex = {VolumeVertex},
            .fragment = {View, Seen, Lit, Shadow, fragment},
            .defines = defines,
            .state = {.depthClamp = true, .blend = Blend::Add, .stencil = Stencil::UseAndClear},
            .plainer = plainer};
}

// The same on a level floor, without looking at what is there.
constexpr std::string_view FlatGroundVertex = R"glsl(
in vec2 Position;
uniform mat4 ViewProjection, ModelMatrix;
uniform vec4 ViewPosition;
out vec2 at;
void main() {
    at = Position;
    vec3 place = (ModelMatrix * vec4(Position.x, 0.0, Position.y, 1.0)).xyz;
    gl_Position = ViewProjection * vec4(mix(place, ViewPosition.xyz, 0.004), 1.0); // a little above the floor
}
)glsl";

// The STRAIGHT picture holds light already raised to Gamma, so the factor is raised as well;
// otherwise this multiplies the light itself, and Gamma is 1.
constexpr std::string_view FlatGroundFragment = R"glsl(
in vec2 at;
out vec4 Light;
#ifdef STRAIGHT
uniform float Gamma;
#else
const float Gamma = 1.0;
#endif
void main() { Light = vec4(vec3(pow(1.0 - 0.8 * smoothstep(1.0, 0.1, length(at)), Gamma)), 1.0); }
)glsl";

// FlatGround tests depth and uses no stencil, so it needs no Mark before it; Lit does. Both
// multiply, so where there is no shade they write 1 and change nothing.
constexpr ShaderPass groundPasses[] = {
    Mark,
    {.number = LightPass::FlatGround,
     .vertex = {FlatGroundVertex},
     .fragment = {FlatGroundFragment},
     .state = {.depthTest = DepthTest::Nearer, .blend = Blend::Multiply}},
    {.number = LightPass::Lit,
     .vertex = {VolumeVertex},
     .fragment = {View, Seen, GroundFragment},
     .state = {.depthClamp = true, .blend = Blend::Multiply, .stencil = Stencil::UseAndClear}}};
constexpr ShaderPass pointPasses[] = {Mark, Lights(LightPass::Lit, PointFragment, ""),
                                      Lights(LightPass::Shadowed, PointFragment, "SHADOW", LightPass::Lit)};
// LightFocus narrows the cone, and the reflector's picture bounds it to a circle; the test of
// clip.w keeps the lamp from shining backwards. The shadow view has its top row at v = 0, so its
// lookup turns y over, while that of the reflector's picture does not.
constexpr ShaderPass spotPasses[] = {Mark, Lights(LightPass::Lit, SpotFragment, ""),
                                     Lights(LightPass::Shadowed, SpotFragment, "SHADOW", LightPass::Lit)};

} // namespace

namespace WorldShaders {

const engine::Shader groundShadow{"world/groundShadow", groundPasses};
const engine::Shader pointLight{"world/pointLight", pointPasses};
const engine::Shader spotlight{"world/spotlight", spotPasses};

} // namespace WorldShaders
