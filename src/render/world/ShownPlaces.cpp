/*
 * Blends a thing's snapshot with its present state, angles and origin apart, and packs the result
 * into a matrix where one is wanted. ShownPlace and ShownAngles first pass the fraction through
 * the entity's PlaceBlendFraction; MatrixOfBrushes takes it as given.
 */
#include "render/world/ShownPlaces.h"

#include "entities/Entity.h"
#include "foundation/GameMath.h"

Matrix4x4 MatrixFromAngles(Vector3 angles, Vector3 origin, float scale) {
    const Axes axes = GameMath::AnglesToAxes(angles);
    const Vector3 ahead = axes.forward * scale, left = axes.right * -scale, up = axes.up * scale;
    Matrix4x4 m;
    // The second row takes z and the third y, since the shaders' axes have the height second: a
    // game origin of (1, 2, 3) becomes (1, 3, 2).
    m.m00 = ahead.x, m.m01 = up.x, m.m02 = left.x, m.m03 = origin.x;
    m.m10 = ahead.z, m.m11 = up.z, m.m12 = left.z, m.m13 = origin.z;
    m.m20 = ahead.y, m.m21 = up.y, m.m22 = left.y, m.m23 = origin.y;
    return m;
}

Vector3 ShownPlace(const Entity& entity, float stepFraction) {
    return GameMath::LerpVector(entity.renderSnapshot.blendFromOrigin, entity.position,
                                entity.PlaceBlendFraction(stepFraction));
}

Vector3 ShownAngles(const Entity& entity, float stepFraction) {
    return GameMath::LerpAngles(entity.renderSnapshot.blendFromAngles, entity.eulerAngles,
                                entity.PlaceBlendFraction(stepFraction));
}

Matrix4x4 MatrixOfBrushes(const Entity& entity, float stepFraction) {
    const EntityRenderSnapshot& before = entity.renderSnapshot;
    return MatrixFromAngles(GameMath::LerpAngles(before.blendFromAngles, entity.eulerAngles, stepFraction),
                            GameMath::LerpVector(before.blendFromOrigin, entity.position, stepFraction));
}
