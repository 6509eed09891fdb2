/*
 * Finds out how a fallen body can lie on the floor around it and sets its position and angles to
 * match. FindBed goes through places and turns near the body, and TryBed rates each one: FloorAt
 * probes the floor under fifteen points, FitPlane lays a plane through those found, and what
 * doesn't fit adds to the misfit. BedOnFloor writes the bed with the least misfit into the body,
 * but doesn't link it. LiesForGood and LetFall tell and end the state in which such a body is left
 * lying.
 */
#include "world/physics/LyingBody.h"

#include "assets/map/MapFormat.h"
#include "entities/BodySize.h"
#include "entities/Entity.h"
#include "foundation/GameMath.h"
#include "world/collision/CollisionWorld.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <optional>
#include <vector>

namespace {

// Where a body touches the floor, from its middle.
constexpr float Lengthwise[] = {-36, -18, 0, 18, 36}, Across[] = {-12, 0, 12};

// How the floor under a body rises for each unit ahead and to the right, and how high it is under its middle.
struct Floor {
    float ahead = 0, right = 0;
    float height;

    float HeightAt(Vector3 place) const { return height + ahead * place.x + right * place.y; }
};

// One way to lie.
struct Bed {
    Vector3 middle;
    float yaw;
    Floor floor;
    float misfit; // all that it is off the floor, and moved
};

// None in a wall, nor beyond a ledge.
std::optional<float> FloorAt(const Entity& body, Vector3 place) {
    constexpr Vector3 headroom{0, 0, 32}, searched{0, 0, 128};
    constexpr float unevenness = 16;
    const Vector3 above = place + headroom;
    if (Collision().Trace(body.position + headroom, above, &body, ContentMask::Solid).fraction < 1) return {};
    const TraceResult floor = Collision().Trace(above, above - searched, &body, ContentMask::Solid);
    // The floor may differ more in height the further the place is from the middle: at 36 units
    // away, up to 52 above or below the bottom of the body.
    const float rise = floor.endPosition.z - (body.position.z + body.boundsMin.z);
    if (floor.startSolid || floor.fraction == 1 || std::abs(rise) > Distance(place, body.position) + unevenness)
        return {};
    return floor.endPosition.z;
}

// The plane that fits best to these places: ahead, to the right and up. None through those of one line.
std::optional<Floor> FitPlane(const std::vector<Vector3>& places) {
    if (places.empty()) return {};
    const Vector3 mean = std::accumulate(places.begin(), places.end(), Vector3{}) / static_cast<float>(places.size());
    Vector3 byAhead, byRight; // sums of products
    for (const Vector3 place : places) {
        const Vector3 offset = place - mean;
        byAhead += offset * offset.x;
        byRight += offset * offset.y;
    }
    // This is close to zero for a single place or for places in one line, which leave the plane
    // undecided; going on would divide by it.
    const float spread = byAhead.x * byRight.y - byAhead.y * byRight.x;
    if (spread < 1) return {};
    const float ahead = (byAhead.z * byRight.y - byRight.z * byAhead.y) / spread;
    const float right = (byRight.z * byAhead.x - byAhead.z * byAhead.y) / spread;
    // The plane goes through the mean of all places, which gives its height under the middle.
    return Floor{ahead, right, mean.z - ahead * mean.x - right * mean.y};
}

Bed TryBed(const Entity& body, Vector3 middle, float yaw) {
    constexpr float unsupported = 24, sinksIn = 3, edgeOfStep = 12, steepest = 0.9f;
    const Axes axes = GameMath::AnglesToAxes({0, yaw, 0});
    // The flat floor at the bottom of the body stays in use when no plane is found or when it
    // rises by more than 0.9 per unit, about 42 degrees.
    Bed bed{middle, yaw, {.height = body.position.z + body.boundsMin.z}, 0};
    std::vector<Vector3> places;
    for (const float ahead : Lengthwise) {
        for (const float right : Across) {
            const std::optional<float> floor = FloorAt(body, middle + axes.forward * ahead + axes.right * right);
            if (floor) places.emplace_back(ahead, right, *floor);
            else bed.misfit += unsupported;
        }
    }
    const std::optional<Floor> plane = FitPlane(places);
    if (plane && std::hypot(plane->ahead, plane->right) <= steepest) bed.floor = *plane;
    float highest = 0; // on stairs he lies on their edges
    // The plane is raised until no place stands out of it by more than 3, so one that is 10 above
    // it lifts it by 7. It is never lowered.
    for (const Vector3 place : places)
        highest = std::max(highest, place.z - bed.floor.HeightAt(place) - sinksIn);
    bed.floor.height += highest;
    // Gaps of up to 12 under the raised plane cost nothing. One of 20 adds 2 * (20 - 12) = 16, and
    // from 24 on it costs as much as a place without floor.
    for (const Vector3 place : places)
        bed.misfit += std::clamp(2 * (bed.floor.HeightAt(place) - place.z - edgeOfStep), 0.0f, unsupported);
    return bed;
}

Bed FindBed(const Entity& body) {
    constexpr float perUnit = 0.5f, perDegree = 0.25f; // of misfit, for sliding and for turning
    Bed best = TryBed(body, body.position, body.eulerAngles.y);
    for (const float way : {0.0f, 12.0f, 24.0f, 36.0f}) {
        for (const float turn : {0.0f, -20.0f, 20.0f, -45.0f, 45.0f}) {
            // Sliding 24 units and turning 20 degrees costs 12 + 5 = 17, so it is tried only while
            // the best misfit is above 17. A body that already lies without misfit therefore stays
            // as it is, and of equal beds the earlier one is kept.
            const float effort = way * perUnit + std::abs(turn) * perDegree;
            for (float toward = 0; toward < (way == 0 ? 1 : 360) && effort < best.misfit; toward += 45) {
                const Vector3 middle = body.position + GameMath::AnglesToAxes({0, toward, 0}).forward * way;
                if (!FloorAt(body, middle)) continue;
                Bed bed = TryBed(body, middle, body.eulerAngles.y + turn);
                bed.misfit += effort;
                if (bed.misfit < best.misfit) best = bed;
            }
        }
    }
    return best;
}

} // namespace

void BedOnFloor(Entity& body) {
    const Bed bed = FindBed(body);
    // The roll turns about the length of the body, which is already pitched, hence the cosine. A
    // floor rising by 0.5 ahead gives a pitch of about -27 degrees.
    const float pitch = std::atan(-bed.floor.ahead), roll = std::atan(-bed.floor.right * std::cos(pitch));
    body.position = {bed.middle.x, bed.middle.y, bed.floor.height - body.boundsMin.z};
    body.eulerAngles = {GameMath::RadToDeg(pitch), bed.yaw, GameMath::RadToDeg(roll)};
}

// CheckGround passes over such a body, and a pusher that carries it doesn't count it as stopped.
bool LiesForGood(const Entity& entity) {
    return entity.IsActor() && !entity.IsAlive() && entity.moveKind == MoveKind::None;
}

void LetFall(Entity& body) {
    // With this kind of move LiesForGood no longer holds, so CheckGround looks for ground under
    // the body again.
    body.moveKind = MoveKind::Step;
    body.boundsMin = BodyMins;
    body.boundsMax = {BodyMaxs.x, BodyMaxs.y, body.boundsMax.z};
    Collision().LinkEntity(body);
}
