/*
 * Judges places for the scripted player by traces, contents and the volumes around them. The
 * checks build on each other: IsGround wants something solid below and no lava or slime at the
 * feet, IsFloor adds traps, exits and water, and HasFloorUpTo and CanRun ask IsFloor at several
 * points.
 */
#include "support/player/Surroundings.h"

#include "entities/Kinds.h"
#include "entities/PlayerRecord.h"
#include "support/player/PlayersBody.h"

// Widens the volume by about half a body, so that one point can stand for all of him: with an edge
// at 100, he is still around it at 115.
bool IsAround(const Entity& volume, Vector3 place) {
    constexpr Vector3 room{16, 16, 40}; // he is taller than wide
    for (int axis = 0; axis < 3; ++axis)
        if (place[axis] < volume.absBoundsMin[axis] - room[axis] ||
            place[axis] > volume.absBoundsMax[axis] + room[axis])
            return false;
    return true;
}

// Over a relay and a film, too.
static bool LeadsOut(const Entity& entity, int steps = 3) {
    // The exit may be up to three targets away. The limit also ends chains that lead back to
    // themselves.
    if (entity.kindId == Kinds::MapExit) return true;
    if (steps == 0 || entity.labels.target.empty()) return false;
    for (const Entity* target : EntitiesWithLabel(entity.labels.target))
        if (LeadsOut(*target, steps - 1)) return true;
    return false;
}

// Between turning rolls, in flames and the like, or on the way out of the map.
static bool IsOutOfBounds(Vector3 place) {
    constexpr float doorstep = 110;
    return FindEntity([&](const Entity& entity) {
        if (entity.kindId == Kinds::MapExit) return Distance(entity.position, place) < doorstep;
        if (entity.collisionKind != CollisionKind::Trigger || !IsAround(entity, place)) return false;
        return entity.kindId == Kinds::DamageVolume || entity.kindId == Kinds::BurningVolume || LeadsOut(entity);
    });
}

bool IsGround(Vector3 place) {
    constexpr float depth = 52;
    constexpr Vector3 feet{0, 0, -22};
    return !CanSee(place, place - Vector3{0, 0, depth}) &&
           !(Collision().PointContents(place + feet) & (ContentFlag::Lava | ContentFlag::Slime));
}

bool IsFloor(Vector3 place) {
    return IsGround(place) && !IsOutOfBounds(place) && !(Collision().PointContents(place) & ContentFlag::Liquids);
}

bool HasFloorUpTo(Vector3 place) {
    constexpr float step = 40;
    const Vector3 here = PlayersBody().position, way = place - here;
    const float length = Length(way);
    // Samples every 40 units and then the end: over 100 units that is at 40, 80 and 100.
    for (float gone = step; gone < length; gone += step)
        if (!IsFloor(here + way * (gone / length))) return false;
    return IsFloor(place);
}

Vector3 PlaceBeside(float ahead, float aside) {
    const float yaw = GameMath::DegToRad(PlayersBody().Record().lookAngles.y);
    // Only the yaw counts, so looking up or down doesn't move the place. A negative aside is to
    // the right.
    const Vector3 forward{std::cos(yaw), std::sin(yaw), 0}, left{-std::sin(yaw), std::cos(yaw), 0};
    return PlayersBody().position + forward * ahead + left * aside;
}

bool HasFloor(float ahead, float aside) {
    return IsFloor(PlaceBeside(ahead, aside));
}

bool CanRun(float ahead, float aside) {
    constexpr float glide = 0.2f; // seconds until he stands
    const Vector3 place = PlaceBeside(ahead, aside);
    // At a speed of 250 the second point lies 50 units farther along his present movement.
    return IsFloor(place) && IsFloor(place + Vector3{PlayersBody().velocity.x, PlayersBody().velocity.y, 0} * glide);
}
