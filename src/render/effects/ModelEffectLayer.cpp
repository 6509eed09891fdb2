/*
 * One effect at a time is shown on the held weapon, either a ribbon or a stream, and `mode` says
 * which. ShowTag, SpawnShot and ShowStream each replace whatever was there, since they share the
 * mode, the count of steps and, for the first two, the ribbon. Update counts the steps down and
 * pushes a flying ribbon onwards, and Draw shows what the mode calls for in the space of the
 * weapon. What lasts one step must be drawn before the next Update.
 */
#include "render/effects/ModelEffectLayer.h"

#include "assets/ModelFile.h"
#include "foundation/GameMath.h"
#include "render/PictureDice.h"
#include "render/ShaderProperties.h"
#include "render/world/ViewShaderParams.h"

#include <algorithm>
#include <numbers>
#include <utility>
#include <vector>

using enum engine::VertexAttribute;

// Eight sheets through one axis.
static void BuildStream(engine::Mesh& mesh) {
    // Eight sheets over half a turn are 22.5 degrees apart; each covers both sides of the axis, so
    // the other half turn would only repeat them.
    constexpr int sheets = 8;
    constexpr float halfLength = 90, radius = 12, atMuzzle = 0.15f; // narrow there, or it would hide what it burns
    struct Corner {
        Vector3 position;
        Vector2 uv;
    };
    std::vector<Corner> corners;
    std::vector<int32_t> indices;
    for (int sheet = 0; sheet < sheets; ++sheet) {
        const float angle = static_cast<float>(sheet) * std::numbers::pi_v<float> / sheets;
        const float y = radius * std::cos(angle), z = -radius * std::sin(angle);
        // The place of this sheet's first corner, taken before the four are added; the indices
        // below count from it.
        const auto first = static_cast<int32_t>(corners.size());
        // Far and near corners take turns, first on one side of the axis, then on the other. The
        // sheet is 24 wide at the far end and 3.6 at the near one.
        corners.insert(corners.end(), {{{halfLength, y, z}, {1, 0}},
                                       {{-halfLength, y * atMuzzle, z * atMuzzle}, {0, 0}},
                                       {{halfLength, -y, -z}, {1, 1}},
                                       {{-halfLength, -y * atMuzzle, -z * atMuzzle}, {0, 1}}});
        for (int32_t corner : {0, 1, 2, 2, 1, 3})
            indices.push_back(first + corner);
    }
    const engine::VertexAttributeDescriptor layout[] = {{.attribute = Position},
                                                        {.attribute = TexCoord0, .dimension = 2}};
    mesh.SetVertexBufferParams(static_cast<int>(corners.size()), layout);
    mesh.SetVertexBufferData(corners);
    mesh.SetIndices(indices);
}

void ModelEffectLayer::SetWidths(const ModelTag& tag, float scale) {
    // From whole to half widths. Only the tag's width is scaled, not the jitter: a width of 16 at
    // 0.5 gives 8 plus the jitter, halved to 4 plus half of it.
    ribbon.halfStartWidth = (tag.firstWidth * scale + Dice().RandomSpread(tag.widthJitter)) / 2;
    ribbon.halfEndWidth = (tag.secondWidth * scale + Dice().RandomSpread(tag.widthJitter)) / 2;
}

// Fire flickers.
void ModelEffectLayer::SetBrightness() {
    // The same for all channels, so that the picture keeps its hue.
    const float brightness = 1 + Dice().RandomScaled(1.5f);
    ribbon.colour = {brightness, brightness, brightness};
}

void ModelEffectLayer::ShowTag(const ModelTag& tag, Vector3 position) {
    struct Row {
        int32_t kind = 0, picture = 0;
        float scale = 1;
    };
    constexpr int32_t muzzle = 100;
    static constexpr Row rows[] = {{muzzle, 22, 0.5f}, {102, 24}, {104, 25, 0.5f}, {107, 26}, {108, 27}};
    // Done before the search, so that the position is kept up to date even by tags that show
    // nothing.
    const Vector3 before = std::exchange(tagPosition, position);
    const Row* row = std::ranges::find(rows, tag.kind, &Row::kind);
    // A tag without a row leaves the effect that is running as it is.
    if (row == std::end(rows)) return;

    mode = Mode::Ribbon;
    stepsLeft = 1;
    picture = row->picture;
    SetBrightness();
    SetWidths(tag, row->scale);
    // A streak from where the tag was last seen to where it is now; for the muzzle both ends are
    // replaced below.
    ribbon.start = before;
    ribbon.end = position;
    if (tag.kind != muzzle) return;
    // Seen from behind, a burst that is as wide as high; each step shows it turned another way.
    const float angle = Dice().RandomScaled(2 * std::numbers::pi_v<float>);
    // It has no x, so the ribbon lies across the line of fire. From end to end it is twice the
    // half width, which makes it as long as it is wide.
    const Vector3 side = Vector3{0, std::cos(angle), std::sin(angle)} * ribbon.halfStartWidth;
    ribbon.start = position - side;
    ribbon.end = position + side;
}

void ModelEffectLayer::SpawnShot(int32_t kind, int32_t weaponFrame, const ModelTag& tag) {
    struct Row {
        int32_t steps = 0, picture = 0;
        Vector3 start, end;
    };
    constexpr Vector3 loweredEnd{12, -6, 0};
    static constexpr Row rows[] = {{3, 23, {13.5f, -5, -5.9f}, {0, 0, 0}},
                                   {6, 23, {13.5f, -5, -5.9f}, {0, 0, 0}},
                                   {6, 21, {29.5f, -7.27f, -6}, {21, -7.27f, 0}}};
    // `kind` counts from 1, so it must be 1, 2 or 3.
    const Row& row = rows[kind - 1];
    // In these two frames the shot of kinds 1 and 2 goes to another end; kind 3 keeps its own.
    const bool isLowered = kind != 3 && (weaponFrame == 7 || weaponFrame == 8);
    mode = Mode::Ribbon;
    stepsLeft = row.steps;
    picture = row.picture;
    // Always a sixth of the way: with 3 steps the shot covers the first half of it, with 6 the
    // whole.
    step = ((isLowered ? loweredEnd : row.end) - row.start) / 6;
    SetBrightness();
    SetWidths(tag, 1);
    ribbon.start = row.start;
    // The ribbon covers one sixth of the way, and Update lays the next piece where this one ends.
    ribbon.end = row.start + step;
}

void ModelEffectLayer::ShowStream() {
    mode = Mode::Stream;
    // It lasts only until the next Update, so it has to be asked for again in each step.
    stepsLeft = 1;
    streamRoll = GameMath::DegToRad(Dice().RandomSpread(10));
}

void ModelEffectLayer::Update() {
    if (mode == Mode::Nothing) return;
    // Counted before anything moves, so an effect of one step ends here, and a `step` left over
    // from an earlier shot never moves the ribbon of a tag.
    if (--stepsLeft <= 0) {
        mode = Mode::Nothing;
        return;
    }
    // The pieces join without a gap: the new one starts where the old one ended.
    ribbon.start = ribbon.end;
    ribbon.end += step;
}

void ModelEffectLayer::Draw(const ViewShaderParams& view, int style, const Matrix4x4& weapon) {
    constexpr int32_t streamPicture = 28;
    if (mode == Mode::Nothing) return;
    // Ribbon and stream have different shaders, so the view has to be applied to the one that is
    // about to be used.
    engine::Material& material = mode == Mode::Stream ? streamMaterial : ribbonMaterial;
    view.ApplyToMaterial(material);
    if (mode == Mode::Ribbon) {
        EffectDrawing::SetPoints<RibbonVertex>(ribbonMesh, {&ribbon, 1});
        material.SetMatrix(ShaderProperty::ModelMatrix, weapon);
        EffectDrawing::Draw(material, 0, picture, style, ribbonMesh);
        return;
    }
    // Built when first needed and then kept, as only its placement changes.
    if (streamMesh.VertexCount() == 0) BuildStream(streamMesh);
    // The roll is about x, along which the flames fly; sine and cosine take half the angle, as
    // quaternions need.
    const Quaternion roll{std::sin(streamRoll / 2), 0, 0, std::cos(streamRoll / 2)};
    // The mesh reaches 90 to either side of its middle, so at 127 its narrow end lies at x = 37,
    // in front of the weapon.
    material.SetMatrix(ShaderProperty::ModelMatrix, weapon * Matrix4x4::Place({127, -4.5f, -4.5f}, roll, {1, 1, 1}));
    EffectDrawing::Draw(material, 0, streamPicture, style, streamMesh);
}
