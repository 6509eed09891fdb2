#include "assets/map/MapFormat.h"
#include "entities/BodySize.h"
#include "entities/Character.h"
#include "player/PlayerMove.h"
#include "world/collision/CollisionWorld.h"
#include "world/collision/LetThrough.h"
#include "world/EntityWorld.h"
#include "world/physics/EntityPhysics.h"

#include <algorithm>
#include <array>

namespace {

constexpr float Overbounce = 1.01f;
constexpr int SweepLimit = 4;

// The planes that the box has met since it last moved.
struct ClipPlanes {
    std::array<Vector3, SweepLimit> normals;
    int count = 0;

    // Takes from the velocity what points into the planes, one after the other, until it leads away from all the
    // others. False when it never does.
    bool Clip(Vector3& velocity) const {
        for (int i = 0; i < count; ++i) {
            velocity = EntityPhysics::ClipVelocity(velocity, normals[i], Overbounce);
            if (LeadsAway(velocity, i)) return true;
        }
        return false;
    }

    bool Has(Vector3 normal) const {
        constexpr float same = 0.999f;
        return std::any_of(normals.begin(), normals.begin() + count,
                           [&](Vector3 met) { return Dot(met, normal) > same; });
    }

    // Between two planes only their common edge is left, among more of them nothing.
    Vector3 AlongEdge(Vector3 velocity) const {
        if (count != 2) return {};
        Vector3 edge = Cross(normals[0], normals[1]);
        return edge * Dot(edge, velocity);
    }

private:
    bool LeadsAway(Vector3 velocity, int clipped) const {
        for (int i = 0; i < count; ++i) {
            if (i != clipped && Dot(velocity, normals[i]) < 0) return false;
        }
        return true;
    }
};

} // namespace

TraceResult PlayerMove::TraceBox(Vector3 start, Vector3 end) const {
    const int32_t mask = player->IsAlive() ? ContentMask::Player : ContentMask::DeadPlayer;
    auto trace = [&](Vector3 to, float skin) {
        const Vector3 inner{skin, skin, skin};
        return world.Trace(start, moving->mins + inner, moving->maxs - inner, to, player, mask);
    };
    TraceResult result = trace(end, 0);
    if (!result.allSolid || Identical(start, end)) return result;

    // Crates and doors may have been shoved into him: he gets out through them. He moves along what only touches him,
    // as the floor or a wheel that has turned up to him.
    constexpr float depth = 0.1f;
    LetThrough things;
    while (result.allSolid) {
        const TraceResult inside = trace(end, depth);
        if (!inside.allSolid) return inside;
        if (inside.entity == World().GetWorldEntity() || !things.Add(*inside.entity)) break;
        result = trace(end, 0);
    }
    return result;
}

void PlayerMove::RecordTouch(Entity* entity) {
    if (entity && moving->touchCount < PlayerCommandState::TouchLimit) moving->touched[moving->touchCount++] = entity;
}

void PlayerMove::SlideMove() {
    const Vector3 primal = locals.velocity, start = locals.origin;
    ClipPlanes planes;
    float timeLeft = locals.deltaTime;
    for (int sweep = 0; sweep < SweepLimit; ++sweep) {
        TraceResult trace = TraceBox(locals.origin, locals.origin + timeLeft * locals.velocity);
        if (trace.allSolid) {
            locals.velocity.z = 0;
            return;
        }
        if (trace.fraction > 0) {
            locals.origin = trace.endPosition;
            planes.count = 0;
        }
        if (trace.fraction == 1) break;
        RecordTouch(trace.entity);
        timeLeft -= timeLeft * trace.fraction;
        if (planes.Has(trace.plane.normal)) { // a rounded velocity still led into it: that is no edge
            locals.velocity += trace.plane.normal;
            continue;
        }
        planes.normals[planes.count++] = trace.plane.normal;

        if (!planes.Clip(locals.velocity)) locals.velocity = planes.AlongEdge(locals.velocity);
        if (Dot(locals.velocity, primal) <= 0) {
            locals.velocity = {};
            break;
        }
    }
    // Whoever hangs somewhere doesn't fall faster and faster there, or he would be dead once he comes free.
    const bool hangs = primal.z < 0 && Identical(locals.origin, start);
    if (hangs) locals.velocity = {};
    // A landing, a leap out of the water or a teleport lasts, whatever else is in the way.
    else if (moving->state.timer != 0) locals.velocity = primal;
}

void PlayerMove::StepSlideMove() {
    Vector3 startOrigin = locals.origin, startVelocity = locals.velocity;
    SlideMove();
    Vector3 downOrigin = locals.origin, downVelocity = locals.velocity;

    constexpr Vector3 step{0, 0, PlayerStep};
    Vector3 raised = startOrigin + step;
    if (TraceBox(raised, raised).allSolid) return;
    locals.origin = raised;
    locals.velocity = startVelocity;
    SlideMove();
    TraceResult floor = TraceBox(locals.origin, locals.origin - step);
    if (!floor.allSolid) locals.origin = floor.endPosition;

    float downDistance = SqrLength(Vector2(downOrigin - startOrigin));
    float raisedDistance = SqrLength(Vector2(locals.origin - startOrigin));
    if (downDistance > raisedDistance || floor.plane.normal.z < FloorSlope) {
        locals.origin = downOrigin;
        locals.velocity = downVelocity;
    } else {
        locals.velocity.z = downVelocity.z; // stairs don't launch the player
    }
}

// Whoever is stopped by something that only his shoulder meets, the end of a rail or the frame of a door, gets past it.
void PlayerMove::SlipPastCorner(Vector3 way, float speed) {
    constexpr int contacts = 2; // along a wall he meets the wall, too
    way.z = 0;
    if (!IsNewSlip(way)) return;
    for (int i = 0; i < contacts; ++i) {
        const TraceResult stop = TraceBox(locals.origin, locals.origin + way);
        if (stop.fraction == 1 || stop.startSolid || stop.entity->IsActor()) return;
        const Vector3 ahead = -Normalized(Vector3{stop.plane.normal.x, stop.plane.normal.y, 0});
        if (const Vector3 aside = FindWayPast(ahead); !Identical(aside, {})) {
            slips.push_back(locals.origin);
            locals.velocity = aside * speed;
            StepSlideMove();
            locals.velocity = ahead * speed;
            return;
        }
        way = EntityPhysics::ClipVelocity(way, -ahead, Overbounce);
    }
}

// In a corner between two things he would go to and fro, past the one and back from the other.
bool PlayerMove::IsNewSlip(Vector3 way) {
    constexpr float sameWay = 0.99f, samePlace = 1.5f;
    if (Dot(Normalized(way), slipWay) < sameWay) {
        slipWay = Normalized(way);
        slips.clear();
    }
    return std::ranges::none_of(slips, [&](Vector3 place) { return Distance(place, locals.origin) < samePlace; });
}

// To which side of what is right ahead a short step leads to a place from where he can go on; none if there is none.
Vector3 PlayerMove::FindWayPast(Vector3 ahead) {
    constexpr float stride = 4, farthest = 12;
    for (float distance = stride; distance <= farthest; distance += stride) {
        for (const Vector3 aside : {Vector3{-ahead.y, ahead.x, 0}, Vector3{ahead.y, -ahead.x, 0}}) {
            const Vector3 beside = locals.origin + aside * distance;
            const bool isThere = TraceBox(locals.origin, beside).fraction == 1;
            if (isThere && TraceBox(beside, beside - Vector3{0, 0, PlayerStep}).fraction < 1 && GoesOn(beside, ahead))
                return aside;
        }
    }
    return {};
}

bool PlayerMove::GoesOn(Vector3 from, Vector3 ahead) {
    constexpr float reach = 16;
    const PlayerMoveLocals before = locals;
    const int32_t touchCount = moving->touchCount;
    locals.origin = from;
    locals.velocity = ahead * (reach / locals.deltaTime);
    StepSlideMove();
    const float gained = Dot(locals.origin - from, ahead);
    locals = before;
    moving->touchCount = touchCount;
    return gained > reach - 1;
}
