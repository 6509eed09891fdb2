/*
 * Finds the lifts that go straight up and down between two stops, with a place to stand on the
 * platform and places beside it at each stop. ExamineLift moves a lift to both stops in turn and
 * probes around it with FindFloor and CanWalk. FindLifts puts it back afterwards but leaves it
 * unlinked, so the level is explored as if it were away.
 */
#include "wayfinder/NavLifts.h"

#include "entities/BodySize.h"
#include "entities/Entity.h"
#include "entities/Kinds.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntitySearch.h"

#include <algorithm>
#include <cmath>
#include <optional>

namespace {

// Where the lift's points make it wait.
std::vector<Vector3> StopsOf(const Entity& lift) {
    std::vector<const Entity*> visited;
    std::vector<Vector3> stops;
    const Entity* point = World().FindByLabel(lift.labels.target);
    // The points usually form a ring, so the walk ends at the first one that it has seen.
    while (point && std::ranges::find(visited, point) == visited.end()) {
        visited.push_back(point);
        // A point marks where the lowest corner of the lift goes, not its origin. With a
        // boundsMin.x of -32, a point at 100 puts the origin at 132.
        if (point->waitTime != 0) stops.push_back(point->position - lift.boundsMin);
        point = World().FindByLabel(point->labels.target);
    }
    return stops;
}

// It runs by itself, or has a switch.
bool CanBeCalled(const Entity& lift) {
    if (lift.label.empty()) return true;
    for (const Entity* activator : EntitiesTargeting(lift.label))
        if (activator->kindId == Kinds::WallSwitch || activator->kindId == Kinds::Relay) return true;
    return false;
}

// A cabin has a roof, so it is looked for from below.
std::optional<NavSpot> FindPlatform(const Entity& lift) {
    constexpr float rise = 8;
    Vector3 place = (lift.absBoundsMin + lift.absBoundsMax) * 0.5f;
    // Feet are tried from the bottom of the lift upward in steps of 8. The first floor that has
    // room wins, which is the cabin's and not its roof.
    for (float foot = lift.absBoundsMin.z; foot < lift.absBoundsMax.z + rise; foot += rise) {
        place.z = foot + NavSpot::Height;
        if (std::optional<Vector3> floor = FindFloor(place, false)) return NavSpot{.position = *floor};
    }
    return {};
}

std::vector<NavSpot> FindLandings(const Entity& lift, const NavSpot& platform) {
    constexpr float besideIt = 24;
    const Vector3 half = (lift.absBoundsMax - lift.absBoundsMin) * 0.5f;
    std::vector<NavSpot> landings;
    for (Vector3 way : {Vector3{1, 0, 0}, {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}}) {
        const Vector3 edge = way * (std::fabs(Dot(way, half)) + besideIt);
        // Runs along the side that `way` faces: for a way along x it is half the depth in y.
        const Vector3 along{way.y * half.x, way.x * half.y, 0};
        for (float part : {0.0f, 0.3f, -0.3f, 0.6f, -0.6f}) {
            std::optional<Vector3> floor =
                FindFloor(platform.position + edge + along * part + Vector3{0, 0, PlayerStep}, false);
            if (!floor) continue;
            const NavSpot landing{.position = *floor};
            if (!CanWalk(platform, landing) || !CanWalk(landing, platform)) continue;
            landings.push_back(landing);
            // One landing for each side is enough, and the middle of the side is tried first.
            break;
        }
    }
    return landings;
}

std::optional<NavLift> ExamineLift(Entity& lift) {
    constexpr float straight = 1;
    const std::vector<Vector3> places = StopsOf(lift);
    if (places.size() != 2 || !CanBeCalled(lift)) return {};
    const Vector3 way = places[1] - places[0];
    if (std::fabs(way.x) > straight || std::fabs(way.y) > straight) return {};
    NavLift found;
    for (size_t i = 0; i < places.size(); ++i) {
        lift.position = places[i];
        // The bounds and the traces below must meet the lift at this stop.
        Collision().LinkEntity(lift);
        const std::optional<NavSpot> platform = FindPlatform(lift);
        if (!platform) return {};
        found.stops[i] = {*platform, FindLandings(lift, *platform)};
        if (found.stops[i].landings.empty()) return {};
    }
    const float rise = found.stops[1].platform.position.z - found.stops[0].platform.position.z;
    if (std::fabs(rise) <= PlayerStep) return {}; // a gate, which leaves the same floor free
    // From the lower stop's bottom to the higher stop's top: a lift 16 high with stops at 0 and
    // 128 takes the heights from 0 to 144.
    found.shaftMins = lift.boundsMin + Vector3{places[0].x, places[0].y, std::min(places[0].z, places[1].z)};
    found.shaftMaxs = lift.boundsMax + Vector3{places[0].x, places[0].y, std::max(places[0].z, places[1].z)};
    return found;
}

} // namespace

std::vector<NavLift> FindLifts() {
    std::vector<NavLift> lifts;
    for (Entity* lift : EntitiesOfKind(Kinds::Lift)) {
        const Vector3 place = lift->position;
        if (std::optional<NavLift> found = ExamineLift(*lift)) lifts.push_back(std::move(*found));
        // ExamineLift may give up at either stop and leave the lift there, linked, so it is
        // cleared away here in any case.
        Collision().UnlinkEntity(*lift);
        lift->position = place;
    }
    return lifts;
}
