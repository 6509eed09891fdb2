#include "assets/map/MapFormat.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "entities/Sides.h"
#include "foundation/GameMath.h"
#include "foundation/RandomNumbers.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityWorld.h"
#include "world/navigation/NavigationGraph.h"
#include "world/physics/EntityMovement.h"
#include "world/physics/EntityPhysics.h"
#include "world/Senses.h"

#include <algorithm>
#include <array>
#include <optional>
#include <span>

// Movement of what stands on its own: characters, creatures and crates under gravity. Walking is EntityMovement's;
// here they fall, are knocked about and climb.

namespace {

constexpr float OffWall = 4;               // a speed
constexpr float LowFriction = 100;         // slower things lose speed as if they were this fast
constexpr float LiftOverEdge = 6.6666667f; // helps over the edge of a slope

bool IsBody(const Entity& entity) {
    return entity.IsActor() || entity.isPlayer;
}

// The part of a speed that is left after one step of friction.
float AfterFriction(float speed, float friction) {
    float drop = StepSeconds * std::max(speed, LowFriction) * friction;
    return std::max(speed - drop, 0.0f) / speed;
}

Vector3 ForwardOf(const Entity& entity) {
    return GameMath::AnglesToAxes(entity.eulerAngles).forward;
}

void StartLandingMove(Character& character) {
    if (int32_t move = character.roleMoves[MoveRole::JumpLand]) character.SetMove(move);
}

// The velocity along all the planes met since the last progress: clipped by one of them so that it enters none of the
// others, or along the edge between two. None in a corner.
std::optional<Vector3> SlideAlong(std::span<const Vector3> planes, Vector3 velocity, Vector3 current, bool flies) {
    for (Vector3 plane : planes) {
        Vector3 clipped = EntityPhysics::ClipVelocity(velocity, plane, 1);
        bool entersOther =
            std::ranges::any_of(planes, [&](Vector3 other) { return !(other == plane) && Dot(clipped, other) < 0; });
        if (entersOther) continue;
        constexpr float rising = 60;
        if (clipped.z > rising && !flies) clipped.z += LiftOverEdge;
        return clipped;
    }
    if (planes.size() != 2) return std::nullopt;
    Vector3 edge = Cross(planes[0], planes[1]);
    return edge * Dot(edge, current);
}

} // namespace

void EntityPhysics::RunStep(Entity& entity) {
    if (entity.pushing.fitsGround) AlignToGround(entity);
    if (!entity.standingOn) CheckGround(entity);
    bool onGround = entity.standingOn != nullptr;
    // Characters keep this time themselves, with their thinks.
    if (onGround && !entity.IsActor()) entity.lastGroundedTime = Level().levelTime;

    ClampVelocity(entity);
    if (!Identical(entity.angularVelocity, ZeroVector)) AngularFriction(entity);
    ApplyStepForces(entity, onGround);
    if (Identical(entity.velocity, ZeroVector)) {
        RunThink(entity);
        return;
    }

    bool stopsAtClips = entity.IsActor() || (entity.stateFlags & StateFlag::SmallAnimal);
    Vector3 oldPosition = entity.position;
    Vector3 oldVelocity = entity.velocity;
    SlideResult result = SlideMove(entity, StepSeconds, stopsAtClips ? ContentMask::Walker : ContentMask::Solid);
    if (!entity.isActive) return;
    // Who comes down on a slope keeps his feet, or he would skid to its end.
    if (entity.standingOn && entity.velocity.z < 0 && entity.IsActor() && entity.IsAlive()) entity.velocity = {};
    if (!entity.standingOn || (entity.stateFlags & StateFlag::Flying))
        CorrectAirborne(entity, result, oldPosition, oldVelocity);
    Collision().LinkEntity(entity);
    World().TouchTriggers(entity);
    if (entity.isActive) RunThink(entity);
}

// Gravity, the resistance of water and the friction of a body that slides on an edge.
void EntityPhysics::ApplyStepForces(Entity& entity, bool onGround) {
    bool flies = entity.stateFlags & StateFlag::Flying;
    bool swims = entity.stateFlags & StateFlag::Swimming;
    Vector3& velocity = entity.velocity;
    if (!onGround && !flies && !(swims && entity.liquid.level == LiquidLevel::Under)) AddGravity(entity);
    if (swims && velocity.z != 0)
        velocity.z *= AfterFriction(std::fabs(velocity.z), static_cast<float>(entity.liquid.level));

    float speed = Length(Vector2(velocity));
    if (speed == 0 || !(onGround || flies || swims)) return;
    // Characters stop by themselves; a creature that a blow throws back would slide on for ever.
    const bool isCreature = !entity.IsActor() && (entity.stateFlags & StateFlag::SmallAnimal);
    const bool slides = isCreature ? onGround : !entity.IsAlive() && !IsBottomSupported(entity);
    if (!slides) return;
    constexpr float groundFriction = 6;
    float share = AfterFriction(speed, groundFriction);
    velocity.x *= share;
    velocity.y *= share;
}

// Moves the box by its velocity and slides it along what it meets, in at most four sweeps.
EntityPhysics::SlideResult EntityPhysics::SlideMove(Entity& entity, float time, int32_t contentMask) {
    std::array<Vector3, 4> planes; // met since the last progress
    size_t planeCount = 0;
    const Vector3 startVelocity = entity.velocity;
    Vector3 baseVelocity = startVelocity; // at the last progress
    entity.standingOn = nullptr;

    for (size_t sweep = 0; sweep < planes.size(); ++sweep) {
        TraceResult trace = Collision().Trace(entity.position, entity.boundsMin, entity.boundsMax,
                                              entity.position + entity.velocity * time, &entity, contentMask);
        if (trace.allSolid) {
            entity.velocity = {};
            return SlideResult::Blocked;
        }
        Entity& other = *trace.entity;
        if (IsBody(other)) return MeetBody(entity, other);
        if (trace.fraction > 0) {
            entity.position = trace.endPosition;
            baseVelocity = entity.velocity;
            planeCount = 0;
        }
        if (trace.fraction == 1) return SlideResult::Free;
        if (trace.plane.normal.z > FloorSlope && other.collisionKind == CollisionKind::Brush) entity.StandOn(other);
        TouchPair(entity, trace);
        if (!entity.isActive) return SlideResult::Blocked;

        time -= time * trace.fraction;
        // Exactly along a slanted wall each sweep can meet it anew, and he would hang there.
        if (planeCount > 0 && planes[planeCount - 1] == trace.plane.normal) {
            entity.velocity += trace.plane.normal * OffWall;
            continue;
        }
        planes[planeCount++] = trace.plane.normal;
        auto velocity = SlideAlong({planes.data(), planeCount}, baseVelocity, entity.velocity,
                                   entity.stateFlags & StateFlag::Flying);
        bool turnsBack = !velocity || Dot(*velocity, startVelocity) <= 0;
        entity.velocity = turnsBack ? Vector3{} : *velocity;
        if (turnsBack) return SlideResult::Blocked;
    }
    return SlideResult::Blocked;
}

// Nobody slides along a character or comes to stand on one.
EntityPhysics::SlideResult EntityPhysics::MeetBody(Entity& entity, const Entity& other) {
    if (entity.stateFlags & StateFlag::Flying) {
        entity.velocity = 32 * ForwardOf(entity);
        entity.velocity.z = 0;
        entity.stateFlags &= ~StateFlag::Flying;
        if (Character* character = entity.AsCharacter()) StartLandingMove(*character);
        return SlideResult::Blocked;
    }
    if (entity.position.z > other.position.z + other.boundsMax.z) {
        float x = std::copysign(128 * Random().RandomUnit(), entity.position.x - other.position.x);
        float y = std::copysign(128 * Random().RandomUnit(), entity.position.y - other.position.y);
        entity.velocity = {x, y, 220};
        entity.routeState.nextNode = 0; // or it would be steered back to where the other stands
        return SlideResult::ThrownOff;
    }
    entity.velocity = {};
    return SlideResult::Blocked;
}

// What keeps bodies in the air from hanging there, and takes characters to the next node of their route.
void EntityPhysics::CorrectAirborne(Entity& entity, SlideResult result, Vector3 oldPosition, Vector3 oldVelocity) {
    constexpr float patience = 2;
    float now = Level().levelTime;
    if (Distance(oldPosition, entity.position) < 1 && !entity.standingOn && now - patience > entity.lastGroundedTime) {
        float x = 300 * Random().RandomSigned();
        float y = 300 * Random().RandomSigned();
        entity.velocity = {x, y, std::max(entity.velocity.z, -200.0f) + 350 * Random().RandomUnit()};
        entity.routeState.nextNode = 0;
        entity.stateFlags &= ~StateFlag::Flying; // it was climbing to that node
        entity.lastGroundedTime = now;
    } else if (entity.velocity.z > 80 && result != SlideResult::ThrownOff) { // keeps its way, but gains no height by it
        entity.velocity = {oldVelocity.x, oldVelocity.y, std::min(entity.velocity.z, oldVelocity.z + LiftOverEdge)};
    }
    if (entity.routeState.nextNode == 0) return;
    const NavNode* node = Navigation().NextNodeOf(entity);
    if (entity.stateFlags & StateFlag::Flying) {
        if (Character* character = entity.AsCharacter()) ClimbToNode(*character, node);
    } else if (node && result == SlideResult::Free) {
        SteerToNode(entity, *node);
    }
}

// Turns a jump or fall toward the node when it leads past it.
void EntityPhysics::SteerToNode(Entity& entity, const NavNode& node) {
    Vector3 offset = node.position - entity.position;
    offset.z = 0;
    float distance = Length(offset);
    if (distance <= 16) return;
    Vector3 direction = offset / distance;
    Vector3 heading = entity.velocity;
    float speed = GameMath::NormalizeInPlace(heading);
    if (Dot(heading, direction) >= 0.8) return;

    Vector3 above{node.position.x, node.position.y, entity.position.z};
    if (distance < 40 && IsBoxFree(above, entity.boundsMin, entity.boundsMax, &entity, ContentMask::Walker)) {
        entity.position = above;
        entity.velocity = {0, 0, entity.velocity.z};
    } else if (entity.position.z - 64 > node.position.z) {
        entity.velocity = {direction.x * speed, direction.y * speed, entity.velocity.z};
    }
}

// A character flies while its next node lies above it. It hops onto the node from above, or gives up when it can't.
void EntityPhysics::ClimbToNode(Character& character, const NavNode* node) {
    if (!node) {
        character.stateFlags &= ~StateFlag::Flying;
        return;
    }
    if (character.voice.set == VoiceSet::None) return GiveUpClimb(character);

    Vector3 forward = ForwardOf(character);
    if (character.position.z > node->position.z) {
        forward.z = 0;
        character.velocity = 96 * Normalized(forward) + Vector3{0, 0, 200};
        character.stateFlags &= ~StateFlag::Flying;
        character.routeState.nextNode = 0;
        character.routeState.node = -1;
        StartLandingMove(character);
        return;
    }
    character.velocity = {node->position.x - character.position.x, node->position.y - character.position.y, 120};
    TraceResult above = Collision().Trace(character.position, character.boundsMin, character.boundsMax,
                                          character.position + Vector3{0, 0, 128}, &character, ContentMask::Walker);
    if (above.fraction < 1 && above.entity->IsActor()) return GiveUpClimb(character);
    if (character.position.z > node->position.z - 48) {
        StartLandingMove(character);
        character.velocity += 64 * forward;
    }
}

void EntityPhysics::GiveUpClimb(Character& character) {
    character.velocity = -64 * ForwardOf(character);
    character.stateFlags &= ~StateFlag::Flying;
    character.routeState.nextNode = 0;
    const auto& moves = character.roleMoves;
    if (int32_t move = moves[MoveRole::JumpLand] ? moves[MoveRole::JumpLand] : moves[MoveRole::Airborne])
        character.SetMove(move);
}
