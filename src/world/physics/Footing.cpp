#include "world/physics/Footing.h"

#include "assets/map/MapFormat.h"
#include "entities/Character.h"
#include "foundation/GameMath.h"
#include "world/collision/CollisionWorld.h"

namespace {

constexpr float Stair = 28;

// From its feet down to the floor on that side of its middle, as far as a stair reaches.
float DepthBelow(const Character& character, float x, float y) {
    const Vector3 feet = character.position + Vector3{x, y, character.boundsMin.z + 1};
    const Vector3 below = feet - Vector3{0, 0, Stair + 1};
    return feet.z - 1 - Collision().Trace(feet, {}, {}, below, &character, ContentMask::Walker).endPosition.z;
}

bool IsOnPost(const Character& character) {
    constexpr float reach = 20;
    return DepthBelow(character, reach, 0) >= Stair && DepthBelow(character, -reach, 0) >= Stair &&
           DepthBelow(character, 0, reach) >= Stair && DepthBelow(character, 0, -reach) >= Stair;
}

// To any side: along a railing he would come down on it again.
void HopDown(Character& character) {
    constexpr float forward = 120, up = 150;
    character.velocity = GameMath::AnglesToAxes({0, Random().RandomScaled(360), 0}).forward * forward;
    character.velocity.z = up;
    character.standingOn = nullptr;
}

} // namespace

void KeepFooting(Character& character) {
    constexpr float corner = 15, unevenness = 2, stepBack = 4;
    const float depth = DepthBelow(character, 0, 0);
    const bool hasMoved = character.enemy || character.leader; // else a level may have put him there
    const bool isHigh = depth >= Stair || hasMoved;
    if (isHigh && character.IsAlive() && IsOnPost(character)) return HopDown(character);
    if (depth <= unevenness) return;
    Vector3 toFloor; // which carries it
    for (const float x : {-corner, 0.0f, corner})
        for (const float y : {-corner, 0.0f, corner})
            if (DepthBelow(character, x, y) <= unevenness) toFloor += {x, y, 0};
    if (toFloor == ZeroVector) return;
    const Vector3 place = character.position + Normalized(toFloor) * stepBack;
    const TraceResult way = Collision().Trace(character.position, character.boundsMin, character.boundsMax, place,
                                              &character, ContentMask::Walker);
    if (way.fraction < 1) return; // the next stair, or a slope
    character.position = place;
    Collision().LinkEntity(character);
}

bool IsTooDeep(const Entity& entity, Vector3 place) {
    constexpr float ankles = 2, waist = 28; // above the feet
    const Character* actor = entity.AsActor();
    if (!actor || !actor->IsAlive() || actor->liquidLevel >= LiquidLevel::Waist) return false;
    const auto reaches = [&](int32_t liquids, float height) {
        return Collision().PointContents(place + Vector3{0, 0, entity.boundsMin.z + height}) & liquids;
    };
    if (actor->liquidLevel == LiquidLevel::Dry && reaches(ContentFlag::Lava, ankles)) return true;
    return reaches(actor->leader ? ContentFlag::Lava : ContentFlag::Liquids, waist);
}
