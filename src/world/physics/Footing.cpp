#include "world/physics/Footing.h"

#include "assets/map/MapFormat.h"
#include "entities/Entity.h"
#include "foundation/GameMath.h"
#include "world/collision/CollisionWorld.h"

namespace {

// Below that side of its middle, no lower than a stair.
bool HasFloor(const Entity& character, Vector3 side) {
    constexpr float stair = 28;
    const Vector3 feet = character.position + side + Vector3{0, 0, character.boundsMin.z + 1};
    const Vector3 below = feet - Vector3{0, 0, stair};
    return Collision().Trace(feet, {}, {}, below, &character, ContentMask::Walker).fraction < 1;
}

// To any side: along a railing he would come down on it again.
void HopDown(Entity& character) {
    constexpr float forward = 120, up = 150;
    character.velocity = GameMath::AnglesToAxes({0, Random().RandomScaled(360), 0}).forward * forward;
    character.velocity.z = up;
    character.standingOn = nullptr;
}

} // namespace

void KeepFooting(Entity& character) {
    constexpr float reach = 20, stepBack = 4;
    const bool isOnFloor = HasFloor(character, {});
    if (isOnFloor && !character.enemy && !character.followTarget) return; // a level may have put him there
    Vector3 toFloor;
    bool isOnPost = true;
    for (const Vector3 side : {Vector3{1, 0, 0}, {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}}) {
        if (!HasFloor(character, side * reach)) continue;
        toFloor += side;
        isOnPost = false;
    }
    if (isOnPost && character.health >= 1) return HopDown(character);
    if (toFloor == ZeroVector || isOnFloor) return;
    const Vector3 place = character.position + Normalized(toFloor) * stepBack;
    const TraceResult way = Collision().Trace(character.position, character.boundsMin, character.boundsMax, place,
                                              &character, ContentMask::Walker);
    if (way.fraction < 1) return;
    character.position = place;
    Collision().LinkEntity(character);
}

bool IsTooDeep(const Entity& entity, Vector3 place) {
    constexpr float waist = 28; // above the feet
    if (!entity.IsActor() || entity.health < 1 || entity.followTarget || entity.liquidLevel > 1) return false;
    return Collision().PointContents(place + Vector3{0, 0, entity.boundsMin.z + waist}) & ContentFlag::Liquids;
}
