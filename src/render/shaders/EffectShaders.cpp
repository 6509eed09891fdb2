/*
 * Puts together the programs for particles, marks, tracers, trails, rain, muzzle flashes and
 * streams from shared pieces of GLSL. But for streams, a vertex program makes the corners of a
 * quad from gl_VertexID and the attributes of one point, and swaps the game's axes so that y is
 * up. The fragment programs then blend over the picture, write what opaque passes write, or lay a
 * mark on a surface. Defines choose between variants of the same text, and the pieces must stay in
 * their order, since later ones use what earlier ones declare.
 */
#include "render/shaders/EffectShaders.h"

#include "render/shaders/CommonShaders.h"

using namespace CommonShaders;
using engine::Blend;
using engine::DepthTest;
using engine::PassState;
using engine::ShaderPass;

namespace {

constexpr std::string_view Quad = R"glsl(
uniform mat4 BillboardMatrix, UprightBillboardMatrix;
uniform vec4 TargetSize;
out vec3 place, tint;
out vec2 uv;
out float opacity;
#ifdef SOFT
flat out float softness;
#endif
vec2 Corner() { return vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0 - 1.0; }
// Bit 0 mirrors the picture from left to right, bit 1 upside down. Those above say how far a particle is turned.
vec2 Mirrored(int bits) { return Corner() * (1.0 - 2.0 * vec2(bits & 1, bits >> 1 & 1)); }
void At(vec3 p) {
    place = p;
    gl_Position = ViewProjection * vec4(p, 1.0);
}
// A quad along the way from a to b, turned toward the eye.
void Ribbon(vec3 a, vec3 b, float halfA, float halfB) {
    uv = Corner() * 0.5 + 0.5;
    vec3 p = mix(a, b, uv.x), side = cross(b - a, ViewPosition.xyz - p);
    side *= inversesqrt(max(dot(side, side), 1e-8));
    float halfWidth = mix(halfA, halfB, uv.x);
#if !defined(HELD) && !defined(CHIP)
    float away = distance(p, ViewPosition.xyz); // thin before the eye, where it would hide the fight
    halfWidth = max(halfWidth * smoothstep(30.0, 160.0, away), min(halfWidth, 0.005 * away));
#endif
    At(p + side * Corner().y * halfWidth);
}
)glsl";

// A page of a flip-book is one of 4 x 4 cells, the first at the top left; page -1 is a whole picture.
constexpr std::string_view ParticleVertex = R"glsl(
in vec4 Position;
in vec2 TexCoord0;
in ivec2 TexCoord1;
in vec3 TexCoord2;
void main() {
    tint = TexCoord2;
    opacity = Position.w;
#ifdef SOFT
    softness = max(3.0, 0.25 * TexCoord0.y);
#endif
    int page = TexCoord1.x;
    vec2 corner = Mirrored(TexCoord1.y);
    uv = page < 0 ? corner * 0.5 + 0.5 : (vec2(page & 3, 3 - (page >> 2 & 3)) + corner * 0.48 + 0.5) / 4.0;
#ifdef SCREEN
    place = vec3(0.0);
    vec2 reach = TexCoord0 * vec2(TargetSize.y * TargetSize.z, 1.0);
    gl_Position = vec4(Position.x + Corner().x * reach.x, Corner().y * reach.y - 1.0, 0.0, 1.0);
#else
    vec3 middle = Position.xzy;
#if defined(BEFORE)
    middle += 10.0 * normalize(ViewPosition.xyz - middle);
#elif defined(BEHIND)
    middle -= 10.0 * normalize(ViewPosition.xyz - middle);
#endif
    float turn = 6.2832 / 32.0 * float(TexCoord1.y >> 2), s = sin(turn), c = cos(turn);
    At(middle + mat3(BillboardMatrix) * vec3(mat2(c, s, -s, c) * Corner() * TexCoord0, 0.0));
    float away = distance(Position.xzy, ViewPosition.xyz);
    opacity *= smoothstep(0.5, 1.8, away / max(TexCoord0.x, TexCoord0.y)); // or a puff before the eye would be a fog
#ifdef AFAR
    opacity *= smoothstep(40.0, 240.0, away);
#endif
#ifdef LAMP
    gl_Position.z = 0.89 * gl_Position.w; // just behind the held weapon
#endif
#endif
}
)glsl";

// Flat on a surface, a little nearer to the eye than that.
constexpr std::string_view MarkVertex = R"glsl(
in vec4 Position;
in vec3 Normal;
in vec2 TexCoord0;
in int TexCoord1;
void main() {
    tint = vec3(1.0);
    opacity = Position.w;
    uv = Mirrored(TexCoord1) * 0.5 + 0.5;
    vec3 n = Normal.xzy;
    vec3 across = dot(n.xz, n.xz) < 1e-6 ? vec3(0.0, 0.0, 1.0) : normalize(vec3(-n.z, 0.0, n.x));
    vec2 corner = Corner() * TexCoord0;
    At(mix(Position.xzy + across * corner.x + cross(across, n) * corner.y, ViewPosition.xyz, 0.002));
}
)glsl";

// Start and end, each with half its width.
constexpr std::string_view RibbonVertex = R"glsl(
in vec4 Position, TexCoord0;
in vec3 TexCoord1;
void main() {
    tint = TexCoord1;
    opacity = 1.0;
    vec3 a = (ModelMatrix * vec4(Position.xzy, 1.0)).xyz, b = (ModelMatrix * vec4(TexCoord0.xzy, 1.0)).xyz;
    Ribbon(a, b, Position.w, TexCoord0.w);
#ifdef HELD
    gl_Position.z = mix(gl_Position.z, gl_Position.w, 0.9); // as deep as the weapon is drawn
#endif
}
)glsl";

// Drops in a column that fall and come in again at the top: how far they are, the column's height and its floor.
constexpr std::string_view RainVertex = R"glsl(
in vec3 Position;
uniform vec4 Fall;
void main() {
    tint = vec3(1.0);
    opacity = 1.0;
    uv = Corner() * 0.5 + 0.5;
    float bottom = Fall.z, up = mod(Position.z - bottom - Fall.x, max(Fall.y, 1.0));
    At(vec3(Position.x, bottom + up, Position.y) + mat3(UprightBillboardMatrix) * vec3(Corner() * vec2(0.55, 16.0), 0.0));
}
)glsl";

// The mesh brings its own shape and texture coordinates, so Corner() is not used; Quad is still
// needed for the outputs and At(). The depth is squeezed into the nearest tenth, as for HELD
// ribbons: 0.5 becomes 0.95.
constexpr std::string_view StreamVertex = R"glsl(
in vec3 Position;
in vec2 TexCoord0;
void main() {
    tint = vec3(1.0);
    opacity = 1.0;
    uv = TexCoord0;
    At((ModelMatrix * vec4(Position.xzy, 1.0)).xyz);
    gl_Position.z = mix(gl_Position.z, gl_Position.w, 0.9);
}
)glsl";

// Must match the outputs of Quad in name and type, or the programs don't link. The flat softness
// is declared apart, in OverFragment, because only SOFT passes have it.
constexpr std::string_view Inputs = R"glsl(
in vec3 place, tint;
in vec2 uv;
in float opacity;
uniform sampler2D MainTexture;
)glsl";

// Pictures with premultiplied alpha: fire adds, smoke covers, with one way of blending. The colour is taken out, shown
// like all others, and put back.
constexpr std::string_view OverFragment = R"glsl(
out vec4 Colour;
#ifdef SOFT
uniform sampler2D NormalTexture, DistanceTexture;
flat in float softness;
// Where it cuts through something solid it gets thinner, large ones from further off.
float Thickness() {
    vec3 way = place - ViewPosition.xyz;
    float beyond = texelFetch(DistanceTexture, ivec2(gl_FragCoord.xy), 0).r * gl_FragCoord.w - 1.0; // of that way
    float gap = beyond * length(way);
    if (beyond == -1.0 || gap > 2.5 * softness) return 1.0; // whatever the normal is
    vec3 normal = texelFetch(NormalTexture, ivec2(gl_FragCoord.xy), 0).xyz;
    if (normal.y > 0.7) gap = max(-beyond * way.y, gap - 1.5 * softness); // floors are mostly seen aslant
    return clamp(gap / softness, 0.0, 1.0);
}
#else
float Thickness() { return 1.0; }
#endif
void main() {
    vec4 c = texture(MainTexture, uv);
    float most = max(c.a, max(c.r, max(c.g, c.b)));
    if (most == 0.0) discard; // half of most pictures: in a fire, dozens of them lie one over another
    Colour = vec4(Shown(c.rgb / max(most, 1e-4), tint) * most, c.a) * opacity * Thickness();
}
)glsl";

// Cuts out at half alpha instead of blending, since a pixel in the solid targets can hold one
// surface only. A flat picture has no normal of its own, so it gets the direction to the eye, and
// lights added later reach it from the viewer's side. SHINING ones have full light and glow;
// others start from a light of 0.4.
constexpr std::string_view SolidFragment = R"glsl(
void main() {
    vec4 c = texture(MainTexture, uv);
    if (c.a < 0.5) discard;
    vec3 toEye = normalize(ViewPosition.xyz - place);
#ifdef SHINING
    Solid(c.rgb * tint, 1.0, vec3(1.0), toEye);
#else
    Solid(c.rgb * tint, 0.0, vec3(0.4), toEye);
#endif
}
)glsl";

// Without STRAIGHT the plain colour goes out with its opacity in alpha, and the surface below is
// lit later. With STRAIGHT that is the finished picture, so the colour goes through Shown here and
// is multiplied by its alpha.
constexpr std::string_view MarkFragment = R"glsl(
out vec4 Colour;
void main() {
    Colour = texture(MainTexture, uv) * vec4(1.0, 1.0, 1.0, opacity);
#ifdef STRAIGHT
    Colour.rgb = Shown(Colour.rgb, vec3(1.0)) * Colour.a;
#endif
}
)glsl";

// Solid things in front hide the effect. The colour arrives already multiplied by its opacity, so
// a texel with alpha 0 only adds to what is behind, and one with alpha 1 replaces it.
constexpr PassState LaidOver{.depthTest = DepthTest::Nearer, .blend = Blend::Premultiplied};

// View must come first, for its matrices and Shown. The vertex text follows Quad, whose outputs it
// fills; OverFragment follows Inputs, which it reads.
constexpr ShaderPass OverPass(int number, std::string_view vertex, std::string_view defines = "",
                              PassState state = LaidOver) {
    return {number, {View, Quad, vertex}, {View, Inputs, OverFragment}, defines, state};
}

// Solid stands before SolidFragment, which calls it. These passes write depth, so they hide one
// another rightly in whatever order they are drawn.
constexpr ShaderPass SolidPass(int number, std::string_view vertex, std::string_view defines = "") {
    return {number, {View, Quad, vertex}, {View, Solid, Inputs, SolidFragment}, defines, SolidBothSidesState};
}

using namespace EffectShaders;

// Number 3 is not used, so a pass's number is not its index: Screen is 4 but stands at index 3.
// SOFT thins a particle near solid things: with a half height of 40 its softness is 10, and 5 in
// front of a wall it has half its opacity. BeforeBody goes without SOFT, or the body it starts in
// would thin it away. LAMP sets a depth of 0.89, just short of the 0.9 where the held weapon's
// range begins.
constexpr ShaderPass spritePasses[] = {
    OverPass(SpritePass::Over, ParticleVertex, "SOFT"),
    OverPass(SpritePass::OverWorld, ParticleVertex, "LAMP"),
    SolidPass(SpritePass::Solid, ParticleVertex),
    OverPass(SpritePass::Screen, ParticleVertex, "SCREEN", {.blend = Blend::Premultiplied}),
    OverPass(SpritePass::OverAfar, ParticleVertex, "SOFT AFAR"),
    OverPass(SpritePass::BeforeBody, ParticleVertex, "BEFORE"),
    OverPass(SpritePass::BehindBody, ParticleVertex, "SOFT BEHIND"),
};
// Both draw the same quad with the same text and differ in their targets. IntoColour writes the
// first target alone, so the surface keeps its own light, normal and distance.
constexpr ShaderPass markPasses[] = {
    {MarkPass::IntoColour,
     {View, Quad, MarkVertex},
     {View, Inputs, MarkFragment},
     "",
     {.depthTest = DepthTest::Nearer, .colourTargets = 1, .blend = Blend::Over}},
    {MarkPass::OntoPicture,
     {View, Quad, MarkVertex},
     {View, Inputs, MarkFragment},
     "",
     {.depthTest = DepthTest::Nearer, .blend = Blend::LaidOn}},
};
// SHINING tracers get thinner before the eye. CHIP turns that off in Ribbon, so chips keep their
// width, and without SHINING they are lit dimly.
constexpr ShaderPass tracerPasses[] = {SolidPass(0, RibbonVertex, "SHINING"), SolidPass(1, RibbonVertex, "CHIP")};
constexpr ShaderPass trailPasses[] = {OverPass(0, RibbonVertex)};
// A drop wraps round by the remainder: one at 100 above the floor, in a column 128 high, that has
// fallen 130 stands at -30 + 128 = 98. GLSL's mod is never negative for a positive divisor, so no
// drop gets below the floor.
constexpr ShaderPass rainPasses[] = {OverPass(0, RainVertex)};
// HELD does two things: it leaves out the thinning, since the muzzle is close to the eye, and it
// moves the depth into the weapon's range.
constexpr ShaderPass flashPasses[] = {OverPass(0, RibbonVertex, "HELD")};
constexpr ShaderPass streamPasses[] = {OverPass(0, StreamVertex)};

} // namespace

namespace EffectShaders {

// A const at namespace scope is private to its file unless declared extern before, so these
// definitions need the declarations of the header.
const engine::Shader particles{"effects/particles", spritePasses};
const engine::Shader marks{"effects/marks", markPasses};
const engine::Shader tracers{"effects/tracers", tracerPasses};
const engine::Shader trails{"effects/trails", trailPasses};
const engine::Shader rain{"effects/rain", rainPasses};
const engine::Shader muzzleFlash{"effects/muzzle_flash", flashPasses};
const engine::Shader stream{"effects/stream", streamPasses};

} // namespace EffectShaders
