#include "assets/map/MapFormat.h"
#include "assets/sounds/ThingSounds.h"
#include "entities/Entity.h"
#include "entities/GameState.h"
#include "entities/Kinds.h"
#include "foundation/GameMath.h"
#include "world/collision/CollisionWorld.h"
#include "world/collision/LetThrough.h"
#include "world/EntityWorld.h"
#include "world/physics/EntityPhysics.h"
#include "world/physics/Footprint.h"
#include "world/sound/LoopSound.h"
#include "world/sound/SoundSystem.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

// Movement of whatever flies, falls and bounces, and how crates settle on the ground and go over edges.

namespace {

constexpr int RepeatLimit = 8; // of a move within one step
constexpr float PropStepHeight = 8;

bool HasGravity(MoveKind kind) {
    return kind != MoveKind::Fly && kind != MoveKind::FlyMissile;
}

// How much of the speed into a surface comes back; 1: nothing.
float OverbounceOf(const Entity& entity) {
    constexpr float hardFall = -120;
    switch (entity.moveKind) {
    case MoveKind::HeavyBounce: return 2;
    case MoveKind::Bounce: return 1.5f;
    default: return entity.velocity.z > hardFall ? 1 : 1.3f;
    }
}

void ComeToRest(Entity& entity, Entity& ground) {
    entity.StandOn(ground);
    entity.velocity = {};
    entity.angularVelocity = {};
    if (entity.moveKind != MoveKind::Bounce) return;
    for (float* angle : {&entity.eulerAngles.x, &entity.eulerAngles.z}) // it lies flat, either side up
        *angle -= std::remainder(*angle, 180.0f);
}

void PlayLandingSound(Entity& entity) {
    switch (entity.kindId) {
    case Kinds::Barrel: Sound().Play(ThingSound::Topple, &entity); break;
    case Kinds::CrateSmall:
    case Kinds::Crate: Sound().Play(ThingSound::Break, &entity); break;
    default: break;
    }
}

// Keeps going on an upward slope: faster with each touch, and turned into its direction when nearly stuck. True when
// the step is to be made again at once.
bool SkidAlong(Entity& entity, const TraceResult& trace) {
    float slope = trace.plane.normal.z;
    if (slope <= 0) return false;
    entity.velocity += 0.07f * entity.velocity;
    entity.velocity.z += entity.gravityScale * EntityPhysics::Gravity * StepSeconds * slope;
    if (trace.fraction > 0.1f) return false;
    float pitch = entity.eulerAngles.x;
    entity.eulerAngles = GameMath::VectorToAngles(entity.velocity);
    entity.eulerAngles.x = pitch;
    entity.angularVelocity = {-300 * Length(entity.velocity) / EntityPhysics::Gravity, 0, 0};
    return true;
}

// Bodies that stand inside each other, as crates side by side do by a hair, don't stop each other, but everything else
// still does. One that is inside the map may rise out of it but not fall on through it.
TraceResult TraceFall(const Entity& entity, Vector3 start, Vector3 end, int32_t contentMask) {
    auto trace = [&] { return Collision().Sweep(entity, start, end, contentMask); };
    TraceResult result = trace();
    LetThrough neighbours;
    while (result.allSolid && result.entity != World().GetWorldEntity() && neighbours.Add(*result.entity))
        result = trace();
    if (!result.allSolid || end.z > start.z) return result;
    result.fraction = 0;
    result.endPosition = start;
    result.plane.normal = {0, 0, 1};
    return result;
}

void CarryFollowers(const Entity& leader) {
    for (Entity* follower = leader.team.next; follower; follower = follower->team.next) {
        follower->position = leader.position;
        Collision().LinkEntity(*follower);
    }
}

} // namespace

void EntityPhysics::RunToss(Entity& entity) {
    for (int repeats = 0;; ++repeats) {
        RunThink(entity);
        if (!entity.isActive || (entity.stateFlags & StateFlag::TeamFollower) || StaysOnGround(entity)) return;
        const bool skids = FlyOn(entity);
        if (!entity.isActive) return;
        if (!skids || repeats == RepeatLimit) break;
    }
    entity.liquid.kind = Collision().PointContents(entity.position);
    entity.liquid.level = (entity.liquid.kind & ContentFlag::Liquids) ? LiquidLevel::Feet : LiquidLevel::Dry;
    CarryFollowers(entity);
}

bool EntityPhysics::StaysOnGround(Entity& entity) {
    if (entity.velocity.z > 0 || (entity.standingOn && !entity.standingOn->isActive)) entity.standingOn = nullptr;
    if (!entity.standingOn || entity.moveKind == MoveKind::SpecialBounce) return false;
    if (entity.pushing.fitsGround) Settle(entity);
    return true;
}

// As far as a step takes it. True when it skids on and is to make its step again at once.
bool EntityPhysics::FlyOn(Entity& entity) {
    const bool skids = entity.moveKind == MoveKind::SpecialBounce;
    ClampVelocity(entity);
    if (HasGravity(entity.moveKind)) AddGravity(entity);
    entity.eulerAngles += entity.angularVelocity * StepSeconds;
    const Vector3 start = entity.position;
    const TraceResult trace = PushEntity(entity, entity.velocity * StepSeconds);
    if (!entity.isActive || trace.fraction == 1) return false;

    const float slope = trace.plane.normal.z;
    entity.velocity = ClipVelocity(entity.velocity, trace.plane.normal, OverbounceOf(entity));
    if (entity.moveKind == MoveKind::HeavyBounce) {
        entity.eulerAngles = GameMath::VectorToAngles(entity.velocity);
    } else if (skids) {
        return SkidAlong(entity, trace);
    } else if (slope > FloorSlope && (entity.velocity.z < 60 || entity.moveKind != MoveKind::Bounce)) {
        ComeToRest(entity, *trace.entity);
    } else if (slope > 0) { // it goes on down the slope, unless it is wedged in a cleft
        PushEntity(entity, entity.velocity * (StepSeconds * (1 - trace.fraction)));
        if (entity.isActive && Distance(entity.position, start) < 0.01f) ComeToRest(entity, *trace.entity);
    }
    return false;
}

// Moves the entity as far as it gets and lets it touch what it meets. What goes away at the touch no longer stops it.
TraceResult EntityPhysics::PushEntity(Entity& entity, Vector3 move) {
    Vector3 start = entity.position;
    int32_t mask = entity.contentMask ? entity.contentMask : ContentMask::Solid;
    TraceResult trace;
    for (int repeats = 0;; ++repeats) {
        trace = TraceFall(entity, start, start + move, mask);
        entity.position = trace.endPosition;
        Collision().LinkEntity(entity);
        if (trace.fraction == 1) break;
        TouchPair(entity, trace);
        if (trace.entity->isActive || !entity.isActive || repeats == RepeatLimit) break;
        entity.position = start;
        Collision().LinkEntity(entity);
    }
    if (entity.isActive) World().TouchTriggers(entity);
    return trace;
}

// A thrown crate has landed: from now on it stands and walks like other props.
void EntityPhysics::Settle(Entity& entity) {
    if (entity.pushing.tiltPending) PlayLandingSound(entity);
    entity.pushing.tiltPending = false;
    entity.moveKind = MoveKind::Step;
    AlignToGround(entity);
}

void EntityPhysics::AlignToGround(Entity& entity) {
    TraceResult ground = Collision().Trace(entity.position, entity.boundsMin, entity.boundsMax,
                                           entity.position - Vector3{0, 0, 32}, &entity, ContentMask::Walker);
    if (ground.fraction < 1) {
        constexpr double toDegrees = 180 / std::numbers::pi;
        Vector3 normal = ground.plane.normal;
        auto tilt = static_cast<float>(std::acos(std::clamp(normal.z, -1.0f, 1.0f)) * toDegrees);
        float heading = std::atan2(normal.y, normal.x);
        entity.eulerAngles.x = tilt * std::cos(heading);
        entity.eulerAngles.z = tilt * std::sin(heading);
    }

    Footprint middle(entity, 1 / 8.0f, PropStepHeight);
    if (middle.RestsOnSolid()) return;
    float groundHeight = middle.GroundHeight().value_or(middle.LowestGround());
    if (std::ranges::count(middle.CarriedCorners(groundHeight), false) > 0) FallOffEdge(entity, groundHeight);
}

void EntityPhysics::ThrowOffEdge(Entity& entity, Vector3 velocity) {
    SetLoopSound(entity, {});
    entity.pushing.tiltPending = true;
    entity.standingOn = nullptr;
    if (entity.pushing.isPull) return;
    entity.velocity = velocity;
    entity.moveKind = MoveKind::Toss;
}

// Toward the corners that nothing carries.
void EntityPhysics::FallOffEdge(Entity& entity, float groundHeight) {
    constexpr std::array<Vector3, 4> outward{{{-1, -1, 0}, {-1, 1, 0}, {1, -1, 0}, {1, 1, 0}}};
    auto carried = Footprint(entity, 1, PropStepHeight).CarriedCorners(groundHeight);
    Vector3 direction;
    for (size_t corner = 0; corner < outward.size(); ++corner) {
        if (!carried[corner]) direction += outward[corner];
    }
    ThrowOffEdge(entity, 140 * Normalized(direction) + Vector3{0, 0, 85});
}
