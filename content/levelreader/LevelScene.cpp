/*
 * Turns points and planes about z and then moves them, so that a placement worked out inside
 * another holds for the whole map.
 */
#include "levelreader/LevelScene.h"

#include <cmath>
#include <numbers>

Vector3 Placement::Turned(Vector3 way) const {
    const float radians = turn * std::numbers::pi_v<float> / 180;
    const float c = std::cos(radians), s = std::sin(radians);
    return {way.x * c - way.y * s, way.x * s + way.y * c, way.z};
}

SourcePlane Placement::Apply(const SourcePlane& plane) const {
    const Vector3 normal = Turned(plane.normal);
    // Moving the plane by offset shifts it along its own normal only by the part of offset that
    // points that way.
    return {normal, plane.distance + Dot(normal, offset)};
}

Placement Placement::Inner(const LevelPoint& point, float angle) const {
    const Vector3 way = point.position;
    if (!point.isOnGround && !aboveGround) return {Apply(way), turn + angle, {}};
    return {Apply(Vector3{way.x, way.y, 0}), turn + angle, way.z + (point.isOnGround ? 0 : *aboveGround)};
}
