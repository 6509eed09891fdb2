#include "world/physics/Footing.h"

#include "assets/map/MapFormat.h"
#include "entities/Character.h"
#include "foundation/GameMath.h"
#include "foundation/RandomNumbers.h"
#include "world/collision/CollisionWorld.h"

#include <algorithm>
#include <array>

namespace {

constexpr float Stair = 28;

// From its feet down to the floor on that side of its middle, as far as a stair reaches.
float DepthBelow(const Character& character, float x, float y) {
    const Vector3 feet = character.position + Vector3{x, y, character.boundsMin.z + 1};
    const Vector3 below = feet - Vector3{0, 0, Stair + 1};
    return feet.z - 1 - Collision().Trace(feet, below, &character, ContentMask::Walker).endPosition.z;
}

bool IsOnPost(const Character& character) {
    constexpr float reach = 20, high = 24;
    return DepthBelow(character, reach, 0) >= high && DepthBelow(character, -reach, 0) >= high &&
           DepthBelow(character, 0, reach) >= high && DepthBelow(character, 0, -reach) >= high;
}

// To any side: along a railing he would come down on it again.
void HopDown(Character& character) {
    constexpr float forward = 120, up = 150;
    character.velocity = GameMath::AnglesToAxes({0, Random().RandomScaled(360), 0}).forward * forward;
    character.velocity.z = up;
    character.standingOn = nullptr;
}

constexpr float Unevenness = 2;

// From its middle to what carries it; none when the floor is as deep on all sides.
Vector3 WayToFloor(const Character& character, float depth) {
    constexpr float corner = 15;
    std::array<float, 9> depths;
    const auto offset = [](size_t i) {
        return Vector3{static_cast<float>(i / 3) - 1, static_cast<float>(i % 3) - 1, 0} * corner;
    };
    for (size_t i = 0; i < depths.size(); ++i)
        depths[i] = DepthBelow(character, offset(i).x, offset(i).y);
    const float least = *std::ranges::min_element(depths);
    Vector3 way;
    for (size_t i = 0; i < depths.size(); ++i)
        if (least < depth - Unevenness && depths[i] <= least + Unevenness) way += offset(i);
    return way;
}

bool StepAside(Character& character, Vector3 way) {
    constexpr float length = 4;
    if (way == ZeroVector) return false;
    const Vector3 place = character.position + Normalized(way) * length;
    const TraceResult met = Collision().Trace(character.position, character.boundsMin, character.boundsMax, place,
                                              &character, ContentMask::Walker);
    if (met.fraction < 1) return false;
    character.position = place;
    Collision().LinkEntity(character);
    return true;
}

} // namespace

void KeepFooting(Character& character) {
    const float depth = DepthBelow(character, 0, 0);
    const bool hasMoved = character.enemy || character.leader; // else a level may have put him there
    const bool isHigh = depth >= Stair || hasMoved;
    if (isHigh && character.IsAlive() && IsOnPost(character)) return HopDown(character);
    if (depth <= Unevenness) return;
    const Vector3 way = WayToFloor(character, depth);
    if (StepAside(character, way) || depth < Stair) return;
    // The next stair is in the way: along it.
    if (!StepAside(character, {way.x, 0, 0})) StepAside(character, {0, way.y, 0});
}

bool IsTooDeep(const Entity& entity, Vector3 place) {
    constexpr float ankles = 2, waist = 28; // above the feet
    const Character* actor = entity.AsActor();
    if (!actor || !actor->IsAlive() || actor->liquid.level >= LiquidLevel::Waist) return false;
    const auto reaches = [&](int32_t liquids, float height) {
        return Collision().PointContents(place + Vector3{0, 0, entity.boundsMin.z + height}) & liquids;
    };
    if (actor->liquid.level == LiquidLevel::Dry && reaches(ContentFlag::Lava, ankles)) return true;
    return reaches(actor->leader ? ContentFlag::Lava : ContentFlag::Liquids, waist);
}
