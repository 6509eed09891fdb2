/*
 * Collects a frame's shapes, pictures and letters as coloured triangles and hands them over
 * together at the end. Begin() empties the batches and resets the state. Draw calls turn canvas
 * units into pixels and add vertices to the last batch, or to a new one when the texture differs.
 * End() uploads new glyphs and draws one mesh per batch, in order. Layers change the shared zoom,
 * opacity and clip while they live, and vertices take these on as they are added. Plain shapes use
 * the white corner of the font's texture, so they can share batches with text.
 */
#include "engine/ui/Painter.h"

#include "engine/drawing/Graphics.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Mesh.h"
#include "engine/drawing/Shader.h"
#include "engine/drawing/Sprite.h"
#include "engine/drawing/Texture2D.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

namespace engine {

namespace {

// Turns pixels with y down into clip space with y up: in a target 720 high, y = 0 becomes 1 and y
// = 720 becomes -1.
constexpr std::string_view VertexText = R"glsl(
in vec2 Position, TexCoord0;
in vec4 TexCoord1, TexCoord2;
uniform vec4 TargetSize;
out vec2 uv;
out vec4 colour;
flat out vec4 clip;
void main() {
    uv = TexCoord0;
    colour = TexCoord1;
    clip = vec4(TexCoord2.xy, TexCoord2.xy + TexCoord2.zw);
    gl_Position = vec4(Position.x / TargetSize.x * 2.0 - 1.0, 1.0 - Position.y / TargetSize.y * 2.0, 0.0, 1.0);
}
)glsl";

constexpr std::string_view FragmentText = R"glsl(
in vec2 uv;
in vec4 colour;
flat in vec4 clip;
uniform sampler2D MainTexture;
out vec4 Colour;
void main() {
    vec2 pixel = gl_FragCoord.xy;
    if (any(lessThan(pixel, clip.xy)) || any(greaterThan(pixel, clip.zw))) discard;
    Colour = clamp(colour, 0.0, 1.0) * texture(MainTexture, uv);
}
)glsl";

constexpr ShaderPass Passes[] = {
    {0, {VertexText}, {FragmentText}, "", {.colourTargets = 1, .blend = Blend::Over}},
};
constexpr Shader UiShader{"ui", Passes};

// Must keep the order and sizes of the fields of Vertex: position, texel, colour, clip, 12 floats
// in all.
constexpr VertexAttributeDescriptor Layout[] = {
    {VertexAttribute::Position, VertexAttributeFormat::Float32, 2},
    {VertexAttribute::TexCoord0, VertexAttributeFormat::Float32, 2},
    {VertexAttribute::TexCoord1, VertexAttributeFormat::Float32, 4},
    {VertexAttribute::TexCoord2, VertexAttributeFormat::Float32, 4},
};

constexpr Colour SignColour{0.9f, 0.88f, 0.84f, 1};

Colour Faded(Colour colour, float alpha) {
    return {colour.r, colour.g, colour.b, Clamp01(colour.a * alpha)};
}

// The middle of the font's white corner.
Rect WhiteTexel(const Texture2D& texture) {
    // Without a size, all corners of a quad read this same point, so the texture adds no pattern
    // to the shape.
    return {1.0f / static_cast<float>(texture.Width()), 1.0f / static_cast<float>(texture.Height()), 0, 0};
}

} // namespace

Painter::Painter() : material(std::make_unique<Material>(UiShader)) {}
// Stands here because the header only declares Material and Mesh, and unique_ptr needs the whole
// types to delete them.
Painter::~Painter() = default;

// The clip is given in the units that hold before the layer begins. Layers nest: opacities
// multiply, so 0.5 inside 0.5 gives 0.25, and the clip can only shrink. The destructor puts back
// the whole earlier state, so layers must end in the reverse order of their creation.
Painter::Layer::Layer(Painter& painter, float alpha, Rect clip) : painter(painter), before(painter.state) {
    painter.state.alpha *= Clamp01(alpha);
    painter.state.clip = before.clip.Intersected(painter.ToPixels(clip));
}

Painter::Layer::Layer(Painter& painter, float alpha, Vector2 centre, float zoom)
    : painter(painter), before(painter.state) {
    painter.state.alpha *= Clamp01(alpha);
    painter.state.zoom *= zoom;
    // Keeps the centre where it was: with a centre at 100, an earlier zoom of 1 and a new one of
    // 0.5, the offset grows by 50, and 100 * 0.5 + 50 is 100 again.
    painter.state.offset = before.offset + centre * (before.zoom * (1 - zoom));
}

void Painter::Begin(Vector2 newPixels, float newScale) {
    pixels = newPixels;
    scale = newScale;
    // Opacity, zoom and offset go back to their defaults too. No layer may live on across this, as
    // its end would bring back the older state.
    state = {.clip = {0, 0, pixels.x, pixels.y}};
    batches.clear();
    font.BeginFrame();
}

void Painter::End() {
    static const int targetSize = Shader::PropertyToID("TargetSize"), mainTexture = Shader::PropertyToID("MainTexture");
    font.Texture(); // has the letters of this frame from here on
    material->SetVector(targetSize, {pixels.x, pixels.y, 0, 0});
    // Meshes are kept and filled again in later frames, so there are as many as the fullest frame
    // needed.
    while (meshes.size() < batches.size())
        meshes.push_back(std::make_unique<Mesh>());
    for (size_t i = 0; i < batches.size(); ++i) {
        Mesh& mesh = *meshes[i];
        mesh.Set(Layout, batches[i].vertices, batches[i].indices);
        material->SetTexture(mainTexture, batches[i].texture);
        Graphics::DrawMesh(*material, 0, mesh);
    }
}

Vector2 Painter::ToPixels(Vector2 point) const {
    // The offset is in units and not in pixels, so it is added before the scale.
    return (point * state.zoom + state.offset) * scale;
}

// Edges lie between pixels, so that they are sharp.
Rect Painter::ToPixels(Rect place) const {
    // Both edges are rounded, not the width, so places that share an edge leave no gap: at scale
    // 1.5, a place from 1 to 2 covers pixels 2 to 3, and its neighbour starts at 3.
    const Vector2 start = ToPixels(Vector2{place.x, place.y}), end = ToPixels(Vector2{place.Right(), place.Bottom()});
    const float left = std::round(start.x), top = std::round(start.y);
    return {left, top, std::round(end.x) - left, std::round(end.y) - top};
}

Painter::Batch& Painter::BatchOf(const std::shared_ptr<engine::Texture>& texture) {
    // Only the last batch may grow: adding to an earlier one with the same texture would put the
    // new shape below what was drawn since. The reference holds until the next batch is added.
    if (batches.empty() || batches.back().texture != texture) batches.push_back({texture, {}, {}});
    return batches.back();
}

void Painter::AddVertex(Batch& batch, Vector2 position, Vector2 texel, Colour colour) {
    // Opacity and clip are stored with the vertex, so a layer may end before End() and needs no
    // batch of its own.
    batch.vertices.push_back({position, texel, Faded(colour, state.alpha), state.clip});
}

void Painter::AddQuad(Batch& batch, Rect place, Rect texels, Colour topLeft, Colour topRight, Colour bottomRight,
                      Colour bottomLeft) {
    // Indices count from the start of the batch, so they are moved on by the vertices already in
    // it.
    const auto first = static_cast<int32_t>(batch.vertices.size());
    AddVertex(batch, {place.x, place.y}, {texels.x, texels.y}, topLeft);
    AddVertex(batch, {place.Right(), place.y}, {texels.Right(), texels.y}, topRight);
    AddVertex(batch, {place.Right(), place.Bottom()}, {texels.Right(), texels.Bottom()}, bottomRight);
    AddVertex(batch, {place.x, place.Bottom()}, {texels.x, texels.Bottom()}, bottomLeft);
    for (int32_t corner : {0, 1, 2, 0, 2, 3})
        batch.indices.push_back(first + corner);
}

void Painter::Fill(Rect place, Colour left, Colour right) {
    const auto& texture = font.Texture();
    AddQuad(BatchOf(texture), ToPixels(place), WhiteTexel(*texture), left, right, right, left);
}

void Painter::FillDown(Rect place, Colour top, Colour bottom) {
    const auto& texture = font.Texture();
    AddQuad(BatchOf(texture), ToPixels(place), WhiteTexel(*texture), top, top, bottom, bottom);
}

void Painter::Outline(Rect place, float thickness, Colour colour) {
    Fill({place.x, place.y, place.width, thickness}, colour);
    Fill({place.x, place.Bottom() - thickness, place.width, thickness}, colour);
    // The sides leave out the corners, which would otherwise be painted twice and show in a
    // see-through colour. With a height of 20 and a thickness of 2 they are 16 high.
    Fill({place.x, place.y + thickness, thickness, place.height - 2 * thickness}, colour);
    Fill({place.Right() - thickness, place.y + thickness, thickness, place.height - 2 * thickness}, colour);
}

// Solid up to half a pixel before the edge, gone half a pixel behind it.
void Painter::FillPolygon(std::span<const Vector2> corners, Colour colour) {
    const auto& texture = font.Texture();
    Batch& batch = BatchOf(texture);
    const Rect white = WhiteTexel(*texture);
    const auto count = static_cast<int32_t>(corners.size()), first = static_cast<int32_t>(batch.vertices.size());
    float area = 0;
    for (int32_t i = 0; i < count; ++i) {
        const Vector2 a = corners[i], b = corners[(i + 1) % count];
        area += a.x * b.y - b.x * a.y;
    }
    // The corners may go round either way. With y down, the area is positive when they run
    // clockwise on the screen, and the sign turns the normals outward in both cases.
    const float outward = area >= 0 ? 1.0f : -1.0f;
    for (int32_t i = 0; i < count; ++i) {
        const Vector2 corner = ToPixels(corners[i]);
        const Vector2 in = Normalized(corner - ToPixels(corners[(i + count - 1) % count]));
        const Vector2 out = Normalized(ToPixels(corners[(i + 1) % count]) - corner);
        const Vector2 sum = Vector2{in.y + out.y, -in.x - out.x} * outward;
        // The sum of both edges' normals, divided by its squared length, lies half a pixel outside
        // each edge: (1, 1) at a right angle gives (0.5, 0.5). The lower bound keeps sharp corners
        // from reaching out more than 2 pixels and avoids a division by zero.
        const Vector2 half = sum / std::max(SqrLength(sum), 0.25f);
        // Vertices alternate: the solid inner one of corner i is at first + 2 * i, the clear outer
        // one right behind it.
        AddVertex(batch, corner - half, {white.x, white.y}, colour);
        AddVertex(batch, corner + half, {white.x, white.y}, Faded(colour, 0));
    }
    for (int32_t i = 0; i < count; ++i) {
        // Each edge gets a triangle of the fan around the first corner and two for its soft rim.
        // The fan only works for shapes without dents. Its triangles at the first and last edge
        // have no area and paint nothing.
        const int32_t inner = first + 2 * i, next = first + 2 * ((i + 1) % count);
        for (int32_t corner : {first, inner, next, inner, inner + 1, next + 1, inner, next + 1, next})
            batch.indices.push_back(corner);
    }
}

void Painter::FillRounded(Rect place, float radius, Colour colour) {
    constexpr int steps = 4; // of each corner
    constexpr float quarterTurn = std::numbers::pi_v<float> / 2;
    // The arcs' centres. A radius above half the shorter side would turn this rectangle inside
    // out.
    const Rect inner = place.Grown(-radius, -radius);
    const Vector2 centres[] = {
        {inner.Right(), inner.Bottom()}, {inner.x, inner.Bottom()}, {inner.x, inner.y}, {inner.Right(), inner.y}};
    std::array<Vector2, 4 * (steps + 1)> corners;
    // Each corner takes five points over a quarter turn, starting at the lower right because y
    // runs down. Point 7 is step 2 of corner 1: 1.5 quarter turns, halfway round the lower left.
    for (int i = 0; i < std::ssize(corners); ++i) {
        const int corner = i / (steps + 1), step = i % (steps + 1);
        const float angle = quarterTurn * (static_cast<float>(corner) + static_cast<float>(step) / steps);
        corners[i] = centres[corner] + Vector2{std::cos(angle), std::sin(angle)} * radius;
    }
    FillPolygon(corners, colour);
}

void Painter::Line(Vector2 from, Vector2 to, float thickness, Colour colour) {
    // Half the thickness to each side, with the ends cut off at the two points: from (0, 0) to
    // (10, 0) with a thickness of 4, side is (0, 2).
    const Vector2 way = Normalized(to - from) * (thickness / 2), side{-way.y, way.x};
    FillPolygon(std::array{from + side, to + side, to - side, from - side}, colour);
}

void Painter::Draw(const Sprite& sprite, Rect place, Colour colour) {
    if (!sprite.texture) return;
    // The texel height is negative to turn the picture over: 32 rows from row 16 of a texture 64
    // high run from 0.75 at the top to 0.25 at the bottom.
    const auto width = static_cast<float>(sprite.texture->Width()),
               height = static_cast<float>(sprite.texture->Height());
    // a picture's lowest row is its texture's first
    const Rect texels{sprite.position.x / width, (sprite.position.y + sprite.size.y) / height, sprite.size.x / width,
                      -sprite.size.y / height};
    AddQuad(BatchOf(sprite.texture), ToPixels(place), texels, colour, colour, colour, colour);
}

Sprite Painter::Whole(std::shared_ptr<Texture2D> picture) {
    // Read before the picture is moved away below. The picture must not be null.
    const Vector2 size{static_cast<float>(picture->Width()), static_cast<float>(picture->Height())};
    return {.texture = std::move(picture), .size = size};
}

Rect Painter::Fit(const Sprite& sprite, Rect place) {
    // The tighter direction decides: 200 x 100 in a place of 100 x 100 gives a factor of 0.5, so
    // 100 x 50 in its middle.
    const float factor = std::min(place.width / sprite.size.x, place.height / sprite.size.y);
    return Rect::Around(place.Centre(), sprite.size.x * factor, sprite.size.y * factor);
}

Vector2 Painter::Measure(std::string_view text, const TextStyle& style) {
    float width = 0;
    // Even an empty text has one line, so its height is never zero for a style with a size.
    const auto lines = LayOutText(font, text, style);
    for (const TextLine& line : lines)
        width = std::max(width, line.width);
    return {width, static_cast<float>(lines.size()) * style.size * Font::LineHeight};
}

void Painter::Draw(std::string_view text, Rect place, const TextStyle& style) {
    if (text.empty()) return;
    const auto lines = LayOutText(font, text, style);
    const float lineHeight = style.size * Font::LineHeight;
    // The middle of the first line: three lines of 25 start 25 above the middle of the place.
    float centre = place.Centre().y - lineHeight * static_cast<float>(lines.size() - 1) / 2;
    for (const TextLine& line : lines) {
        // Negative when the line is wider than the place: it then sticks out on both sides if
        // centred, and on the left if aligned right.
        const float rest = place.width - line.width;
        const float start = style.align == TextAlign::Left ? 0 : style.align == TextAlign::Right ? rest : rest / 2;
        // The pen is on the base line, half a capital's height below the middle, so that capitals
        // look centred.
        const Vector2 pen{place.x + start, centre + style.size * Font::CapHeight / 2};
        // Plates come first, then the shadow, then the letters, as each must cover the one before.
        DrawSigns(line, pen, style);
        if (style.hasShadow) {
            const float distance = std::max(style.size / 18, 1.0f);
            DrawLine(line, pen + Vector2{distance, distance}, style, true);
        }
        DrawLine(line, pen, style, false);
        // The stroke covers this share of every line from its left end: 0.5 stops at half the
        // width.
        if (style.struckOut > 0)
            Fill({pen.x, centre - 0.05f * lineHeight, line.width * style.struckOut, 0.15f * lineHeight}, style.colour);
        centre += lineHeight;
    }
}

void Painter::DrawLine(const TextLine& line, Vector2 pen, const TextStyle& style, bool asShadow) {
    constexpr Colour onSign{0.1f, 0.1f, 0.1f, 1}, shadow{0, 0, 0, 0.7f};
    // Only its measures are needed here. Letters that Find() adds below are uploaded by a later
    // call of Texture(), at the latest in End().
    const auto& texture = font.Texture();
    // Glyphs are drawn at their final size in pixels and not stretched: size 16 at scale 1.5 takes
    // glyphs of 24. A changing zoom therefore fills the atlas with further sizes.
    const auto size = static_cast<int>(std::lround(style.size * scale * state.zoom));
    const auto width = static_cast<float>(texture->Width()), height = static_cast<float>(texture->Height());
    for (const PlacedLetter& letter : line.letters) {
        const Font::Glyph& glyph = font.Find(letter.letter, style.weight, size);
        // An arrow on a sign is already shown by DrawCross(), and letters on a plate cast no
        // shadow.
        const bool isDrawnBySign = letter.isSign && (asShadow || SqrLength(ArmOfCross(letter.letter)) > 0);
        if (glyph.size.x <= 0 || isDrawnBySign) continue;
        const Vector2 corner = ToPixels(pen + Vector2{letter.x, 0});
        // The offset is in whole pixels already, so with a rounded pen each texel meets exactly
        // one pixel.
        const Rect place{std::round(corner.x) + glyph.offset.x, std::round(corner.y) + glyph.offset.y, glyph.size.x,
                         glyph.size.y};
        // Shadows and letters on signs have fixed colours, so they take over the letter's opacity
        // to fade along with it.
        const Colour colour = Faded(asShadow        ? shadow
                                    : letter.isSign ? onSign
                                                    : letter.colour,
                                    asShadow || letter.isSign ? letter.colour.a : 1);
        AddQuad(BatchOf(texture), place,
                {glyph.texel.x / width, glyph.texel.y / height, glyph.size.x / width, glyph.size.y / height}, colour,
                colour, colour, colour);
    }
}

// A gamepad's cross, with one arm pressed.
void Painter::DrawCross(Vector2 centre, float size, Vector2 arm, float alpha) {
    constexpr Colour pressed{1, 0.5f, 0, 1};
    // For a size of 20 the bars are 24 long and 8 wide, and each arm reaches 8 beyond the middle
    // square.
    const float length = size * 1.2f, width = size * 0.4f, corner = size * 0.08f, reach = (length - width) / 2;
    const Colour bright = SignColour.WithAlpha(alpha);
    FillRounded(Rect::Around(centre, length, width), corner, bright);
    FillRounded(Rect::Around(centre, width, length), corner, bright);
    // The arm must be a unit step along one axis. In the same example its centre is 8 from the
    // middle, so it covers 4 to 12, up to the tip.
    FillRounded(
        Rect::Around(centre + arm * ((width + reach) / 2), arm.x != 0 ? reach : width, arm.x != 0 ? width : reach),
        corner, pressed.WithAlpha(alpha));
}

// A bright plate behind each run of letters that stand on one.
void Painter::DrawSigns(const TextLine& line, Vector2 pen, const TextStyle& style) {
    for (size_t i = 0; i < line.letters.size(); ++i) {
        if (!line.letters[i].isSign) continue;
        const size_t first = i;
        // Leaves i on the last letter of the run, so the outer loop goes on behind it.
        while (i + 1 < line.letters.size() && line.letters[i + 1].isSign)
            ++i;
        const float end = line.letters[i].x + font.Advance(line.letters[i].letter, style.weight) * style.size;
        const float height = style.size * Font::CapHeight, corner = style.size * 0.16f;
        const Rect letters{pen.x + line.letters[first].x, pen.y - height, end - line.letters[first].x, height};
        // Stays 0.06 of the size short of the margin that the layout left beside the sign, so the
        // plate doesn't touch its neighbours.
        const Rect plate = letters.Grown(style.size * (SignMargin - 0.06f), style.size * 0.2f);
        const float alpha = line.letters[first].colour.a;
        if (const Vector2 arm = ArmOfCross(line.letters[first].letter); SqrLength(arm) > 0) {
            DrawCross(plate.Centre(), style.size, arm, alpha);
            continue;
        }
        // Painted first and a little lower, so that only a strip at the bottom shows under the
        // plate.
        FillRounded(plate.Moved({0, style.size * 0.09f}), corner, {0.42f, 0.4f, 0.37f, alpha}); // the key's side
        FillRounded(plate, corner, SignColour.WithAlpha(alpha));
    }
}

} // namespace engine
