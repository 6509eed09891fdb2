/*
 * Three short-lived fires are kept in the space of the held weapon: one at its muzzle, a shot that
 * travels, and a stream of flames. ShowTag, SpawnShot and ShowStream light them by setting a count
 * of steps, Update counts those down and moves what flies, and Draw shows whatever still has steps
 * left. The muzzle fire and the stream are lit for a single step, so an Update that comes between
 * lighting and drawing puts them out unseen. They have separate state and can burn together.
 */
#include "render/effects/HeldWeaponFire.h"

#include "assets/ModelFile.h"
#include "foundation/GameMath.h"
#include "foundation/RandomNumbers.h"
#include "render/ShaderProperties.h"
#include "render/world/ViewShaderParams.h"

#include <algorithm>
#include <numbers>
#include <utility>
#include <vector>

using enum engine::VertexAttribute;

// Eight sheets through one axis.
static void BuildStream(engine::Mesh& mesh) {
    // The sheets are pi / 8 or 22.5 degrees apart. Half a turn is enough, as a sheet reaches out
    // to both sides of the axis.
    constexpr int sheets = 8;
    constexpr float halfLength = 90, radius = 12, atMuzzle = 0.15f; // narrow there, or it would hide what it burns
    // The shift is applied to the far corners alone, so the stream bends away from its axis while
    // its near end stays centred on it.
    constexpr float left = 5, down = 3;                             // where it ends, close to where one aims
    struct Corner {
        Vector3 position;
        Vector2 uv;
    };
    std::vector<Corner> corners;
    std::vector<int32_t> indices;
    for (int sheet = 0; sheet < sheets; ++sheet) {
        // Sheet 0 lies flat along y, and sheet 4, at 90 degrees, stands upright along z.
        const float angle = static_cast<float>(sheet) * std::numbers::pi_v<float> / sheets;
        const float y = radius * std::cos(angle), z = -radius * std::sin(angle);
        const auto first = static_cast<int32_t>(corners.size());
        // The order is far, near, far, near: u runs along the stream and v across it. The near
        // half width is 12 * 0.15 = 1.8.
        corners.insert(corners.end(), {{{halfLength, y + left, z - down}, {1, 0}},
                                       {{-halfLength, y * atMuzzle, z * atMuzzle}, {0, 0}},
                                       {{halfLength, left - y, -down - z}, {1, 1}},
                                       {{-halfLength, -y * atMuzzle, -z * atMuzzle}, {0, 1}}});
        // Two triangles that share the edge between corners 1 and 2. `first` moves them on to the
        // four corners of this sheet.
        for (int32_t corner : {0, 1, 2, 2, 1, 3})
            indices.push_back(first + corner);
    }
    const engine::VertexAttributeDescriptor layout[] = {{.attribute = Position},
                                                        {.attribute = TexCoord0, .dimension = 2}};
    mesh.Set(layout, corners, indices);
}

// Fire flickers.
void HeldWeaponFire::Fire::Light(std::string_view newPicture, int32_t steps, const ModelTag& tag, float scale) {
    // One number for all three channels, so that the flicker changes the brightness but not the
    // hue.
    const float brightness = 1 + PictureRandom().RandomScaled(1.5f);
    picture = newPicture;
    stepsLeft = steps;
    ribbon.colour = {brightness, brightness, brightness};
    // The tag gives whole widths, hence the half. The jitter is added after scaling, so a small
    // scale doesn't calm it: a width of 20 at scale 0.5 becomes 10 plus the jitter, and then 5
    // plus half of it.
    ribbon.halfStartWidth = (tag.firstWidth * scale + PictureRandom().RandomSpread(tag.widthJitter)) / 2;
    ribbon.halfEndWidth = (tag.secondWidth * scale + PictureRandom().RandomSpread(tag.widthJitter)) / 2;
}

// Seen from behind, as wide as high; each step shows it turned another way.
void HeldWeaponFire::Fire::Burst() {
    // The ribbon is laid across the x axis, centred on `place`, and is 2 * halfStartWidth long,
    // the same as its width at the start. So `place` and the widths must be set before this.
    const float angle = PictureRandom().RandomScaled(2 * std::numbers::pi_v<float>);
    const Vector3 side = Vector3{0, std::cos(angle), std::sin(angle)} * ribbon.halfStartWidth;
    ribbon.start = place - side;
    ribbon.end = place + side;
}

void HeldWeaponFire::Fire::Update() {
    // Without this the count would fall below 0, and Draw would take the fire as lit again.
    if (stepsLeft == 0) return;
    --stepsLeft;
    place += step;
    // This also overwrites a streak that ShowTag has laid, which does no harm: the streak had one
    // step, so by now it is out.
    Burst();
}

void HeldWeaponFire::ShowTag(const ModelTag& tag, Vector3 position) {
    struct Row {
        int32_t kind = 0;
        std::string_view picture;
        float scale = 1;
    };
    static constexpr Row rows[] = {{ModelTagKind::MuzzleFire, "flash1", 0.5f},
                                   {102, "flash3"},
                                   {104, "flash4", 0.5f},
                                   {107, "flash5"},
                                   {108, "flash6"}};
    // Remembered even for a tag without a row, so that a streak begins where a tag was last seen
    // and not at some older place.
    const Vector3 before = std::exchange(tagPosition, position);
    const Row* row = std::ranges::find(rows, tag.kind, &Row::kind);
    if (row == std::end(rows)) return;

    // One step only: the fire lasts just while the model keeps showing the tag.
    atMuzzle.Light(row->picture, 1, tag, row->scale);
    RibbonVertex& ribbon = atMuzzle.ribbon;
    ribbon.start = before;
    ribbon.end = position;
    // The other kinds stay streaks between the last two positions of the tag; muzzle fire becomes
    // a burst instead.
    if (tag.kind != ModelTagKind::MuzzleFire) return;
    constexpr float flickering = 3;
    // This has to come before Burst, which takes the length of the ribbon from this width; so the
    // whole burst changes its size and not just one edge.
    ribbon.halfStartWidth += PictureRandom().RandomSpread(tag.widthJitter * flickering) / 2;
    atMuzzle.place = position;
    atMuzzle.Burst();
}

void HeldWeaponFire::SpawnShot(const Effect::HeldWeaponFire& fire, const ModelTag& tag) {
    struct Row {
        int32_t steps = 0;
        Vector3 start, end;
    };
    constexpr float gasWidth = 0.2f; // of what the muzzle spits
    constexpr Vector3 loweredEnd{12, -6, 0};
    static constexpr Row rows[] = {{3, {13.5f, -5, -5.9f}, {0, 0, 0}},
                                   {6, {13.5f, -5, -5.9f}, {0, 0, 0}},
                                   {6, {29.5f, -7.27f, -6}, {21, -7.27f, 0}}};
    // `from` is used as the index, so its values must stay in the order of these rows and within
    // them.
    const Row& row = rows[static_cast<size_t>(fire.from)];
    // In these two frames the flash heads for another end, except for the shotgun, which keeps
    // that of its row.
    const bool isLowered = fire.from != HeldFire::Shotgun && (fire.frame == 7 || fire.frame == 8);
    shot.Light("flash2", row.steps, tag, gasWidth);
    // A sixth of the way, however many steps the row has. With 3 steps the flash therefore goes
    // out about halfway, with 6 it nearly arrives.
    shot.step = ((isLowered ? loweredEnd : row.end) - row.start) / 6;
    // It starts in the middle of the first sixth. With 6 steps it is shown at 1/12, 3/12 and so on
    // up to 11/12 of the way.
    shot.place = row.start + shot.step / 2;
    shot.Burst();
}

void HeldWeaponFire::ShowStream() {
    // Has to be called again in each step for as long as the stream is to be seen.
    streamStepsLeft = 1;
    // A new roll at each call keeps the sheets from standing still.
    streamRoll = GameMath::DegToRad(PictureRandom().RandomSpread(10));
}

void HeldWeaponFire::Update() {
    atMuzzle.Update();
    shot.Update();
    if (streamStepsLeft > 0) --streamStepsLeft;
}

void HeldWeaponFire::Draw(const ViewShaderParams& view, const Matrix4x4& weapon) {
    // Both may be lit at once, and each has its own mesh for its single ribbon.
    for (Fire* fire : {&shot, &atMuzzle}) {
        if (fire->stepsLeft == 0) continue;
        view.ApplyToMaterial(ribbonMaterial);
        EffectDrawing::SetPoints<RibbonVertex>(fire->mesh, {&fire->ribbon, 1});
        ribbonMaterial.SetMatrix(ShaderProperty::ModelMatrix, weapon);
        EffectDrawing::Draw(ribbonMaterial, 0, fire->picture, view, fire->mesh);
    }
    if (streamStepsLeft == 0) return;
    // The shape never changes, so it is built once, when a stream is first drawn.
    if (streamMesh.IsEmpty()) BuildStream(streamMesh);
    view.ApplyToMaterial(streamMaterial);
    // A turn about x, the axis of the stream; a quaternion takes half the angle.
    const Quaternion roll{std::sin(streamRoll / 2), 0, 0, std::cos(streamRoll / 2)};
    // The middle of the stream lies 127 ahead and its half length is 90, so it reaches from x = 37
    // to x = 217.
    streamMaterial.SetMatrix(ShaderProperty::ModelMatrix,
                             weapon * Matrix4x4::Place({127, -4.5f, -4.5f}, roll, {1, 1, 1}));
    EffectDrawing::Draw(streamMaterial, 0, "stream", view, streamMesh);
}
