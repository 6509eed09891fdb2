/*
 * Judges the room around a position and whether one entity faces another. Facing is a dot product
 * of unit vectors; room is a collision trace that stays in place.
 */
#include "characters/decisions/MonsterAi.h"

#include "entities/Entity.h"
#include "foundation/GameMath.h"
#include "foundation/Unbuilt.h"
#include "game/Services.h"
#include "world/collision/CollisionWorld.h"

bool MonsterAi::IsInFront(const Entity& entity, const Entity& other) const {
    Vector3 direction = other.position - entity.position;
    GameMath::NormalizeInPlace(direction);
    // The dot product is the cosine of the angle between them, so 0.2 admits about 78 degrees to
    // either side, up and down included.
    return Dot(direction, GameMath::AnglesToAxes(entity.eulerAngles).forward) > 0.2f;
}

bool MonsterAi::CanSee(Entity&, const Entity&, bool) const {
    return Unbuilt<bool>("MonsterAi::CanSee");
}
bool MonsterAi::IsBoxSweepFree(Vector3 position, Vector3 mins, Vector3 maxs, const Entity* ignored,
                               int32_t mask) const {
    // Start and end are the same, so the trace moves nothing and tests the box where it is.
    return !Collision().Trace(position, mins, maxs, position, ignored, mask).allSolid;
}

void MonsterAi::FindTarget(Entity&) {
    Unbuilt("MonsterAi::FindTarget");
}

void MonsterAi::SteerClearOf(Entity&, const Entity&) {
    Unbuilt("MonsterAi::SteerClearOf");
}
