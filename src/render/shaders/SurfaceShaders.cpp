/*
 * Draws the map's faces, liquids, panes and sky. The vertex texts carry points through ModelMatrix
 * and ViewProjection and hand on world places and picture coordinates. Opaque faces and liquids
 * then pass colour, glow, light and normal to Solid, and the sky passes its colour to Sky, while
 * panes work out their own colour and cover, to be blended over what is there. Passes are put
 * together from shared pieces of text, in which a function must stand before its use, and defines
 * choose the variant.
 */
#include "render/shaders/CommonShaders.h"
#include "render/shaders/WorldShaders.h"

using namespace CommonShaders;
using namespace WorldShaders;
using engine::ShaderPass;

namespace {

// A light image's texel of 128 is full light, so lamps can light up to twice that. A first style from 64 on means that
// the face has no light image. The third value of the light coordinates is the speed at which a belt moves its picture,
// the fourth how strongly the face glows: less than 0 for a sheet of leaves.
constexpr std::string_view SurfaceVertex = R"glsl(
in vec4 Position, Normal, TexCoord2;
in float TexCoord1;
in uint TexCoord3;
out vec3 place;
out vec4 uv;
flat out vec3 normal;
flat out vec4 weights;
flat out float shine, lightStep;
void main() {
    vec4 p = ModelMatrix * vec4(Position.xyz, 1.0);
    place = p.xyz;
    gl_Position = ViewProjection * p;
    uv = vec4(Position.w - TexCoord2.z * Time, Normal.w, TexCoord2.xy);
    normal = mat3(ModelMatrix) * Normal.xyz;
    shine = TexCoord2.w;
    lightStep = TexCoord1;
    for (int i = 0; i < 4; ++i) {
        uint style = TexCoord3 >> 8 * i & 255u;
        weights[i] = style < 64u ? 2.0 * LightStyleValues[style] : 0.0;
    }
    if ((TexCoord3 & 255u) >= 64u) weights.x = -1.0;
}
)glsl";

// Sums up to four light styles, whose images lie lightStep apart in the light image. At a style
// value of 1, a texel of 128 gives 2 * 128 / 255, about 1. PLAIN reads only the first style and
// does not look for the -1 that marks a missing light image, so such faces need another pass, or
// their light would turn negative. Air with a share of 0.0005 a unit covers half of a face 1800
// units deep, (1800 - 800) * 0.0005; light moves towards 1 by the same share, so that dark faces
// do not darken the air.
constexpr std::string_view SurfaceFragment = R"glsl(
in vec3 place;
in vec4 uv;
flat in vec3 normal;
flat in vec4 weights;
flat in float shine, lightStep;
uniform sampler2D MainTexture, GlowTexture, LightImage;
uniform vec4 FloorLight;
// In the light image, faces lie side by side: smaller versions of it would mix neighbours.
vec3 LightOf(int style) {
    return weights[style] * textureLod(LightImage, uv.zw + vec2(style * lightStep, 0.0), 0.0).rgb;
}
#if defined(RICH) && !defined(CUTOUT)
uniform sampler2D GrainTexture;
uniform float GrainDepth;
vec3 Grained(vec3 colour) {
    float grain = 2.0 * texture(GrainTexture, uv.xy * 8.0).r - 1.0;
    return min(colour * (1.0 + 0.5 * GrainDepth * grain), 1.0);
}
#else
vec3 Grained(vec3 colour) { return colour; }
#endif
#ifdef RICH
// The air before far land: its colour, and how much of it lies in a unit of the way. The first 800 are clear.
uniform vec4 AirColour;
void SeenThroughAir(inout vec3 colour, inout vec3 light) {
    float share = clamp(AirColour.a / gl_FragCoord.w - 800.0 * AirColour.a, 0.0, 0.7);
    colour = mix(colour, AirColour.rgb, share);
    light = mix(light, vec3(1.0), share);
}
#else
void SeenThroughAir(vec3 colour, vec3 light) {}
#endif
#ifdef CUTOUT
// Sheets of leaves lose them bit by bit where one would see that they are flat.
bool IsSeenAslant() {
    vec2 leaf = floor(uv.xy * 192.0);
    float chance = fract(52.9829 * fract(dot(leaf, vec2(0.06711, 0.00584))));
    return abs(dot(normalize(place - ViewPosition.xyz), normal)) < 0.08 + 0.24 * chance;
}
#endif
void main() {
    vec4 colour = texture(MainTexture, uv.xy);
    colour.rgb = Grained(colour.rgb);
#ifdef CUTOUT
    if (colour.a < 0.5 || (shine < 0.0 && IsSeenAslant())) discard;
#endif
#ifdef PLAIN
    vec3 light = LightOf(0);
    SeenThroughAir(colour.rgb, light);
    Solid(colour.rgb, 0.0, light, normal);
#else
    vec3 light = vec3(1.0);
    if (weights.x >= 0.0) light = LightOf(0);
    for (int style = 1; style < 4; ++style)
        if (weights[style] > 0.0) light += LightOf(style);
    light = max(light, 0.4 * FloorLight.rgb); // the edge of an open door was in the dark when the map was lit
    float glow = max(shine, 0.0);
#ifdef RICH
    if (glow > 0.0) {
        vec3 mask = textureLod(GlowTexture, uv.xy, 0.0).rgb;
        glow = min(glow * max(mask.r, max(mask.g, mask.b)), 1.4);
    }
#endif
    light += min(glow, 1.0);
#ifndef GLOW
    glow = 0.0;
#endif
    SeenThroughAir(colour.rgb, light);
    Solid(colour.rgb, glow, light, normal);
#endif
}
)glsl";

// Doors and lifts are drawn before the walls and floors that they are flush with, and are what one sees there.
constexpr ShaderPass Surface(int number, std::string_view defines) {
    engine::PassState state = SolidState;
    // With a strict test the first face drawn at a depth keeps its place, so a wall flush with a
    // door cannot overwrite it. Cutouts keep the test of SolidState. Cutout is tested as a bit but
    // added with +, so the other pass numbers must leave that bit free.
    if (!(number & SurfacePass::Cutout)) state.depthTest = engine::DepthTest::StrictlyNearer;
    return {number, {View, SurfaceVertex}, {View, Solid, SurfaceFragment}, defines, state};
}

// Supplies CutOut to the caster text after it. The limit of 0.5 is the one in SurfaceFragment, so
// holes agree. The test for leaves seen aslant is left out, so what is cast does not hang on the
// angle of view.
constexpr std::string_view SurfaceCasterFragment = R"glsl(
in vec4 uv;
uniform sampler2D MainTexture;
void CutOut() { if (texture(MainTexture, uv.xy).a < 0.5) discard; }
)glsl";

// Shares SurfaceVertex with the drawn faces, so that places and moving pictures, and with them the
// holes, stay in step.
constexpr ShaderPass SurfaceCaster{
    CasterPass, {View, SurfaceVertex}, {SurfaceCasterFragment, CasterFragment}, "CUTOUT", SolidBothSidesState};

// Without RICH, grain and air change nothing and the glow mask is not read. Without GLOW, shine
// still brightens the light, but Solid is told a glow of 0.
constexpr ShaderPass plainSurfacePasses[] = {
    Surface(SurfacePass::Glowing, ""),
    Surface(SurfacePass::Glowing + SurfacePass::Cutout, "CUTOUT"),
    Surface(SurfacePass::Plain, "PLAIN"),
    Surface(SurfacePass::Plain + SurfacePass::Cutout, "PLAIN CUTOUT"),
    SurfaceCaster,
};
// Glowing and Usual differ only in GLOW, which hands the glow on to Solid. Cutouts get no grain.
// On sheets of leaves, a leaf cell whose chance is 0.5 vanishes once the cosine between look and
// normal falls below 0.08 + 0.12 = 0.2.
constexpr ShaderPass richSurfacePasses[] = {
    Surface(SurfacePass::Glowing, "RICH GLOW"),
    Surface(SurfacePass::Glowing + SurfacePass::Cutout, "RICH GLOW CUTOUT"),
    Surface(SurfacePass::Usual, "RICH"),
    Surface(SurfacePass::Usual + SurfacePass::Cutout, "RICH CUTOUT"),
    Surface(SurfacePass::Plain, "RICH PLAIN"),
    Surface(SurfacePass::Plain + SurfacePass::Cutout, "RICH PLAIN CUTOUT"),
    SurfaceCaster,
};

// Faces with a mesh of their own have no light image: full light times their first style.
constexpr std::string_view LiquidVertex = R"glsl(
in vec4 Position, Normal, TexCoord2;
in uint TexCoord3;
out vec3 place;
out vec2 uv;
flat out vec3 normal;
flat out float light, shine;
void main() {
    vec4 p = ModelMatrix * vec4(Position.xyz, 1.0);
    place = p.xyz;
    gl_Position = ViewProjection * p;
    uv = vec2(Position.w, Normal.w);
    normal = mat3(ModelMatrix) * Normal.xyz;
#ifdef FLOWING
    uv.x -= 0.25 * Time;
#endif
#ifdef FALLS
    uv.y += fract(2.2 * Time); // after hours the sum would be too coarse
#endif
    shine = min(TexCoord2.w, 1.0);
    uint style = TexCoord3 & 255u;
    light = style < 64u ? LightStyleValues[style] : 1.0;
}
)glsl";

// Declares what LiquidVertex hands over, for opaque liquids and panes alike. Taking 0.5 off lets
// the wave push both ways: with WaveParams.x at 0.4 the picture shifts by at most 0.05 of its size
// each way.
constexpr std::string_view Liquid = R"glsl(
in vec3 place;
in vec2 uv;
flat in vec3 normal;
flat in float light, shine;
uniform sampler2D MainTexture, WaveTexture;
uniform vec4 WaveParams;
vec2 Moved() {
    vec2 wave = texture(WaveTexture, uv * WaveParams.w + 0.1 * Time * WaveParams.yz).rg - 0.5;
    return uv + WaveParams.x * 0.25 * wave;
}
)glsl";

// The second reading, at 0.17 of the scale, spreads the same picture about six times as wide and
// takes over where its red nears 0.9. Both sides are drawn, so the normal is turned round for the
// back.
constexpr std::string_view LiquidFragment = R"glsl(
void main() {
    vec3 colour = texture(MainTexture, Moved()).rgb;
    vec3 wide = texture(MainTexture, 0.17 * uv + 0.004 * Time).rgb; // the streams that are seen from afar
    colour = mix(0.8 * colour, wide * (0.55 + 0.5 * colour.r), smoothstep(0.25, 0.9, wide.r));
    Solid(colour, shine * colour.r, vec3(light), gl_FrontFacing ? normal : -normal); // what is hot is red
}
)glsl";

// Needs place from Liquid and WayTo from Seen before it. FromPicture walks along the mirrored way
// in strides growing by 1.6, from 8 to about 3600 units. It takes a hit only if the point lies
// less than the last stride plus 8 behind the picture, so that the way can pass behind near
// things; four halvings then narrow the stride to a sixteenth. Hits fade in the outer tenth of the
// picture, and an alpha of 0 leaves the sky. Mirroring grows from 0.1 when looking straight down
// to nearly 1 at a flat look.
constexpr std::string_view Mirror = R"glsl(
uniform float MirrorStrength, SkyShare;
uniform vec4 Sun, SunPath, AirColour;

// Each wave that leans the right way shows the low sun: sparks that make a path to it.
vec3 Sparks(vec3 look, vec2 wave) {
    vec3 between = Sun.xyz - look;
    vec2 lean = between.xz / max(between.y, 0.01);
    vec2 off = lean - 6.0 * wave;
    float glow = exp(-90.0 * dot(lean, lean)); // of waves too fine to see
    float spark = exp(-200.0 * dot(off, off));
    return (0.35 * glow + 1.6 * spark) * SunPath.rgb;
}

#ifndef REFRACT
// Water that mirrors nothing still has the colour of the horizon under a flat look, where no wave leans towards it.
vec3 Gleaming(vec3 colour, vec3 look, vec2 wave) {
    float level = clamp(1.0 + look.y + 4.0 * dot(wave, look.xz), 0.0, 1.0);
    level *= level;
    vec3 above = mix(vec3(0.2, 0.22, 0.25), 0.66 * AirColour.rgb + vec3(0.1, 0.08, 0.2), SkyShare);
    vec3 mirrored = mix(vec3(0.8, 0.8, 1.0) * colour, above, 0.12 + 0.72 * level * level);
    return MirrorStrength > 0.0 && look.y < 0.0 ? mirrored + 0.7 * SkyShare * Sparks(look, wave) : colour;
}
#else
// What water mirrors: along the way that a look takes from its waves, the first thing that the picture shows there,
// else the sky where it is open.
uniform sampler2D RefractionTexture, SkyPanorama;

vec2 OnPicture(vec3 at) {
    vec4 clip = ViewProjection * vec4(at, 1.0);
    return clip.w > 0.0 ? clip.xy / clip.w * vec2(0.5, -0.5) + 0.5 : vec2(-1.0);
}

// How far a point lies behind what the picture shows there.
float Behind(vec3 at, vec2 on) { return distance(at, ViewPosition.xyz) - length(WayTo(on)); }

vec4 FromPicture(vec3 way, out float far) {
    const int Steps = 14, Halvings = 4;
    float near = 0.0;
    far = 8.0;
    for (int i = 0; i < Steps; ++i) {
        vec2 on = OnPicture(place + way * far);
        vec2 rim = min(on, 1.0 - on);
        if (min(rim.x, rim.y) < 0.0) break;
        float behind = Behind(place + way * far, on);
        if (behind > 0.0 && behind < far - near + 8.0) {
            for (int k = 0; k < Halvings; ++k) {
                float middle = 0.5 * (near + far);
                if (Behind(place + way * middle, OnPicture(place + way * middle)) > 0.0) far = middle;
                else near = middle;
            }
            on = OnPicture(place + way * far);
            if (PlaceOf(WayTo(on)).y < place.y) break; // under the water
            rim = min(on, 1.0 - on);
            return vec4(min(textureLod(RefractionTexture, on, 0.0).rgb, 1.0), clamp(10.0 * min(rim.x, rim.y), 0.0, 1.0));
        }
        near = far;
        far *= 1.6;
    }
    return vec4(0.0);
}

vec3 Mirrored(vec3 colour, vec2 wave) {
    vec3 look = normalize(place - ViewPosition.xyz), up = normalize(normal + vec3(wave.x, 0.0, wave.y));
    float steep = -dot(look, up);
    if (steep <= 0.0 || MirrorStrength == 0.0) return colour;
    vec3 way = reflect(look, up);
    way.y = abs(way.y);
    vec2 onSky = vec2(atan(way.z, way.x) / 6.2832, asin(clamp(way.y, -1.0, 1.0)) / 3.1416) + 0.5;
    vec3 sky = mix(colour, textureLod(SkyPanorama, onSky, 0.0).rgb, SkyShare);
    float away;
    vec4 thing = FromPicture(way, away);
    float hidden = thing.a * (1.0 - smoothstep(400.0, 800.0, away)); // over what lies far off the sun still stands
    vec3 shown = mix(colour, mix(sky, thing.rgb, thing.a), MirrorStrength * (0.1 + 0.9 * pow(1.0 - steep, 3.0)));
    return shown + SkyShare * (1.0 - hidden) * Sparks(look, wave);
}
#endif
)glsl";

// Without REFRACT, cover goes out as alpha for blending. With it, the fragment mixes in what lies
// behind by itself and writes alpha 1, so nothing is blended twice. The waves' shift of the
// picture behind shrinks with distance: the factor is 0.2 up to 100 units and 0.1 at 200. Seen
// from above, 350 units of water leave about 37% of what is behind. Water covers more at a flat
// look, but falls and light in the air fade there, which hides that they are flat.
constexpr std::string_view PaneFragment = R"glsl(
uniform vec4 TintColour;
uniform sampler2D DistortionTexture;
out vec4 Colour;
void main() {
#ifdef WAVES
    vec2 at = Moved();
#else
    vec2 at = uv;
#endif
    vec4 c = texture(MainTexture, at);
    float cover = c.a * TintColour.a;
#if defined(WAVES) && !defined(REFRACT)
    vec3 look = normalize(place - ViewPosition.xyz);
    cover = mix(1.0, cover, smoothstep(0.0, 0.5, abs(dot(look, normal)))); // a flat look goes through much water
    c.rgb = Gleaming(c.rgb, look, 0.8 * (at - uv) / max(WaveParams.x, 0.01));
#endif
#if defined(FALLS)
    cover = c.a * smoothstep(0.1, 0.8, abs(dot(normalize(place - ViewPosition.xyz), normal)));
#elif !defined(WAVES)
    if (shine > 0.0) { // light in the air: warm, and without edges
        c.rgb *= 1.3 * c.rgb;
        cover *= 0.8 * pow(abs(dot(normalize(place - ViewPosition.xyz), normal)), 1.8);
    }
#endif
    Colour = vec4(Shown(c.rgb, vec3(light)), cover);
#ifdef REFRACT
    const float level = 0.498; // of the picture that stands in for a missing one
    float away = distance(place, ViewPosition.xyz);
#ifdef WAVES
    vec2 wave = texture(DistortionTexture, at).xy - level;
#else
    vec2 wave = textureLod(DistortionTexture, at, 4.0).xy - level; // finer bumps would tear what is behind to crumbs
#endif
    vec2 on = gl_FragCoord.xy * TargetSize.zw;
    vec3 behind = textureLod(RefractionTexture, on + wave * clamp(20.0 / away, 0.0, 0.2), 0.0).rgb;
#ifdef WAVES
    float way = max(length(WayTo(ivec2(gl_FragCoord.xy))) - away, 0.0);
    if (normal.y > 0.5 && ViewPosition.y > place.y) // from above, the deep is dark
        behind = mix(Shown(vec3(0.09, 0.20, 0.25), vec3(light)), behind, exp(-way / 350.0));
#endif
    Colour = vec4(Mirrored(mix(behind, Colour.rgb, cover), 0.2 * wave), 1.0);
#endif
}
)glsl";

constexpr ShaderPass OpaqueLiquid(int number, std::string_view defines) {
    return {number, {View, LiquidVertex}, {View, Solid, Liquid, LiquidFragment}, defines, SolidBothSidesState};
}

constexpr ShaderPass opaqueLiquidPasses[] = {OpaqueLiquid(LiquidPass::Still, ""),
                                             OpaqueLiquid(LiquidPass::Flowing, "FLOWING")};

constexpr ShaderPass Pane(int number, std::string_view defines) {
    return {number, {View, LiquidVertex}, {View, Seen, Liquid, Mirror, PaneFragment}, defines, OverState};
}

// The number is that of the plainer pane plus Refracting, and the last field names that pane,
// which must therefore be in the same list. OverState stays, though an alpha of 1 covers what was
// there.
constexpr ShaderPass RefractingPane(int plainer, std::string_view defines) {
    return {plainer + PanePass::Refracting,
            {View, LiquidVertex},
            {View, Seen, Liquid, Mirror, PaneFragment},
            defines,
            OverState,
            plainer};
}

// Still and Flowing keep their LiquidPass numbers, moved up by PanePass::Liquid.
constexpr int StillPane = PanePass::Liquid + LiquidPass::Still, FlowingPane = PanePass::Liquid + LiquidPass::Flowing;
// Falls have no refracting version, so Refracting must not be added to their number.
constexpr ShaderPass panePasses[] = {
    Pane(PanePass::Glass, ""),
    Pane(StillPane, "WAVES"),
    Pane(FlowingPane, "WAVES FLOWING"),
    Pane(PanePass::Falls, "FALLS"),
    RefractingPane(PanePass::Glass, "REFRACT"),
    RefractingPane(StillPane, "REFRACT WAVES"),
    RefractingPane(FlowingPane, "REFRACT WAVES FLOWING"),
};

// Forced to the far end of the depth range, so no far distance can cut the box. The level's axis and degrees a second
// are in the game's axes, which mirror: that turns the sense of the rotation round.
constexpr std::string_view SkyVertex = R"glsl(
in vec4 Position, TexCoord0;
uniform vec4 SkyTurn;
out vec2 uv;
vec3 Turned(vec3 v, float angle) {
    vec3 axis = SkyTurn.xzy;
    float size = length(axis);
    if (size < 0.001 || angle == 0.0) return v;
    axis /= size;
    return v * cos(angle) + cross(axis, v) * sin(angle) + axis * dot(axis, v) * (1.0 - cos(angle));
}
void main() {
    uv = vec2(Position.w, TexCoord0.w);
    gl_Position = ViewProjection * (ModelMatrix * vec4(Turned(Position.xyz, -radians(SkyTurn.w * Time)), 1.0));
    gl_Position.z = 0.0;
}
)glsl";

// At 2 degrees a second, SkyVertex has turned the box by -90 degrees after 45 seconds. An axis of
// nearly no length leaves it unturned, which avoids a division by 0.
constexpr std::string_view SkyFragment = R"glsl(
in vec2 uv;
uniform sampler2D SkyTexture;
void main() { Sky(texture(SkyTexture, uv).rgb); }
)glsl";

// Quads that hide parts of a map where the sky should be. They show the panorama of the sky: u = 0.5 is east, v = 1
// above.
constexpr std::string_view SkyQuadVertex = R"glsl(
in vec3 Position;
out vec3 place;
void main() {
    place = Position;
    gl_Position = ViewProjection * vec4(Position, 1.0);
    gl_Position.z *= 0.999; // a wall in the same plane wins
}
)glsl";

// A look along +x gives u = 0.5, along +z 0.75, and straight up v = 1. Mirrored uses the same
// mapping, so change both together. The clamp keeps rounding from taking asin out of its range.
// Level 0 is read outright, because the jump of u from 1 to 0 would else select a tiny version and
// show as a seam.
constexpr std::string_view SkyQuadFragment = R"glsl(
in vec3 place;
uniform sampler2D SkyPanorama;
void main() {
    vec3 d = normalize(place - ViewPosition.xyz);
    vec2 at = vec2(atan(d.z, d.x) / 6.2832, asin(clamp(d.y, -1.0, 1.0)) / 3.1416) + 0.5;
    Sky(textureLod(SkyPanorama, at, 0.0).rgb);
}
)glsl";

// The box lies exactly at the far end, so a strict test would reject it against a depth cleared to
// that end.
constexpr ShaderPass skyPasses[] = {
    {SkyPass::Box, {View, SkyVertex}, {View, Solid, SkyFragment}, "", {.depthTest = engine::DepthTest::Nearer}},
    {SkyPass::Wall, {View, SkyQuadVertex}, {View, Solid, SkyQuadFragment}, "", SolidBothSidesState},
};

} // namespace

namespace WorldShaders {

const engine::Shader sky{"world/sky", skyPasses};
// Index 0 is plain, 1 rich. Only the rich list has the Usual passes.
const std::array<engine::Shader, 2> surfaces = {engine::Shader{"world/plain_surfaces", plainSurfacePasses},
                                                engine::Shader{"world/rich_surfaces", richSurfacePasses}};
const engine::Shader opaqueLiquids{"world/opaque_liquids", opaqueLiquidPasses};
// Draw these after what is opaque, since they blend over what is already there.
const engine::Shader translucentSurfaces{"world/translucent_surfaces", panePasses};

} // namespace WorldShaders
