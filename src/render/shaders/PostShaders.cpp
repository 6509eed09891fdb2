#include "render/shaders/CommonShaders.h"
#include "render/shaders/WorldShaders.h"

using namespace CommonShaders;
using namespace WorldShaders;
using engine::ShaderPass;

namespace {

// Each pair of taps lies between texels, so that one reading mixes two of them. The loops have fixed bounds: without a
// graphics card, readings in a loop of unknown length cost many times as much.
constexpr std::string_view BlurFragment = R"glsl(
in vec2 uv;
uniform sampler2D SourceTexture;
uniform float Offsets[8], Weights[8];
uniform int TapCount;
uniform vec4 Direction;
out vec4 Colour;
void Pair(int i) {
    vec2 step = Direction.xy * Offsets[i];
    Colour += (textureLod(SourceTexture, uv + step, 0.0) + textureLod(SourceTexture, uv - step, 0.0)) * Weights[i];
}
void main() {
    Colour = textureLod(SourceTexture, uv, 0.0) * Weights[0];
    Pair(1);
    if (TapCount > 2) for (int i = 2; i < 4; ++i) Pair(i);
    if (TapCount > 4) for (int i = 4; i < 6; ++i) Pair(i);
}
)glsl";

constexpr std::string_view CopyFragment = R"glsl(
in vec2 uv;
uniform sampler2D SourceTexture;
out vec4 Colour;
void main() { Colour = textureLod(SourceTexture, uv, 0.0); }
)glsl";

constexpr ShaderPass blurPasses[] = {
    {BlurPass::OneDirection, {ScreenVertex}, {BlurFragment}},
    {BlurPass::Copy, {ScreenVertex}, {CopyFragment}},
};

// Shrinks the picture; the first time only what is brighter than full light goes on.
constexpr std::string_view GlowFragment = R"glsl(
in vec2 uv;
uniform sampler2D SourceTexture;
uniform vec4 Direction; // to the next texel of the source
out vec4 Colour;
vec3 Bright(vec2 corner) {
    vec3 c = textureLod(SourceTexture, uv + corner * Direction.xy, 0.0).rgb;
#ifdef FIRST
    c -= 1.0;
#endif
    return clamp(c, 0.0, 16.0);
}
void main() {
#ifdef FIRST
    const float reach = 1.0;
#else
    const float reach = 0.5;
#endif
    vec3 sum = Bright(vec2(-reach)) + Bright(vec2(reach, -reach)) + Bright(vec2(-reach, reach)) + Bright(vec2(reach));
    Colour = vec4(sum / 4.0, 1.0);
}
)glsl";

// Large and near lamps would else drown their own shape in light.
constexpr std::string_view GlowAddFragment = R"glsl(
in vec2 uv;
uniform sampler2D SourceTexture;
out vec4 Colour;
void main() {
    vec3 glow = textureLod(SourceTexture, uv, 0.0).rgb;
    Colour = vec4(glow / (1.0 + 3.0 * glow), 1.0);
}
)glsl";

constexpr ShaderPass glowPasses[] = {
    {GlowPass::ShrinkBrightest, {ScreenVertex}, {GlowFragment}, "FIRST"},
    {GlowPass::Shrink, {ScreenVertex}, {GlowFragment}},
    {GlowPass::Add, {ScreenVertex}, {GlowAddFragment}, "", {.blend = engine::Blend::Add}},
};

// How much light corners keep, for each second pixel: looks at the places around a pixel, on rings that are turned from
// pixel to pixel. What lies in front of the surface within 32 units hides light.
constexpr std::string_view OcclusionFragment = R"glsl(
out vec4 Colour;
float Hides(vec3 place, vec3 normal, vec2 point) {
    vec2 rim = 0.5 * TargetSize.zw;
    vec3 v = WayTo(clamp(point, rim, 1.0 - rim)) - place;
    float d = length(v);
    return clamp(dot(normal, v) / max(d, 0.01) - 0.1, 0.0, 1.0) * clamp(2.0 - d / 32.0, 0.0, 1.0);
}
void main() {
    const vec2 directions[4] = vec2[](vec2(1.0, 0.0), vec2(0.7071, 0.7071), vec2(0.0, 1.0), vec2(-0.7071, 0.7071));
    ivec2 texel = ivec2(gl_FragCoord.xy * 2.0);
    vec2 point = (vec2(texel) + 0.5) * TargetSize.zw;
    vec3 place = WayTo(texel), normal = texelFetch(NormalTexture, texel, 0).xyz;
    float turn = 6.2832 * fract(52.9829 * fract(dot(gl_FragCoord.xy, vec2(0.06711, 0.00584)))), s = sin(turn), c = cos(turn);
    float reach = clamp(16.0 * TargetSize.x / max(length(place), 1.0), 2.0, 0.1 * TargetSize.x), hidden = 0.0;
    if (normal != vec3(0.0)) { // the sky has none
        normal = normalize(normal) * mat3(BillboardMatrix);
        for (int i = 0; i < 4; ++i) {
            vec2 way = mat2(c, s, -s, c) * directions[i] * (reach / float(RINGS));
            for (int ring = 1; ring <= RINGS; ++ring) {
                vec2 step = round(way * float(ring)) * TargetSize.zw; // from texel to texel: between them nothing may be
                hidden += Hides(place, normal, point + step) + Hides(place, normal, point - step);
            }
        }
    }
    Colour = vec4(clamp(1.0 - 2.0 * hidden / float(RINGS * 8), 0.0, 1.0));
}
)glsl";

constexpr int NoOcclusion = 2;
constexpr ShaderPass occlusionPasses[] = {
    {OcclusionPass::Coarse, {ScreenVertex}, {"#define RINGS 2", View, Seen, OcclusionFragment}, "", {}, NoOcclusion},
    {OcclusionPass::Fine, {ScreenVertex}, {"#define RINGS 4", View, Seen, OcclusionFragment}, "", {}, NoOcclusion},
    {NoOcclusion, {ScreenVertex}, {"out vec4 Colour; void main() { Colour = vec4(1.0); }"}},
};

} // namespace

namespace WorldShaders {

const engine::Shader blur{"world/blur", blurPasses};
const engine::Shader glow{"world/glow", glowPasses};
const engine::Shader occlusion{"world/occlusion", occlusionPasses};

} // namespace WorldShaders
