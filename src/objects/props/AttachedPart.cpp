/*
 * Builds the second bodies of props from a table with one row for each kind, and places them
 * relative to their owner. The constructor only sets up shape, model and light; the part enters
 * the collision world when PlaceAt links it. An owner therefore creates the part first and then
 * calls PlaceAt, while it still exists itself.
 */
#include "objects/props/AttachedPart.h"

#include "assets/map/MapFormat.h"
#include "foundation/GameMath.h"
#include "objects/props/PropTable.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityModels.h"
#include "world/lights/Lighting.h"

#include <algorithm>
#include <fmt/format.h>
#include <stdexcept>

namespace {

// The ending counts only where there are slots; a main model is loaded without it.
struct PartRow {
    int32_t kind = 0;
    Vector3 mins{}, maxs{};
    bool isSolid = false;
    int32_t slotCount = 0; // 0: one main model
    std::string_view ending{};
    int32_t drawKind = 0;
    int32_t transparency = 0; // of 255; 0: it isn't translucent at all
    int32_t surface = 0;
};

// clang-format off
constexpr PartRow Rows[] = {
    {Kinds::PressGlow, { -80, -160,  -38}, { 80, 160,  38}, true,  1, ".trx", DrawKind::AnimatedSlots,  64, SurfaceFlag::Metal},
    {Kinds::LightBeamPart, {-188,  -16, -188}, {188,  16, 188}, false, 0, ".tri", DrawKind::Model,           0, 0},
    {Kinds::VendingMachineGlass, { -42,  -18,  -38}, { 42,  18,  38}, true,  1, ".tri", DrawKind::AnimatedSlots, 128, SurfaceFlag::Wood},
    {Kinds::WallPieceFrame, { -18,  -42,  -38}, { 18,  42,  38}, false, 3, ".trx", DrawKind::AnimatedSlots,   0, 0},
    {Kinds::TorchFlame, {  -5,   -7,   -7}, {  5,   7,  12}, false, 1, ".trx", DrawKind::Slots,         100, SurfaceFlag::Metal},
    {Kinds::GasFlameGlow, {  -4,   -9,   -3}, {  4,   9,   8}, false, 1, ".trx", DrawKind::Slots,         128, SurfaceFlag::Metal},
    {Kinds::OvenRemains, { -32,  -36,  -48}, { 32,  36,  48}, true,  0, ".tri", DrawKind::Model,           0, SurfaceFlag::Grate},
};
// clang-format on

const PartRow& RowOf(int32_t kind) {
    // A new kind needs a row, or creating its part throws.
    const auto* row = std::ranges::find(Rows, kind, &PartRow::kind);
    if (row == std::end(Rows)) throw std::invalid_argument(fmt::format("kind {} has no row in AttachedPart.cpp", kind));
    return *row;
}

} // namespace

AttachedPart::AttachedPart(int32_t kind) {
    const PartRow& row = RowOf(kind);
    kindId = kind;
    collisionKind = row.isSolid ? CollisionKind::Box : CollisionKind::None;
    boundsMin = row.mins;
    boundsMax = row.maxs;
    drawn.kind = row.drawKind;
    surfaceFlags = row.surface;
    worldFlags = WorldFlag::OwnSurface;
    // These two start out hidden, and PlaceAt doesn't show them.
    if (kind == Kinds::LightBeamPart || kind == Kinds::WallPieceFrame) worldFlags |= WorldFlag::Hidden;

    if (row.slotCount == 0) SetMainModel(*this, "main");
    // Three slots with the ending ".trx" give part0.trx, part1.trx and part2.trx.
    for (int32_t slot = 0; slot < row.slotCount; ++slot)
        AddModelSlot(*this, fmt::format("part{}{}", slot, row.ending));
    drawn.flags |= DrawFlag::NoLightSampling;
    if (row.slotCount > 0) drawn.flags |= DrawFlag::LitByLamps;
    if (kind == Kinds::OvenRemains) drawn.flags |= DrawFlag::OnlyLitByLamps;
    // Opaque parts end here, so drawn.faded is set only together with the Translucent flag.
    if (row.transparency == 0) return;
    drawn.flags |= DrawFlag::Translucent;
    drawn.faded = row.transparency;
}

void AttachedPart::PlaceAt(Entity& owner, float ahead) {
    position = owner.position;
    switch (kindId) {
    case Kinds::LightBeamPart: // carried in front of its prop
        // The distance counts for this kind alone. With the owner at (0, 0, 100) facing along x
        // and 50 ahead, the beam ends up at (50, 0, 36). It keeps its own angles.
        position += GameMath::AnglesToAxes(owner.eulerAngles).forward * ahead;
        position.z -= 64;
        break;
    case Kinds::OvenRemains: break;
    default: eulerAngles = owner.eulerAngles;
    }
    // The glass is wider than it is deep, so its box has to follow the yaw copied above, and do so
    // before it is linked.
    if (kindId == Kinds::VendingMachineGlass) TurnBoxByYaw(*this);
    Collision().LinkEntity(*this);
    // Reads the light of the owner, so Oven::Die must come here before it frees itself.
    if (kindId == Kinds::OvenRemains) Lights().CopyState(owner, *this, owner.position);
}
