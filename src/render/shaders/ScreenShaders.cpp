/*
 * Multiplies drawn surface colours by their light, then smooths, adjusts and tints the finished
 * picture. The resolve passes read colour, light and, if asked, occlusion at one texel and may
 * write values above 1; the composite passes clamp what they read to 0 to 1, so glow has to be
 * taken from the picture before them. One fragment text serves many passes, which differ in the
 * defines they set. The shader objects at the end give each list of passes its name.
 */
#include "render/shaders/CommonShaders.h"
#include "render/shaders/WorldShaders.h"

using namespace CommonShaders;
using namespace WorldShaders;
using engine::ShaderPass;

namespace {

// A number and nothing else: this pass brings no vertex or fragment text.
constexpr ShaderPass clearPasses[] = {{.number = 0}};

// Colour times light. What glows exceeds 1, which the glow passes spread.
constexpr std::string_view ResolveFragment = R"glsl(
uniform sampler2D MainTexture, LightTexture, OcclusionTexture;
uniform vec4 TargetSize;
layout(location = 0) out vec4 Colour;
layout(location = 1) out vec4 Copy;
void main() {
    ivec2 texel = ivec2(gl_FragCoord.xy);
    vec4 surface = texelFetch(MainTexture, texel, 0);
    vec3 light = texelFetch(LightTexture, texel, 0).rgb;
#ifdef OCCLUSION
    light *= textureLod(OcclusionTexture, gl_FragCoord.xy * TargetSize.zw, 0.0).r;
#endif
    vec3 c = Shown(surface.rgb, light) * (1.0 + 2.0 * surface.a);
#ifdef FILM
    vec3 m = clamp(c, 0.0, 1.0);
    c += 0.5 * (m * m * (3.0 - 2.0 * m) - m); // deeper shadows, softer highlights
#endif
    Colour = Copy = vec4(c, 1.0);
}
)glsl";

// View goes before ResolveFragment because that text calls Shown without defining it. A surface
// alpha of 0.5 doubles the lit colour, 1 triples it. FILM turns 0.25 into about 0.20 and 0.75 into
// about 0.80; from 1 upwards it adds nothing, so glow keeps its strength.
constexpr ShaderPass Resolve(int number, std::string_view defines) {
    return {number, {ScreenVertex}, {View, ResolveFragment}, defines};
}

constexpr ShaderPass resolvePasses[] = {
    Resolve(ResolvePass::Usual, ""),           Resolve(ResolvePass::Occluded, "OCCLUSION"),
    Resolve(ResolvePass::FilmTone, "FILM"),    Resolve(ResolvePass::Occluded + ResolvePass::FilmTone, "OCCLUSION FILM"),
    Resolve(ResolvePass::UsualGamma, "USUAL"),
};

// Smoothing comes first, then contrast and brightness, then the colour filter. Below a contrast of
// 0.08, or an eighth of the brightest luma, it sharpens: 0.52 among neighbours of 0.50 becomes
// 0.53. With dark above and light below, edge points sideways for up to 8 pixels. The wide mix is
// dropped for the near one when its luma leaves the range of the five readings, since it has then
// reached across something else.
constexpr std::string_view CompositeFragment = R"glsl(
in vec2 uv;
uniform sampler2D SourceTexture;
uniform vec4 ContrastAndBrightness;
uniform mat4 ColourFilter;
out vec4 Colour;
vec3 At(vec2 place) { return clamp(textureLod(SourceTexture, place, 0.0).rgb, 0.0, 1.0); }
#ifdef RICH
float Luma(vec3 c) { return dot(c, vec3(0.299, 0.587, 0.114)); }

// Of a neighbour, exactly.
vec3 Texel(ivec2 at) {
    return clamp(texelFetch(SourceTexture, clamp(at, ivec2(0), textureSize(SourceTexture, 0) - 1), 0).rgb, 0.0, 1.0);
}

// Where neighbours differ much, mixes along the edge between them, so that it has no steps. Elsewhere it sharpens.
vec3 Smoothed() {
    const float LeastContrast = 0.08, Reach = 8.0, Crispness = 0.5;
    vec2 pixel = 1.0 / vec2(textureSize(SourceTexture, 0));
    ivec2 texel = ivec2(uv * vec2(textureSize(SourceTexture, 0)));
#ifdef QUICK
    vec3 middle = Texel(texel);
#else
    vec3 middle = At(uv);
#endif
    vec3 corners[4] = vec3[](Texel(texel - 1), Texel(texel + ivec2(1, -1)), Texel(texel + ivec2(-1, 1)), Texel(texel + 1));
    float upperLeft = Luma(corners[0]), upperRight = Luma(corners[1]), lowerLeft = Luma(corners[2]);
    float lowerRight = Luma(corners[3]), here = Luma(middle);
    float darkest = min(here, min(min(upperLeft, upperRight), min(lowerLeft, lowerRight)));
    float brightest = max(here, max(max(upperLeft, upperRight), max(lowerLeft, lowerRight)));
    if (brightest - darkest < max(LeastContrast, 0.125 * brightest)) {
        vec3 around = 0.25 * (corners[0] + corners[1] + corners[2] + corners[3]);
        return clamp(middle + Crispness * (middle - around), 0.0, 1.0);
    }
#ifdef QUICK
    return 0.5 * middle + 0.125 * (corners[0] + corners[1] + corners[2] + corners[3]);
#endif
    vec2 edge = vec2(lowerLeft + lowerRight - upperLeft - upperRight, upperLeft + lowerLeft - upperRight - lowerRight);
    float least = max((upperLeft + upperRight + lowerLeft + lowerRight) / 32.0, 1.0 / 128.0);
    edge = clamp(edge / (min(abs(edge.x), abs(edge.y)) + least), -Reach, Reach) * pixel;
    vec3 near = 0.5 * (At(uv - edge / 6.0) + At(uv + edge / 6.0));
    vec3 wide = 0.5 * near + 0.25 * (At(uv - edge / 2.0) + At(uv + edge / 2.0));
    return Luma(wide) < darkest || Luma(wide) > brightest ? near : wide;
}
#endif

void main() {
#ifdef RICH
    vec3 c = Smoothed();
#else
    vec3 c = At(uv);
#endif
#ifdef ADJUSTED
    c = clamp((c - 0.5) * ContrastAndBrightness.x + 0.5 + ContrastAndBrightness.y, 0.0, 1.0);
#endif
#ifdef RICH
    c = (ColourFilter * vec4(c, 1.0)).rgb;
#endif
    Colour = vec4(c, 1.0);
}
)glsl";

// A hit leaves the middle clear, where one fights. All else covers the whole.
constexpr std::string_view TintFragment = R"glsl(
in vec2 uv;
uniform vec4 ScreenBlend, HurtBlend;
out vec4 Colour;
void main() {
    float rim = smoothstep(0.2, 1.3, length(uv * 2.0 - 1.0)), hurt = min(HurtBlend.a * (0.2 + 1.5 * rim), 1.0);
    float alpha = mix(ScreenBlend.a, 1.0, hurt);
    Colour = vec4(mix(ScreenBlend.rgb, HurtBlend.rgb, hurt / max(alpha, 0.001)), alpha);
}
)glsl";
// The fragment folds two layers into one, the hurt colour over the screen colour. If both cover
// half, alpha is 0.75 and the hurt colour's share is 0.5 / 0.75, two thirds. The 0.001 keeps the
// division valid when both are 0.
constexpr ShaderPass Tint{CompositePass::Tint, {ScreenVertex}, {TintFragment}, "", {.blend = engine::Blend::Over}};

constexpr int PlainerAdjusted = 2;

constexpr ShaderPass Composite(int number, std::string_view defines) {
    // Adjusted alone names a plainer pass, so each list that holds Adjusted must hold
    // PlainerAdjusted too.
    const int plainer = number == CompositePass::Adjusted ? PlainerAdjusted : -1;
    return {number, {ScreenVertex}, {CompositeFragment}, defines, {}, plainer};
}

constexpr ShaderPass plainCompositePasses[] = {
    Composite(CompositePass::Adjusted, "ADJUSTED"),
    Composite(CompositePass::AsItIs, ""),
    Composite(PlainerAdjusted, ""),
    Composite(CompositePass::Quick, ""),
    Tint,
};
// The plainer pass here gives up smoothing and the colour filter but keeps contrast and
// brightness.
constexpr ShaderPass richCompositePasses[] = {
    Composite(CompositePass::Adjusted, "RICH ADJUSTED"),
    Composite(CompositePass::AsItIs, "RICH"),
    Composite(PlainerAdjusted, "ADJUSTED"),
    Composite(CompositePass::Quick, "RICH QUICK"),
    Tint,
};

} // namespace

namespace WorldShaders {

const engine::Shader clear{"world/clear", clearPasses};
const engine::Shader resolve{"world/resolve", resolvePasses};
// Index 0 is plain, 1 rich. Both lists hold the same pass numbers, so a pass number fits either.
const std::array<engine::Shader, 2> composite = {engine::Shader{"world/plain_composite", plainCompositePasses},
                                                 engine::Shader{"world/rich_composite", richCompositePasses}};

} // namespace WorldShaders
