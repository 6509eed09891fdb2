#pragma once

#include "assets/map/MapFormat.h"
#include "entities/BodySize.h"
#include "entities/LiquidLevel.h"
#include "foundation/Vector.h"
#include "world/collision/TraceResult.h"

// Whether a character gets straight from one place to another. The game asks with traces that meet entities too,
// whoever makes a navigation graph with traces through the bare map: `sweep` is either, TraceResult(Vector3 from,
// Vector3 mins, Vector3 maxs, Vector3 to, int32_t contentMask).

// What a walk test moves along the way.
namespace NavHull {
enum Index : int32_t {
    Point,
    Body, // passes over what lies lower than 8 units below its middle
};
} // namespace NavHull

namespace WalkTest {

inline constexpr int32_t BodyMask = ContentMask::AllClips;
inline constexpr int32_t FloorMask = ContentMask::AllClips & ~ContentFlag::Box;

struct Box {
    Vector3 mins, maxs;
};

constexpr Box HullBox(int32_t hull, bool crouch) {
    if (hull == NavHull::Point) return {};
    return {{-16, -16, -8}, {16, 16, crouch ? HidingHeight : BodyMaxs.z}};
}

// Something harmless to stand on, not far below.
template <class Sweep> bool HasFloor(const Sweep& sweep, Vector3 place, bool crouch) {
    constexpr int32_t harmful = ContentFlag::Lava | ContentFlag::Slime;
    TraceResult floor = sweep(place, Vector3{-16, -16, -8}, Vector3{16, 16, crouch ? HidingHeight : 32},
                              place - Vector3{0, 0, 44}, FloorMask);
    return !floor.startSolid && floor.fraction != 1 && !(floor.contents & harmful);
}

// Floor all along the way, looked for every `step` units. Whoever is under water at both ends swims.
template <class Sweep>
bool HasFloorBetween(const Sweep& sweep, Vector3 from, Vector3 to, int32_t fromLiquid, int32_t toLiquid, bool crouch,
                     int32_t step) {
    bool startsUnder = fromLiquid == LiquidLevel::Under, endsUnder = toLiquid == LiquidLevel::Under;
    if (endsUnder && (startsUnder || from.z + 16 > to.z)) return true;
    Vector3 way = to - from;
    if (!HasFloor(sweep, from + way * 0.5f, crouch)) return false;
    float length = Length(way);
    if (static_cast<float>(step) > length) return true;
    way = way / length;
    length -= 16;
    for (float distance = 16; distance < length; distance += static_cast<float>(step)) {
        if (!HasFloor(sweep, from + way * distance, crouch)) return false;
    }
    return true;
}

} // namespace WalkTest
