/*
 * Breaks props and crates into flying pieces, shows explosions, and fades out what is left.
 * PiecesOf picks the models for a kind of prop, for loading ahead as well as for throwing, so the
 * two agree. The throwing functions choose start points from the bounds of what breaks and pass
 * them to ThrowPiece, which creates a DebrisPiece and launches it. False from there means that no
 * entity was to be had; the fixed batches stop at it, while Crumble carries on.
 */
#include "combat/damage/Debris.h"

#include "assets/ModelCache.h"
#include "assets/settings/FightSettings.h"
#include "combat/damage/DamageTypes.h"
#include "combat/items/ItemTable.h"
#include "entities/EffectEvent.h"
#include "entities/GameState.h"
#include "entities/Kinds.h"
#include "foundation/Numbers.h"
#include "foundation/RandomNumbers.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"
#include "world/lights/Lighting.h"
#include "world/sound/SoundMarkers.h"

#include <algorithm>
#include <array>

namespace {

// What a thing breaks into.
struct Pieces {
    std::string_view chunk;
    std::array<std::string_view, 4> corners; // one lies at each lower corner
};

constexpr Pieces Wood{"models/props/debris/wood_a.tri",
                      {"models/props/debris/wood_b.tri", "models/props/debris/wood_c.tri",
                       "models/props/debris/wood_d.tri", "models/props/debris/wood_e.tri"}};
constexpr Pieces Metal{DebrisModel::Bolt,
                       {DebrisModel::BentSheet, "models/props/debris/metal_c.tri", "models/props/debris/metal_d.tri",
                        "models/props/debris/metal_e.tri"}};
constexpr Pieces Sackcloth{"models/props/debris/cloth_a.tri",
                           {"models/props/debris/cloth_b.tri", "models/props/debris/cloth_c.tri",
                            "models/props/debris/cloth_d.tri", "models/props/debris/cloth_e.tri"}};

// A kind that isn't listed breaks into wood. The result refers to a constant, so it outlives the
// prop.
const Pieces& PiecesOf(int32_t propKind) {
    switch (propKind) {
    case Kinds::Sack: return Sackcloth;
    case Kinds::Explosive:
    case Kinds::GasBottle:
    case Kinds::SpinningVane:
    case Kinds::Oven:
    case Kinds::Trolley: return Metal;
    default: return Wood;
    }
}

// The size counts as a reach to both sides: centre 100 and size 32 give 68 to 132. Crumble halves
// the prop's size and so stays within its extent, while ThrowPieces passes it whole and lets
// chunks start outside.
Vector3 RandomPointAround(Vector3 centre, Vector3 size) {
    RandomNumbers& random = PictureRandom();
    const float x = random.RandomSigned(), y = random.RandomSigned(), z = random.RandomSigned();
    return centre + Vector3{x * size.x, y * size.y, z * size.z};
}

// A damage of 200 gives just the factor; 100 with a factor of 1.5 gives 0.75.
float ScaleFor(const Entity& source, float factor) {
    return factor * static_cast<float>(source.damage) / 200;
}

} // namespace

DebrisPiece::DebrisPiece(int32_t kind) : isCratePiece(kind == OfCrate) {
    RandomNumbers& random = PictureRandom();
    angularVelocity.x = random.RandomSpread(600);
    angularVelocity.z = random.RandomSpread(600);
    damageMode = DamageMode::Takes;
    // Pieces of crates get twice as many thinks. The flag is already set in the initializer list,
    // and Launch reads it again for the spread.
    LastFor(isCratePiece ? 40 : 20, 15);
    drawn.flags |= DrawFlag::NoLightSampling | DrawFlag::OnlyLitByLamps;
    angularVelocity.y = random.RandomScaled(16) - 8;
}

void DebrisPiece::Launch(Entity& source, Vector3 baseVelocity, std::string_view name, float scale, Vector3 start) {
    const float spread = isCratePiece ? 150 : 50;
    position = start;
    TakeModel(name);
    RandomNumbers& random = PictureRandom();
    const float x = spread * random.RandomSigned(), y = spread * random.RandomSigned();
    // Upwards the spread is the base and not the range, so with a positive scale no piece is
    // thrown down: a prop's gets 0 to 100 before scaling, a crate's 100 to 200.
    const float z = spread + 50 * random.RandomSigned();
    velocity = baseVelocity + Vector3{x, y, z} * scale;
    Collision().LinkEntity(*this);
    // The light is taken from the source at its own place, not at the start point. That is why
    // BreakIntoPieces has to put the lamps back before it throws.
    Lights().CopyState(source, *this, source.position);
}

void PrecacheDebris(int32_t propKind) {
    const Pieces& pieces = PiecesOf(propKind);
    Models().Load(pieces.chunk);
    for (std::string_view name : pieces.corners)
        Models().Load(name);
}

void PrecacheCrateDebris() {
    for (std::string_view name : {DebrisModel::CrateA, DebrisModel::CrateB, DebrisModel::CrateC})
        Models().Load(name);
}

bool ThrowPiece(int32_t kind, Entity& source, std::string_view modelName, float scale, Vector3 start) {
    auto* piece = World().Create<DebrisPiece>(kind);
    if (!piece) return false;
    piece->Launch(source, source.velocity, modelName, scale, start);
    return true;
}

// Throws 2 + 4 + 8 pieces and gives up at the first that can't be made. The pieces are a parameter
// because BreakIntoPieces looks them up before it frees the prop.
static bool ThrowPieces(Entity& prop, const Pieces& pieces) {
    const Vector3 corner = prop.absBoundsMin, size = prop.size;
    const Vector3 centre = corner + 0.5f * size;
    const auto throwChunk = [&](float factor) {
        return ThrowPiece(DebrisPiece::OfProp, prop, pieces.chunk, ScaleFor(prop, factor),
                          RandomPointAround(centre, size));
    };
    const auto throwCorner = [&](std::string_view modelName, float x, float y) {
        return ThrowPiece(DebrisPiece::OfProp, prop, modelName, ScaleFor(prop, 1.75f), corner + Vector3{x, y, 0});
    };
    for (int i = 0; i < 2; ++i)
        if (!throwChunk(1.5f)) return false;
    const auto& corners = pieces.corners;
    // The order of the corners is fixed: low x and y, high x, high y, both high. The || stops at
    // the first failure.
    if (!throwCorner(corners[0], 0, 0) || !throwCorner(corners[1], size.x, 0) || !throwCorner(corners[2], 0, size.y) ||
        !throwCorner(corners[3], size.x, size.y))
        return false;
    for (int i = 0; i < 8; ++i)
        if (!throwChunk(2)) return false;
    return true;
}

bool ThrowPieces(Entity& prop) {
    return ThrowPieces(prop, PiecesOf(prop.kindId));
}

bool BreakIntoPieces(Entity& prop) {
    // The pieces copy the light that shone on the prop, which loses it when it is freed.
    const NearLights lights = prop.lighting.lamps;
    // Looked up before Free, so the choice doesn't depend on what is left in kindId afterwards.
    const Pieces& pieces = PiecesOf(prop.kindId);
    // ThrowPieces still reads the bounds, size, velocity and damage of the prop after this, so
    // freeing must leave them as they are.
    World().Free(prop);
    prop.lighting.lamps = lights;
    const bool all = ThrowPieces(prop, pieces);
    // The lamps were put back for the copying alone and mustn't stay on a freed entity.
    prop.lighting.lamps = {};
    return all;
}

void Crumble(Entity& prop) {
    constexpr float speed = 0.6f;
    const Pieces& pieces = PiecesOf(prop.kindId);
    const Vector3 lift{0, 0, 10}, centre = (prop.absBoundsMin + prop.absBoundsMax) / 2 + lift;
    // A factor of 0.5 makes 10 pieces, and 0 makes none.
    const int32_t most = ToInt32(20 * FightOptions().DebrisFactor());
    for (int32_t i = 0; i < most; ++i) {
        const Vector3 point = RandomPointAround(centre, prop.size / 2);
        // Odd steps take the chunk, even ones go round the corner models: 0, 2, 4 and 6 use
        // corners 0 to 3, and 8 begins again.
        const std::string_view piece = i % 2 ? pieces.chunk : pieces.corners[i / 2 % pieces.corners.size()];
        // They count as crate pieces, so they get the wide spread, 150 * 0.6 = 90 sideways, and
        // the longer life. The result is ignored: the smoke shows even when no piece could be
        // made.
        ThrowPiece(DebrisPiece::OfCrate, prop, piece, speed, point);
        ShowEffect(Effect::DriftingSmoke{.position = point, .size = 10, .strength = 2, .lifetime = 2});
    }
}

// The same pattern as for props with higher factors: 2 chunks, 4 corners and twice the list of
// eight make 22. With a damage of 100 the last ones get a scale of 5, up to 750 sideways.
bool ThrowCratePieces(Entity& crate) {
    using namespace DebrisModel;
    constexpr std::array chunks{CrateA, CrateC, CrateC, CrateA, CrateC, CrateC, CrateA, CrateB};
    const Vector3 corner = crate.absBoundsMin, size = crate.size;
    const Vector3 centre = corner + 0.5f * size;
    const auto throwChunk = [&](std::string_view modelName, float factor) {
        return ThrowPiece(DebrisPiece::OfCrate, crate, modelName, ScaleFor(crate, factor),
                          RandomPointAround(centre, size));
    };
    const auto throwCorner = [&](std::string_view modelName, float x, float y) {
        return ThrowPiece(DebrisPiece::OfCrate, crate, modelName, ScaleFor(crate, 6), corner + Vector3{x, y, 0});
    };
    for (int i = 0; i < 2; ++i)
        if (!throwChunk(CrateA, 7)) return false;
    if (!throwCorner(CrateC, 0, 0) || !throwCorner(CrateC, size.x, 0) || !throwCorner(CrateA, 0, size.y) ||
        !throwCorner(CrateB, size.x, size.y))
        return false;
    for (size_t i = 0; i < 2 * chunks.size(); ++i)
        if (!throwChunk(chunks[i % chunks.size()], 10)) return false;
    return true;
}

void ShowExplosion(const Entity& source, Blast kind, Vector3 place) {
    ShowEffect(Effect::Explosion{
        .kind = kind, .position = place, .direction = {0, 0, 1}, .strength = static_cast<float>(source.damage / 2)});
    // The sound is an entity of its own, so the source may be freed right away, as ExplodeAndFree
    // does. If none can be made, the flash shows without it.
    auto* sound = World().Create<ExplosionSound>();
    if (sound) sound->PlaceAt(source.position);
}

void ExplodeAndFree(Entity& entity) {
    // A rat goes through its own death instead and isn't freed here.
    if (entity.kindId == Kinds::Rat) {
        entity.Die({});
        return;
    }
    ShowExplosion(entity, Blast::Big, entity.position);
    World().Free(entity);
}

void HoldItem(Entity& entity, std::string_view item) {
    // An unknown name leaves what was held before.
    if (ItemTable::Find(item)) entity.dropItemName = item;
}

bool DropHeldItem(Entity& entity) {
    if (entity.dropItemName.empty()) return false;
    // Without a free place it is still held; a crate that breaks asks again.
    if (World().CreateItemEntity(entity, entity.dropItemName)) entity.dropItemName.clear();
    // True says that it held something, not that the item has appeared.
    return true;
}

void FadeOut(Entity& entity, int32_t thinksLeft, int32_t thinks) {
    if (thinksLeft > thinks) return;
    // The fade is set up at this one count, so a caller that skips it gets no translucency.
    if (thinksLeft == thinks) {
        entity.drawn.flags |= DrawFlag::Translucent;
        entity.drawn.faded = 0;
    }
    // Whole division makes the steps: 20 thinks give 12 each, and the 21 calls from 20 down to 0
    // end at 252. With 15 thinks the sixteenth step of 17 would pass 255, hence the limit. A
    // `thinks` of 0 isn't allowed.
    entity.drawn.faded = std::min(entity.drawn.faded + 255 / thinks, 255);
}

bool FadeAway(Entity& entity, int32_t& thinksLeft) {
    // The test sees the count before it is lowered: 1 still shows the entity at 0, and the next
    // call frees it. After false the caller mustn't use the entity.
    if (thinksLeft-- <= 0) {
        World().Free(entity);
        return false;
    }
    FadeOut(entity, thinksLeft, 20);
    return true;
}
