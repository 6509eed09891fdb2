#include "assets/map/MapFormat.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/KindTable.h"
#include "foundation/GameMath.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntitySearch.h"
#include "world/EntityWorld.h"
#include "world/navigation/NavigationGraph.h"
#include "world/physics/EntityPhysics.h"
#include "world/physics/LyingBody.h"

#include <algorithm>

// Doors, lifts and platforms. Nothing in the map stops them; they carry what stands on them and shove or are blocked by
// what stands in their way. A team moves as one or not at all.

namespace {

bool CanBePushed(const Entity& entity) {
    if (entity.moveKind <= MoveKind::Stop) return false;
    if (entity.isPlayer) return entity.IsAlive() && entity.collisionKind != CollisionKind::None;
    return !entity.IsActor() || entity.IsAlive();
}

// The dead are never shoved, but they go along.
bool CanRide(const Entity& entity) {
    return CanBePushed(entity) || entity.IsActor();
}

// Directly, or on something that does.
bool StandsOn(const Entity& entity, const Entity& ground) {
    constexpr int highestStack = 16;
    const Entity* below = entity.standingOn;
    for (int i = 0; below && i < highestStack; ++i) {
        if (below == &ground) return true;
        below = below->standingOn;
    }
    return false;
}

bool Overlaps(const Entity& entity, Vector3 mins, Vector3 maxs) {
    Vector3 low = entity.absBoundsMin;
    Vector3 high = entity.absBoundsMax;
    return low.x < maxs.x && low.y < maxs.y && low.z < maxs.z && high.x > mins.x && high.y > mins.y && high.z > mins.z;
}

bool IsTooLargeFor(const Entity& pusher, const Entity& entity) {
    constexpr float large = 200;
    return pusher.StopsAtLargeThings() && !entity.IsActor() &&
           Distance(entity.absBoundsMin, entity.absBoundsMax) >= large;
}

TraceResult TestPlace(const Entity& entity, Vector3 place) {
    int32_t mask = entity.contentMask ? entity.contentMask : ContentMask::Solid;
    return Collision().Sweep(entity, place, place, mask);
}

bool IsStuck(const Entity& entity) {
    return TestPlace(entity, entity.position).startSolid;
}

// Whether a pusher simply moves on through what it can't get out of its way. A harmless one that came to stand around
// somebody leaves him there.
bool PassesThrough(const Entity& pusher, const Entity& entity) {
    if (IsPickup(entity.kindId) || (entity.IsActor() && !entity.IsAlive())) return true;
    if (entity.isPlayer || pusher.OpensByHand()) return false;
    Vector3 place = entity.position + pusher.velocity * StepSeconds;
    const Entity* inWay = TestPlace(entity, place).entity;
    return inWay == World().GetWorldEntity() || (inWay == &pusher && pusher.damage == 0);
}

// Far from the middle of a level positions are coarse: whoever leans on a wall of what carries him, also in a leap, may
// get a little further into it with each step. Then he stands a hair beside it.
bool GetsClear(Entity& carried, const Entity& pusher) {
    constexpr float hair = 1 / 32.0f;
    const bool turns = pusher.angularVelocity != ZeroVector;
    if (turns || TestPlace(carried, carried.position).entity != &pusher) return false;
    for (const Vector3 aside : {Vector3{hair, 0, 0}, Vector3{-hair, 0, 0}, Vector3{0, hair, 0}, Vector3{0, -hair, 0}}) {
        if (TestPlace(carried, carried.position + aside).startSolid) continue;
        carried.position += aside;
        Collision().LinkEntity(carried);
        return true;
    }
    return false;
}

// Characters who are moved about go and look for a better place.
void SendWalking(Character& actor) {
    if (actor.walk.target || !actor.IsAlive()) return;
    if (const NavNode* node = Navigation().FindNearestNode(actor, true)) actor.WalkTo(node->position);
}

} // namespace

void EntityPhysics::RunPusher(Entity& leader) {
    if (leader.stateFlags & StateFlag::TeamFollower) return;
    team.clear();
    for (Entity* member = &leader; member; member = member->team.next)
        team.push_back(member);

    pushed.Begin();
    obstacle = nullptr;
    auto stopped = std::ranges::find_if(team, [this](Entity* member) {
        bool moves = !Identical(member->velocity, ZeroVector) || !Identical(member->angularVelocity, ZeroVector);
        return moves && !PushTeam(*member, member->velocity * StepSeconds, member->angularVelocity * StepSeconds);
    });
    if (stopped == team.end()) {
        pushed.Commit();
        for (Entity* member : team) {
            if (member->isActive) RunThink(*member);
        }
    } else {
        pushed.RollBack();
        for (Entity* member : team) {
            if (member->thinkDueTime > 0) member->thinkDueTime += StepSeconds;
        }
        (*stopped)->Blocked(obstacle);
    }
    if (leader.isActive) leader.BringAlong();
}

// Moves one pusher with all that it carries or shoves. False when `obstacle` stops it; the caller then undoes the moves
// of the whole team.
bool EntityPhysics::PushTeam(Entity& pusher, Vector3 move, Vector3 turn) {
    Vector3 mins = pusher.absBoundsMin + move;
    Vector3 maxs = pusher.absBoundsMax + move;
    Vector3 pivot = pusher.position;
    Axes back = GameMath::AnglesToAxes(-turn);
    auto carry = [&](Entity& entity) {
        Vector3 offset = entity.position - pivot;
        Vector3 turned{Dot(offset, back.forward), -Dot(offset, back.right), Dot(offset, back.up)};
        if (Character* actor = entity.AsActor()) SendWalking(*actor);
        pushed.Carry(entity, move + (turned - offset), pusher);
    };

    // All riders go along at once, else those in a stack would stand in each other's way.
    FindRiders(pusher);
    pushed.MovePusher(pusher, move, turn);
    for (const Rider& rider : riders) {
        if (IsTooLargeFor(pusher, *rider.entity)) return StopAt(*rider.entity);
        carry(*rider.entity);
    }
    if (!SettleRiders(pusher)) return false;

    for (Entity* entity : ActiveEntities(EntityTable::PlayerSlot)) {
        if (entity == &pusher || !CanBePushed(*entity) || StandsOn(*entity, pusher)) continue;
        if (!Overlaps(*entity, mins, maxs) || !IsStuck(*entity)) continue;
        if (IsTooLargeFor(pusher, *entity)) return StopAt(*entity);
        if (pusher.moveKind == MoveKind::Push) {
            carry(*entity);
            entity->standingOn = nullptr; // it may have been shoved off an edge
            if (!IsStuck(*entity) || GetsClear(*entity, pusher)) continue;
            pushed.TakeBack(*entity);
        }
        const bool isHeldByAnother = TestPlace(*entity, entity->position).entity != &pusher;
        if (isHeldByAnother && !entity->isPlayer) continue;
        if (!PassesThrough(pusher, *entity)) return StopAt(*entity);
    }
    return true;
}

bool EntityPhysics::StopAt(Entity& entity) {
    obstacle = &entity;
    return false;
}

void EntityPhysics::FindRiders(const Entity& pusher) {
    riders.clear();
    for (Entity* entity : ActiveEntities(EntityTable::PlayerSlot)) {
        if (entity == &pusher || !CanRide(*entity) || !StandsOn(*entity, pusher)) continue;
        bool isHeld = entity->standingOnLinkCount == entity->standingOn->linkCount;
        riders.push_back({entity, isHeld});
    }
}

// Riders that run into something stay behind, if there is still room for them where they were. Each that does may stop
// the next one.
bool EntityPhysics::SettleRiders(const Entity& pusher) {
    auto isStopped = [this](const Rider& rider) {
        if (LiesForGood(*rider.entity)) return false; // its box is far larger than what one sees of it
        TraceResult place = TestPlace(*rider.entity, rider.entity->position);
        // Others who ride along are as close as they were before.
        return place.startSolid && std::ranges::find(riders, place.entity, &Rider::entity) == riders.end();
    };
    for (auto rider = std::ranges::find_if(riders, isStopped); rider != riders.end();
         rider = std::ranges::find_if(riders, isStopped)) {
        Entity& entity = *rider->entity;
        if (GetsClear(entity, pusher)) continue;
        Entity* const inWay = TestPlace(entity, entity.position).entity;
        pushed.TakeBack(entity);
        riders.erase(rider);
        if (!IsStuck(entity) || PassesThrough(pusher, entity)) continue;
        return StopAt(inWay->IsActor() && inWay->IsAlive() ? *inWay : entity); // he is run over, not who rides
    }
    // The ground has been linked anew with each move, which would otherwise mean that it is gone from under them.
    for (const Rider& rider : riders) {
        if (rider.isHeld) rider.entity->standingOnLinkCount = rider.entity->standingOn->linkCount;
    }
    return true;
}
