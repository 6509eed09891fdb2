/*
 * Turns a level's graph file into linked nodes and answers whether a body can walk a straight
 * line. Load reads the nodes, lets NavNodeSet work out the distances, then ties switches and lifts
 * to them, so the level's entities must exist by then. The tie is kept on both sides: the node
 * points at its device, and the device's routeState holds the node's index. RelinkNodes rebuilds
 * it once the entities have been replaced. The walk tests keep no state and sweep boxes through
 * the collision world.
 */
#include "world/navigation/NavigationGraph.h"

#include "engine/Resources.h"
#include "entities/Entity.h"
#include "entities/Kinds.h"
#include "entities/MapNames.h"
#include "entities/SaveRecords.h"
#include "foundation/ByteReader.h"
#include "foundation/Log.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntitySearch.h"
#include "world/EntityWorld.h"
#include "world/navigation/GraphFile.h"
#include "world/navigation/WalkTests.h"

#include <limits>
#include <string>

namespace {

TraceResult SweepBox(Vector3 from, Vector3 mins, Vector3 maxs, Vector3 to, int32_t mask) {
    return Collision().Trace(from, mins, maxs, to, nullptr, mask);
}

// The nearest of the entities looked at so far.
struct NearestEntity {
    Entity* entity = nullptr;
    float distance = std::numeric_limits<float>::infinity();

    void Offer(Entity& other, float otherDistance) {
        if (otherDistance >= distance) return;
        entity = &other;
        distance = otherDistance;
    }
};

// Nodes choose in their order, and a switch that already has one is passed over. What counts is
// the nearer of two opposite corners of the switch's box.
void LinkDevice(NavNode& node) {
    NearestEntity nearest;
    for (Entity* device : EntitiesOfKind(Kinds::WallSwitch)) {
        if (device->routeState.flags & RouteFlag::HasNode) continue;
        nearest.Offer(*device, Distance(node.position, device->position + device->boundsMin));
        nearest.Offer(*device, Distance(node.position, device->position + device->boundsMax));
    }
    // Without a free switch the distance is still infinite, so this also keeps the null entity
    // from being used.
    if (nearest.distance >= 256) return;
    node.device = nearest.entity;
    nearest.entity->routeState.flags |= RouteFlag::HasNode | RouteFlag::FixedNode;
    nearest.entity->routeState.node = node.index;
}

// Unlike a switch, a lift can serve several nodes: each keeps it as its device, while the lift's
// own routeState names the last one linked. Only the horizontal distance counts, since the lift
// may be at another height.
void LinkLift(NavNode& node) {
    NearestEntity nearest;
    for (Entity* lift : EntitiesOfKind(Kinds::Lift)) {
        Vector3 way = lift->Middle() - node.position;
        nearest.Offer(*lift, Length(Vector3{way.x, way.y, 0}));
    }
    if (!nearest.entity) return;
    nearest.entity->routeState.flags |= RouteFlag::HasNode; // whoever stands on its edge steps back to the node
    nearest.entity->routeState.node = node.index;
    node.device = nearest.entity;
}

} // namespace

std::unique_ptr<NavNodeSet> NavigationGraph::Load(std::string_view mapName) {
    if (mapName.starts_with(ShopMapPrefix)) return std::make_unique<NavNodeSet>();
    std::string path = "maps/graph/" + std::string(mapName) + ".bytes";
    auto file = engine::Resources::ReadFile(path);
    if (!file) return std::make_unique<NavNodeSet>();
    try {
        auto set = std::make_unique<NavNodeSet>(ReadNavGraph(*file));
        for (NavNode& node : set->nodes)
            LinkNodesToEntities(node);
        return set;
    } catch (const DamagedFile& error) {
        LogError("{}: {}", path, error.what());
        return std::make_unique<NavNodeSet>();
    }
}

void NavigationGraph::LinkNodesToEntities(NavNode& node) {
    if (node.flags & NavNodeFlag::Device) LinkDevice(node);
    else if (node.flags & NavNodeFlag::Lift) LinkLift(node);
}

void NavigationGraph::RelinkNodes() {
    barriers.Clear();
    if (!nodes) return;
    // LinkDevice passes over switches that carry HasNode, so a flag left from before would keep
    // them from getting a node.
    for (int32_t kind : {Kinds::WallSwitch, Kinds::Lift})
        for (Entity* entity : EntitiesOfKind(kind))
            entity->routeState.flags &= ~RouteFlag::HasNode;
    for (NavNode& node : nodes->nodes) {
        node.device = nullptr;
        node.busyUntil = 0;
        LinkNodesToEntities(node);
    }
}

WalkEnd::WalkEnd(const Entity& entity) : position(entity.position), liquidLevel(entity.liquid.level) {}

bool NavigationGraph::IsWayFree(Vector3 from, Vector3 to, int32_t hull, bool crouch) {
    WalkTest::Box box = WalkTest::HullBox(hull, crouch);
    // Only places are passed in, so an entity standing at the start is known by its position and
    // left out of a second sweep.
    TraceResult trace = SweepBox(from, box.mins, box.maxs, to, WalkTest::BodyMask);
    if (trace.entity->position == from)
        trace = Collision().Trace(from, box.mins, box.maxs, to, trace.entity, WalkTest::BodyMask);
    // Bumping into whatever stands exactly at the goal counts as having arrived.
    if (trace.entity->position == to) return true;
    return !trace.startSolid && !trace.allSolid && trace.fraction == 1;
}

bool NavigationGraph::HasFloorBetween(const WalkEnd& from, const WalkEnd& to, bool crouch, int32_t step) {
    // For 100 units and a step of 32 the floor is probed at the middle, then at 16, 48 and 80
    // units from the start.
    return WalkTest::HasFloorBetween(SweepBox, from.position, to.position, from.liquidLevel, to.liquidLevel, crouch,
                                     step);
}

bool NavigationGraph::CanWalkBetween(const WalkEnd& from, const WalkEnd& to, bool crouch, int32_t step) {
    return IsWayFree(from.position, to.position, NavHull::Body, crouch) && HasFloorBetween(from, to, crouch, step);
}

int32_t NavigationGraph::GetWalkTestStep(const Entity& entity) {
    if (entity.isPlayer) return 4;
    if (entity.IsActor()) return 32;
    return entity.dropItemName.empty() ? 4 : 16;
}

bool NavigationGraph::TraceStep(const Entity& mover, Vector3 place, const Entity* other) {
    TraceResult trace = Collision().Trace(mover.position, {-8, -8, 0}, {8, 8, 2}, place, &mover, WalkTest::BodyMask);
    return (other && trace.entity == other) || trace.fraction == 1;
}

// LoadNodeState reads the values by their position, so both must keep the same order; it doesn't
// read the second float.
void NavigationGraph::SaveNodeState(const RouteState& state, SaveRecordGroup& group) {
    group.AddRecord(
        {.id = SavedRecord::Route, .ints = {state.flags, state.node, state.nextNode}, .floats = {state.nodeTime, 0}});
}

void NavigationGraph::LoadNodeState(RouteState& state, const SaveRecordGroup& group) {
    const EntitySaveRecord& record = group.FindRecord(SavedRecord::Route);
    state.flags = record.Int(0);
    state.node = static_cast<int16_t>(record.Int(1));
    state.nextNode = static_cast<int16_t>(record.Int(2));
    state.nodeTime = record.Float(0);
}
