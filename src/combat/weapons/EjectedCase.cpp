/*
 * Makes the piece that a weapon throws out and tosses it from beside the player's eyes. The
 * constructor settles spin, model, box and lifetime; Launch has to follow, as it gives place and
 * speed and links the piece into the world.
 */
#include "combat/weapons/EjectedCase.h"

#include "entities/Character.h"
#include "entities/Kinds.h"
#include "entities/PlayerRecord.h"
#include "foundation/GameMath.h"
#include "foundation/RandomNumbers.h"
#include "world/collision/CollisionWorld.h"

namespace {

std::string_view ModelOf(int32_t kind) {
    switch (kind) {
    case Kinds::GrenadeCase: return "models/weapons/pieces/b.tri";
    case Kinds::ShotgunCase: return "models/weapons/pieces/c.tri";
    default: return "models/weapons/pieces/a.tri";
    }
}

} // namespace

EjectedCase::EjectedCase(int32_t kind) {
    kindId = kind;
    // Half the scale is taken away so that the piece can spin either way: a draw of 4 gives -4.
    angularVelocity.y = PictureRandom().RandomScaled(16) - 8;
    angularVelocity.z = PictureRandom().RandomScaled(8) - 4;
    TakeModel(ModelOf(kind));
    boundsMin = {-4, -4, -2};
    boundsMax = {4, 4, 4};
    drawn.flags |= DrawFlag::NoLightSampling;
    LastFor(40, 20);
}

void EjectedCase::Launch(const PlayerCharacter& player) {
    const PlayerRecord& record = player.Record();
    Axes view = GameMath::AnglesToAxes(record.lookAngles);
    eulerAngles.y = record.lookAngles.y;
    Vector3 offset{0, 16, static_cast<float>(player.eyeHeight) - 2};
    position = GameMath::OffsetByAxes(player.position, offset, view.forward, view.right);
    velocity = view.forward * (5 + (PictureRandom().RandomScaled(16) - 8));
    velocity += view.right * (50 + PictureRandom().RandomScaled(32));
    // Set after the view's share has been added, so looking up or down doesn't change the rise.
    velocity.z = 150 + PictureRandom().RandomScaled(32);
    Collision().LinkEntity(*this);
}
