/*
 * Builds the programs that draw models: still, animated, translucent and held in the hand, with
 * passes that cast shadows into light views. One vertex program serves them all: it unpacks a
 * corner from the frame buffer, blends it between poses, places it and works out its light.
 * Fragment programs then write the opaque targets, blend over the picture or write the nearness to
 * a light. FRAMES adds the blending of poses, HELD the treatment of the weapon, and LIT, BRIGHT or
 * UNLIT picks the light; with none of these three it is OwnBrightness alone.
 */
#include "render/shaders/CommonShaders.h"
#include "render/shaders/WorldShaders.h"

using namespace CommonShaders;
using namespace WorldShaders;
using engine::ShaderPass;

namespace {

// Models have no vertex streams: the corners of all frames lie in one buffer, as `assets/PackedFrames.h` has them.
// Light is computed for each corner, since that is much cheaper without a graphics card.
constexpr std::string_view ModelVertex = R"glsl(
layout(std430, binding = 0) readonly buffer FrameVertices { uint record[]; };
layout(std430, binding = 1) readonly buffer TexCoords { vec2 corner[]; };
uniform int FromFrameOffset, FrameOffset, FromIdleOffset, IdleOffset, LightCount;
uniform float FrameBlend, IdleBlend, IdleShare, AimSlope, OwnBrightness, LightRadii[4], LightStyles[4];
uniform vec4 LightColours[4], LightPositions[4], FloorLight, VertexNormals[162];
uniform vec4 Jolt; // how far a hit has pushed his head, and turned him
uniform vec4 FrameBoxes[8]; // the least corner and the step of this frame, of the one before, and of two idle ones
out vec3 place, normal, light;
out vec2 uv;
#ifdef BRIGHT
out float reach; // of a beam of light, 1 at its end
#endif

// Files hold the game's axes.
vec3 PlaceOf(uint r, int box) {
    return FrameBoxes[box].xzy + FrameBoxes[box + 1].xzy * vec3(r & 255u, r >> 16 & 255u, r >> 8 & 255u);
}
vec3 NormalOf(uint r) { return VertexNormals[r >> 24].xzy; }

// Lamps on all sides would leave no shape: most light comes from above and one side.
float Shape() {
    float shape = 0.9 + 0.5 * dot(normal, vec3(0.41, 0.77, 0.49));
#if defined(FRAMES) && !defined(HELD)
    // What moves has a bright side from wherever one looks, and a rim that lifts it off the wall behind it.
    vec3 toEye = normalize(ViewPosition.xyz - place);
    float rim = 1.0 - abs(dot(normal, toEye));
    shape += 0.35 * dot(normal, vec3(toEye.z, 0.0, -toEye.x)) + 0.15 + rim * rim * rim * (0.5 + 0.5 * normal.y);
#endif
    return shape;
}

vec3 EntityLight() {
    vec3 sum = vec3(max(OwnBrightness, 0.12)); // nothing is ever quite black
    for (int i = 0; i < min(LightCount, 4); ++i) {
        vec3 toLight = LightPositions[i].xyz - place;
        float d = length(toLight), fade = clamp(1.0 - d / max(LightRadii[i], 0.01), 0.0, 1.0);
        float strength = LightStyleValues[clamp(int(LightStyles[i]), 0, 63)] * fade;
        sum += LightColours[i].rgb * strength * (0.4 + 0.6 * max(dot(normal, toLight / max(d, 0.01)), 0.0));
    }
    vec3 fromGround = 0.6 * FloorLight.rgb;
#if defined(FRAMES) && !defined(HELD)
    fromGround = max(fromGround, min(1.5 * FloorLight.rgb, 0.34)); // or dark people in the shade would have no face
#elif defined(HELD)
    fromGround = max(0.9 * FloorLight.rgb, min(2.5 * FloorLight.rgb, 0.4)); // what one always sees is never a black shape
#endif
    return max(sum, fromGround) * Shape();
}

void main() {
    uint now = record[gl_VertexID + FrameOffset]; // the number of a vertex is the value in the index buffer
    vec3 v = PlaceOf(now, 0), n = NormalOf(now);
#ifdef FRAMES
    uint before = record[gl_VertexID + FromFrameOffset];
    float blend = min(FrameBlend, 1.0);
    v = mix(PlaceOf(before, 2), v, blend);
    n = mix(NormalOf(before), n, blend);
    if (IdleShare > 0.0) { // on the way into his idle pose, or out of it
        uint idle = record[gl_VertexID + IdleOffset], idleBefore = record[gl_VertexID + FromIdleOffset];
        v = mix(v, mix(PlaceOf(idleBefore, 6), PlaceOf(idle, 4), IdleBlend), IdleShare);
        n = mix(n, mix(NormalOf(idleBefore), NormalOf(idle), IdleBlend), IdleShare);
    }
    v.y += AimSlope * v.x * smoothstep(4.0, 20.0, v.y); // from the waist up
#endif
    vec4 p = ModelMatrix * vec4(v, 1.0);
#if defined(FRAMES) && !defined(HELD)
    float height = clamp((v.y + 24.0) / 54.0, 0.0, 1.1), bend = height * height; // his feet stay where they are
    vec2 beside = p.xz - ModelMatrix[3].xz;
    p.xyz += bend * (Jolt.xyz + Jolt.w * vec3(-beside.y, 0.0, beside.x));
#endif
    place = p.xyz;
    normal = normalize(mat3(ModelMatrix) * n);
    uv = corner[gl_VertexID];
    gl_Position = ViewProjection * p;
#if defined(LIT)
    light = EntityLight();
#elif defined(BRIGHT)
    light = vec3(1.0, 0.8, 0.5);
    reach = abs(v.x) / 188.0;
#elif defined(UNLIT)
    light = max(vec3(OwnBrightness), 0.6 * FloorLight.rgb) * Shape();
#else
    light = vec3(OwnBrightness);
#endif
#ifdef HELD
    // the nearest tenth of the depth range: the world can't cut into what is held before the eye
    gl_Position.z = mix(gl_Position.z, gl_Position.w, 0.9);
#endif
}
)glsl";

constexpr std::string_view SolidFragment = R"glsl(
in vec3 place, normal, light;
in vec2 uv;
uniform sampler2D MainTexture;
#ifdef HELD
// How steel was ground: noise from 0 to 1.
float Dice(vec2 at) { return fract(43758.5 * sin(dot(at, vec2(12.9898, 78.233)))); }
float Brushed(vec2 at) {
    vec2 cell = floor(at), part = smoothstep(0.0, 1.0, at - cell);
    vec2 below = vec2(Dice(cell), Dice(cell + vec2(1.0, 0.0))), above = vec2(Dice(cell + vec2(0.0, 1.0)), Dice(cell + 1.0));
    vec2 across = mix(below, above, part.y);
    return mix(across.x, across.y, part.x);
}
#endif
void main() {
    vec3 facing = normalize(normal), colour = texture(MainTexture, uv).rgb;
#ifdef HELD
    // What is grey is steel: it mirrors a bright sky over a dark ground, and a light that wanders as one turns.
    // Fingers, wood and cloth darken where they turn away.
    vec3 look = normalize(place - ViewPosition.xyz);
    float steel = smoothstep(0.0, 0.04, colour.b - colour.r), turned = abs(dot(look, facing));
    float brushed = Brushed(uv * vec2(40.0, 1700.0)) - 0.5, wavy = Brushed(uv * vec2(60.0, 60.0)) - 0.5;
    vec3 way = reflect(look, normalize(facing + vec3(0.12, 0.2, -0.1) * wavy + 0.04 * brushed));
    float spot = abs(dot(way, vec3(0.72, 0.38, 0.58)));
    float gleam = 0.5 + 0.42 * smoothstep(-0.15, 0.35, way.y) + 0.55 * pow(spot, 6.0) + 0.9 * pow(spot, 60.0);
    gleam += 0.35 * pow(1.0 - turned, 3.0) + 0.12 * brushed;
    float matt = 0.58 + 0.38 * sqrt(turned) + 0.12 * pow(spot, 24.0);
    colour *= mix(matt, gleam, steel);
    facing *= 0.35; // or one's own shots would bleach one's hands
#endif
    Solid(colour, 0.0, light, facing);
}
)glsl";

// The colour goes out plain with its cover in alpha, except for BRIGHT, which is added and so has
// to be multiplied by its cover here. A beam seen head on, halfway along, with an opaque texture
// and a tint alpha of 0.5 has cover 0.25, and its colour is scaled by 1.4 * 0.25 = 0.35. Where its
// side turns edge on to the eye the cover falls to 0, which hides the outline of the mesh.
constexpr std::string_view OverFragment = R"glsl(
in vec3 place, normal, light;
in vec2 uv;
uniform sampler2D MainTexture;
uniform vec4 TintColour;
out vec4 Colour;
#ifdef BRIGHT
in float reach;
float Thickness() { // light in the air has no edges
    float facing = abs(dot(normalize(normal), normalize(ViewPosition.xyz - place)));
    return smoothstep(0.0, 0.9, facing) * clamp(1.0 - reach, 0.0, 1.0);
}
#else
float Thickness() { return 1.0; }
#endif
void main() {
    vec4 c = texture(MainTexture, uv);
    float cover = c.a * TintColour.a * Thickness();
    Colour = vec4(Shown(c.rgb, light), cover);
#ifdef BRIGHT
    Colour.rgb *= 1.4 * cover; // it is added to what is behind
#endif
}
)glsl";

// Solid has to stand before SolidFragment, which calls it, and after View, whose Shown it uses
// when STRAIGHT is defined.
constexpr ShaderPass Opaque(int number, std::string_view defines) {
    return {number, {View, ModelVertex}, {View, Solid, SolidFragment}, defines, SolidState};
}

constexpr ShaderPass Translucent(int number, std::string_view defines) {
    engine::PassState state = OverState;
    // Without this the far side of a closed model would show through its near side.
    state.cullBack = true;
    // Compares the whole text of the defines, so BRIGHT together with another word would keep the
    // usual blending.
    if (defines == "BRIGHT") state.blend = engine::Blend::Add;
    return {number, {View, ModelVertex}, {View, OverFragment}, defines, state};
}

// Draws both sides, so an open or thin model casts a shadow whichever side faces the light. The
// fragment program takes only the place from the vertex program: 50 away from a light that reaches
// 200, it writes a nearness of 0.75 and its square, 0.5625, plus a little for the slope.
constexpr ShaderPass Caster(std::string_view defines) {
    return {CasterPass, {View, ModelVertex}, {CasterFragment}, defines, SolidBothSidesState};
}

// Without FRAMES only the first two boxes are read, and aim, idle pose and Jolt have no effect.
// Lamps adds up to four lights: one at half its radius with style value 1 gives 0.5 of its colour
// to a corner that faces it and 0.2 to one turned away. NoLamps takes the larger of OwnBrightness
// and 0.6 of the floor's light.
constexpr ShaderPass staticPasses[] = {
    Opaque(ModelPass::OwnLight, ""),
    Opaque(ModelPass::Lamps, "LIT"),
    Opaque(ModelPass::NoLamps, "UNLIT"),
    Caster(""),
};
// A corner is three bytes within its frame's box: with a least x of -20 and a step of 0.5, byte
// 100 is at 30. The frames have different boxes, so each must be unpacked with its own before they
// are mixed. FrameBlend stops at 1, so a late frame holds its pose. Jolt grows with the square of
// the height: nothing at -24, a quarter at 3, the whole at 30. The caster has FRAMES too, so that
// the shadow takes the same pose as the body.
constexpr ShaderPass animatedPasses[] = {
    Opaque(ModelPass::OwnLight, "FRAMES"),
    Opaque(ModelPass::Lamps, "FRAMES LIT"),
    Opaque(ModelPass::NoLamps, "FRAMES UNLIT"),
    Caster("FRAMES"),
};
// A beam has a fixed warm light that no lamp changes, and fades along x until it ends 188 from the
// model's origin.
constexpr ShaderPass translucentStaticPasses[] = {
    Translucent(TranslucentModelPass::Usual, "LIT"),
    Translucent(TranslucentModelPass::LightBeam, "BRIGHT"),
};
constexpr ShaderPass translucentAnimatedPasses[] = {Translucent(TranslucentModelPass::Usual, "FRAMES LIT")};
constexpr ShaderPass heldWeaponPasses[] = {Opaque(ModelPass::Lamps, "FRAMES LIT HELD")};

} // namespace

namespace WorldShaders {

const engine::Shader staticModels{"world/static_models", staticPasses};
const engine::Shader animatedModels{"world/animated_models", animatedPasses};
const engine::Shader translucentStaticModels{"world/translucent_static_models", translucentStaticPasses};
const engine::Shader translucentAnimatedModels{"world/translucent_animated_models", translucentAnimatedPasses};
const engine::Shader heldWeapon{"world/view_model", heldWeaponPasses};

} // namespace WorldShaders
