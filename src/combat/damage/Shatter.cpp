/*
 * Turns a body into flying chunks, stains on the walls around and a single last piece. The blow's
 * strength sets the speed of the chunks and how far the stains are sought. With debris switched
 * off the body is left as it was and the caller gets false.
 */
#include "assets/map/MapFormat.h"
#include "assets/settings/FightSettings.h"
#include "combat/damage/BodyPieces.h"
#include "combat/damage/DamageSystem.h"
#include "combat/damage/Marks.h"
#include "entities/Character.h"
#include "entities/EffectEvent.h"
#include "foundation/GameMath.h"
#include "foundation/Numbers.h"
#include "foundation/RandomNumbers.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"

#include <algorithm>

// What is left of a body after a very heavy blow.

namespace {

Vector3 DebrisVelocity(int32_t damage) {
    float x = 300 * PictureRandom().RandomSigned();
    float y = 300 * PictureRandom().RandomSigned();
    float z = 200 + PictureRandom().RandomScaled(400);
    // A blow under 50 brings the sideways limit of 300 down to 210, a stronger one raises it to
    // 360.
    return Vector3{x, y, z} * (damage < 50 ? 0.7f : 1.2f);
}

// The way a shot flew, or away from whoever struck the blow.
Vector3 BlowDirection(const Entity& entity, const Entity* attacker) {
    if (!attacker) return {0, 0, 1};
    // A player's own movement says nothing about the blow, so the line between the two is used, as
    // for an attacker at rest.
    bool stands = attacker->isPlayer || attacker->velocity == ZeroVector;
    Vector3 direction = stands ? entity.position - attacker->position : attacker->velocity;
    GameMath::NormalizeInPlace(direction);
    return direction;
}

// Looks for a wall in a random direction and stains it.
void StainWall(const Entity& entity, int32_t damage) {
    Vector3 reach = DebrisVelocity(damage);
    for (int tries = 0; tries < 4; ++tries) {
        float drop = PictureRandom().RandomUnit() * reach.z;
        // The four tries share one sideways direction and differ in height. With a reach of 400
        // up, a drop of 200 and a random 3, the offset ends at -400.
        Vector3 offset{reach.x, reach.y, reach.z - drop * (1 + PictureRandom().RandomScaled(4))};
        TraceResult wall = Collision().Trace(entity.position, entity.position + offset, &entity, ContentMask::Solid);
        bool canBeStained =
            wall.fraction < 1 && wall.entity == World().GetWorldEntity() && !(wall.surface->flags & SurfaceFlag::Sky);
        if (!canBeStained) continue;
        int32_t size = ToInt32(16 * (1.5f + PictureRandom().RandomScaled(5)));
        if (PlaceMark(MarkOf::Blood, size, wall)) return;
    }
}

void ReplaceByHead(Entity& entity, int32_t damage) {
    Vector3 velocity = DebrisVelocity(damage);
    // The head is launched before the body is freed, since it takes its start from the body. If no
    // head can be made, the body goes all the same.
    if (auto* head = World().Create<LastPiece>()) head->Launch(entity, velocity);
    World().Free(entity);
}

} // namespace

bool DamageSystem::ShatterBody(Character& body, Entity* attacker, int32_t damage) {
    if (FightOptions().debrisLevel == 0) return false;
    body.burning.time = 0;
    ThrowBodyChunks({.position = body.position,
                     .direction = BlowDirection(body, attacker),
                     .count = 16,
                     .speed = static_cast<float>(std::min(2 * damage, 128)),
                     .spread = 16});
    // At least one wall is tried, however small the factor. A result of 4.5 makes five rounds.
    float stains = std::max(6 * FightOptions().DebrisFactor(), 1.0f);
    for (int i = 0; static_cast<float>(i) < stains; ++i)
        StainWall(body, damage);
    // A player's entity stays and merely can't be hurt any more. Another body is freed here, so a
    // caller that gets true must not use it again.
    if (body.isPlayer) body.damageMode = DamageMode::None;
    else ReplaceByHead(body, damage);
    return true;
}
