/*
 * Makes the pieces that fly off bodies and gives them their look, place and speed. Constructors
 * set what a type has in common, such as light flags and, for chunks and splinters, a lifetime;
 * the launching call that follows creation sets position and velocity, and links the entity into
 * collision last, when these are known. A BodyChunk starts either from a mesh of the victim's
 * model or, for ThrowBodyChunks, from a bare point. The scatter comes from PictureRandom.
 */
#include "combat/damage/BodyPieces.h"

#include "assets/map/MapFormat.h"
#include "assets/ModelCache.h"
#include "assets/ModelFile.h"
#include "assets/settings/FightSettings.h"
#include "combat/damage/Marks.h"
#include "entities/Character.h"
#include "entities/EffectEvent.h"
#include "entities/MoveActions.h"
#include "foundation/GameMath.h"
#include "foundation/Numbers.h"
#include "foundation/RandomNumbers.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityModels.h"
#include "world/EntityWorld.h"

#include <array>

namespace {

constexpr int32_t ThinksOfChunk = 81;
constexpr std::array<std::string_view, 5> ChunkModels{
    "models/characters/chunks/a.tri", "models/characters/chunks/b.tri", "models/characters/chunks/c.tri",
    "models/characters/chunks/d.tri", "models/characters/chunks/e.tri",
};

// MakeSlots has to come first, since the model goes into the front slot through a pointer.
void Wear(Entity& entity, std::string_view modelName) {
    entity.model.MakeSlots();
    entity.model.slotCount = 1;
    entity.drawn.kind = DrawKind::Slots;
    ModelSlot& slot = entity.model.slots->front();
    slot.model = Models().Load(modelName);
    TakeModelBounds(entity, slot.model.get());
}

// Mesh 0 of the torso gets model 3 or 4, the legs get 1 to 3, and other meshes 0 to 2. The offsets
// and ranges just fit the five entries, so a shorter list would be read past its end.
std::string_view ChunkModelFor(int32_t part, int32_t mesh) {
    if (part == BodySlot::Torso && mesh == 0) return ChunkModels[3 + PictureRandom().RandomInt(2)];
    return ChunkModels[(part == BodySlot::Legs ? 1 : 0) + PictureRandom().RandomInt(3)];
}

// Judges by the current move and not by health: no move (id 0), or one that ends in SettleCorpse,
// counts as not living.
bool IsLivingCharacter(Entity& victim) {
    Character* actor = victim.AsActor();
    return actor && actor->currentMove.id != 0 && actor->currentMove.endAction != EndAction::SettleCorpse;
}

} // namespace

BodyChunk::BodyChunk() {
    boundsMin = {-4, -4, -2};
    boundsMax = {4, 4, 2};
    drawn.flags |= DrawFlag::NoLightSampling | DrawFlag::LitByLamps;
    drawn.trail = Trail::Blood;
    RandomNumbers& random = PictureRandom();
    for (int axis = 0; axis < 3; ++axis)
        angularVelocity[axis] = random.RandomSpread(300);
    // Age compares thinksLeft with the same constant to find the first think, so the two have to
    // change together.
    LastFor(ThinksOfChunk, 20);
}

void BodyChunk::Launch(Entity& victim, int32_t part, int32_t mesh, Vector3 direction) {
    Wear(*this, ChunkModelFor(part, mesh));
    const ModelCacheEntry* torn = victim.model.slots ? (*victim.model.slots)[part].model.get() : nullptr;
    const ModelFrame* frame = torn && torn->file ? torn->file->GetFrame(victim.frame, mesh) : nullptr;
    // Without slots, a model file or a frame for this mesh there is no place to start from, and
    // the chunk gives itself back before it was ever linked.
    if (!frame) return World().Free(*this);

    RandomNumbers& random = PictureRandom();
    eulerAngles = victim.eulerAngles;
    // Turns the chunk by up to 16 either way. The axes are made from the new angles, so its
    // starting place swings round the victim's origin a little too.
    eulerAngles.y += random.RandomScaled(32) - 16;
    Axes axes = GameMath::AnglesToAxes(eulerAngles);
    Vector3 middle = (frame->mins + frame->maxs) / 2;
    // The y of the model points left while the axes hold a right vector, hence the minus: a middle
    // of (0, 10, 20) lies 10 to the left and 20 up.
    position = victim.position + axes.forward * middle.x - axes.right * middle.y + axes.up * middle.z;
    // The position is now the middle of the mesh, so the bounds are made relative to it: 8 to 24
    // becomes -8 to 8. They replace whatever bounds were set before.
    boundsMin = frame->mins - middle;
    boundsMax = frame->maxs - middle;

    float speed = random.RandomScaled(512) + 128;
    // A living victim's chunk flies along the hit at 128 to 640, and the length of the direction
    // doesn't matter. From a corpse it drifts at most 30 along x and y. Both get 120 to 376
    // upwards.
    if (IsLivingCharacter(victim)) {
        velocity = GameMath::AnglesToAxes(GameMath::VectorToAngles(direction)).forward * speed;
    } else {
        velocity.x = random.RandomScaled(60) - 30;
        velocity.y = random.RandomScaled(60) - 30;
    }
    velocity.z += random.RandomScaled(256) + 120;
    Collision().LinkEntity(*this);
}

void BodyChunk::LaunchFromEffect(Vector3 origin, Vector3 newVelocity) {
    Wear(*this, ChunkModels[3 + PictureRandom().RandomInt(2)]);
    position = origin;
    velocity = newVelocity;
    Collision().LinkEntity(*this);
}

void BodyChunk::Age() {
    const bool hasJustComeOff = thinksLeft == ThinksOfChunk - 1;
    // The first stain is certain; after that a roll of 91 to 99 leaves one, about nine thinks in a
    // hundred.
    if (hasJustComeOff || PictureRandom().RandomInt(100) > 90) DropGroundMark();
}

void BodyChunk::DropGroundMark() {
    if (FightOptions().debrisLevel == 0) return;
    constexpr Vector3 deep{0, 0, 8000};
    TraceResult ground = Collision().Trace(position, position - deep, this, ContentMask::Solid);
    // Between 8 and 32: a roll of 0.5 gives 1.25 * 16 = 20.
    int32_t size = ToInt32((0.5f + 1.5f * PictureRandom().RandomUnit()) * 16);
    PlaceMark(MarkOf::Blood, size, ground);
}

BodySplinter::BodySplinter() {
    drawn.flags |= DrawFlag::NoLightSampling | DrawFlag::OnlyLitByLamps;
    damageMode = DamageMode::Takes;
    LastFor(20, 15);
}

void BodySplinter::Launch(float speed, Vector3 origin, Vector3 baseVelocity) {
    TakeModel(ChunkModels[0]);
    position = origin;
    RandomNumbers& random = PictureRandom();
    Vector3 way;
    way.x = speed * random.RandomSigned();
    way.y = speed * random.RandomSigned();
    way.z = speed + 16 * random.RandomSigned();
    // The speed goes in twice, so the sideways reach grows with its square: 4 gives up to 16, 8 up
    // to 64.
    velocity = baseVelocity + way * speed;
    for (int axis = 0; axis < 3; ++axis)
        angularVelocity[axis] = random.RandomScaled(128);
    Collision().LinkEntity(*this);
}

WornThing::WornThing() {
    contentMask = ContentMask::Shot;
    boundsMin = {-4, -4, -2};
    boundsMax = {4, 4, 2};
    drawn.flags |= DrawFlag::NoLightSampling | DrawFlag::OnlyLitByLamps;
}

void WornThing::Launch(std::string_view partModel, Vector3 origin, Vector3 direction) {
    Wear(*this, partModel);
    position = origin + Vector3{0, 0, 24};
    velocity = GameMath::AnglesToAxes(GameMath::VectorToAngles(direction)).forward * 100;
    // The lift outweighs the 100 along the hit: even a blow straight down leaves 200 upwards.
    velocity.z += 300;
    Collision().LinkEntity(*this);
}

LastPiece::LastPiece() {
    boundsMin = {-16, -16, 0};
    boundsMax = {16, 16, 16};
    drawn.flags |= DrawFlag::OnlyLitByLamps;
    stateFlags |= StateFlag::Killed;
    Wear(*this, ChunkModels[2]);
}

void LastPiece::Launch(const Entity& source, Vector3 offset) {
    position = source.position + Vector3{0, 0, 32};
    velocity = source.velocity + offset;
    Collision().LinkEntity(*this);
}

void ThrowBodyChunks(const ChunkBurst& burst) {
    if (FightOptions().debrisLevel == 0) return;
    for (int32_t i = 0; i < burst.count; ++i) {
        Vector3 position = burst.position, way = burst.direction;
        for (int axis = 0; axis < 3; ++axis)
            position[axis] += PictureRandom().RandomSpread(burst.spread);
        for (int axis = 0; axis < 3; ++axis)
            way[axis] += PictureRandom().RandomSpread(0.25f);
        auto* chunk = World().Create<BodyChunk>();
        // When no entity is to be had the rest of the burst is dropped.
        if (!chunk) return;
        chunk->LaunchFromEffect(position, Normalized(way) * burst.speed);
    }
}
