#include "render/shaders/CommonShaders.h"
#include "render/shaders/WorldShaders.h"

using namespace CommonShaders;
using engine::ShaderPass;

namespace {

constexpr ShaderPass clearPasses[] = {{.number = 1}};

// Colour times light. What glows exceeds 1, which the glow passes spread.
constexpr std::string_view ResolveFragment = R"glsl(
uniform sampler2D MainTexture, SceneTexture1, OcclusionTexture;
uniform vec4 TargetSize;
layout(location = 0) out vec4 Colour;
layout(location = 1) out vec4 Copy;
void main() {
    ivec2 texel = ivec2(gl_FragCoord.xy);
    vec4 surface = texelFetch(MainTexture, texel, 0);
    vec3 light = texelFetch(SceneTexture1, texel, 0).rgb;
#ifdef OCCLUSION
    light *= textureLod(OcclusionTexture, gl_FragCoord.xy * TargetSize.zw, 0.0).r;
#endif
    vec3 c = Shown(surface.rgb, light) * (1.0 + surface.a);
#ifdef FILM
    c *= (1.0 + 0.25 * c) / (0.6 + c); // deeper shadows, softer highlights
#endif
    Colour = Copy = vec4(c, 1.0);
}
)glsl";

constexpr ShaderPass ResolvePass(int number, std::string_view defines) {
    return {number, {ScreenVertex}, {View, ResolveFragment}, defines};
}

constexpr ShaderPass resolvePasses[] = {
    ResolvePass(0, ""),
    ResolvePass(1, ""),
    ResolvePass(2, "OCCLUSION"),
    ResolvePass(3, "FILM"),
    ResolvePass(4, "OCCLUSION FILM"),
};

// The ramp of brightness and contrast moves a value by a 255th at most; what the player sees is 64 times that.
constexpr std::string_view CompositeFragment = R"glsl(
in vec2 uv;
uniform sampler2D SourceTexture, ContrastRampTexture;
uniform vec4 ScreenBlend;
uniform mat4 ColourFilter;
out vec4 Colour;
float Ramp(float c) { return textureLod(ContrastRampTexture, vec2((c * 255.0 + 0.5) / 256.0, 0.5), 0.0).r; }
void main() {
    vec3 c = clamp(textureLod(SourceTexture, uv, 0.0).rgb, 0.0, 1.0);
    c = clamp(c + 64.0 * (vec3(Ramp(c.r), Ramp(c.g), Ramp(c.b)) - c), 0.0, 1.0);
#ifdef STYLE1
    c = (ColourFilter * vec4(c, 1.0)).rgb;
#endif
    Colour = vec4(mix(c, ScreenBlend.rgb, clamp(ScreenBlend.a, 0.0, 1.0)), 1.0);
}
)glsl";

constexpr ShaderPass compositePasses0[] = {{0, {ScreenVertex}, {CompositeFragment}}};
constexpr ShaderPass compositePasses1[] = {{0, {ScreenVertex}, {CompositeFragment}, "STYLE1"}};

} // namespace

namespace WorldShaders {

const engine::Shader clear{"world/clear", clearPasses};
const engine::Shader resolve{"world/resolve", resolvePasses};
const std::array<engine::Shader, 2> composite = {engine::Shader{"world/composite0", compositePasses0},
                                                 engine::Shader{"world/composite1", compositePasses1}};

} // namespace WorldShaders
