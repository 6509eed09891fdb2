#pragma once

#include "foundation/Service.h"
#include "world/navigation/Barriers.h"
#include "world/navigation/NavNodeSet.h"
#include "world/navigation/WalkTests.h"

#include <memory>
#include <optional>
#include <span>
#include <string_view>

class Character;
class Entity;
struct RouteState;
struct SaveRecordGroup;

enum class RouteResult : int32_t {
    None = 0,   // no way leads there
    Graph = 1,  // head for the node that the answer names
    Direct = 2, // walk straight at it
};

// Where a walk begins or ends. Whoever is under water at both ends swims; a bare place is dry.
struct WalkEnd {
    WalkEnd(Vector3 place, int32_t liquidLevel = LiquidLevel::Dry) : position(place), liquidLevel(liquidLevel) {}
    WalkEnd(const NavNode& node) : position(node.position), liquidLevel(node.liquidLevel) {}
    WalkEnd(const Entity& entity);

    Vector3 position;
    int32_t liquidLevel;
};

namespace RouteFlag {
inline constexpr int32_t FixedNode = 0x1; // the entity's node never changes
inline constexpr int32_t HasNode = 0x2;   // a switch or lift that a node is for
} // namespace RouteFlag

// Finds ways through the current level: for characters that want to reach, follow or avoid somebody. Without nodes
// every search finds nothing.
class NavigationGraph {
public:
    // Empty for maps without navigation.
    std::unique_ptr<NavNodeSet> Load(std::string_view mapName);
    void SetNodes(NavNodeSet* newNodes) {
        nodes = newNodes;
        barriers.Clear();
    }
    NavNodeSet* GetNodes() const { return nodes; }
    // After the entities of a save have taken the place of those the nodes knew.
    void RelinkNodes();

    // --- Walk tests, in a straight line
    // Nothing is in the way of the hull, a NavHull.
    static bool IsWayFree(Vector3 from, Vector3 to, int32_t hull, bool crouch);
    // There is floor all along, looked for every `step` units.
    static bool HasFloorBetween(const WalkEnd& from, const WalkEnd& to, bool crouch, int32_t step);
    // Both of it, for a body.
    static bool CanWalkBetween(const WalkEnd& from, const WalkEnd& to, bool crouch, int32_t step);
    static int32_t GetWalkTestStep(const Entity& entity);
    // A thin box gets from the mover to the place, or only `other` is in its way.
    static bool TraceStep(const Entity& mover, Vector3 place, const Entity* other);

    // --- Routes. Without a way the hop's distance stays as it was.
    // A fresh search doesn't trust the node that the entity was near last.
    NavNode* FindNearestNode(Entity& entity, bool freshSearch = false);
    // Where the entity's route leads next, none when it has no route.
    const NavNode* NextNodeOf(const Entity& entity) const;
    // `start` is the node the mover is at, if the caller knows.
    RouteResult RouteToEntity(Entity& mover, Entity& target, NavNextHop& hop, const NavNode* start = nullptr);
    RouteResult RouteToNode(Entity& mover, const NavNode& goal, NavNextHop& hop);
    RouteResult RouteFromNodeToEntity(const NavNode& node, Entity& entity, NavNextHop& hop);
    // Nobody else is on the way there.
    static bool CanEnter(const Entity& entity, const NavNode& node);
    // It doesn't get to the node: from now on, ways lead round what is between them if that doesn't walk. True when
    // nobody knew of that yet.
    bool NoticeBarrier(const Entity& mover, const NavNode& node);

    // --- Places to go; none when it finds none.
    std::optional<Vector3> FindSteerDirection(Character& character, const Entity& other);
    // Beside the rectangle, at whatever height.
    std::optional<Vector3> FindStepOffNode(Character& character, Vector2 mins, Vector2 maxs);

    static void SaveNodeState(const RouteState& state, SaveRecordGroup& group);
    static void LoadNodeState(RouteState& state, const SaveRecordGroup& group);

private:
    NavNode* FindLiftStop(const Entity& entity);
    NavNode* FindNodeAround(const Entity& entity);
    NavNode* FindNodeBelow(const Entity& entity);
    static void LinkNodesToEntities(NavNode& node);
    static bool CanStepTo(const Entity& entity, const NavNode& node, int32_t step);
    // The farthest of the nodes ahead that the mover can walk to in a straight line.
    static const NavNode* SkipAhead(const Entity& mover, const NavNode* first, std::span<const NavNode* const> ahead);
    bool IsOnNodeAbove(const Entity& mover, Entity& place);

    NavNodeSet* nodes = nullptr;
    NavBarriers barriers;
};

inline NavigationGraph& Navigation() {
    return The<NavigationGraph>();
}
