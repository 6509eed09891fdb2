/*
 * Searches one grid cell for a node that hides the character from a threat and that it can reach
 * under cover. Each candidate passes the tests of entry and distance first, then those of sight
 * and room, then the route, and last the walk along the whole way. The nodes carry sight answers
 * from one test to the next within a step. Chance plays a part in the choice of cell and in the
 * sight tests, so the same situation can give different places.
 */
#include "characters/places/FightingPlaces.h"

#include "entities/Character.h"
#include "entities/LevelRecord.h"
#include "entities/Sides.h"
#include "foundation/RandomNumbers.h"
#include "foundation/Temporarily.h"
#include "world/collision/CollisionWorld.h"
#include "world/navigation/NavigationGraph.h"
#include "world/navigation/WalkTests.h"
#include "world/Senses.h"

#include <algorithm>
#include <limits>

namespace {

// A cell up to four away, kept off the border.
int32_t JitteredCell(int32_t cell) {
    constexpr int32_t farthest = 4, last = NavNodeSet::GridSize - 1;
    int32_t offset = 0;
    while (offset == 0)
        offset = Random().RandomInt(2 * farthest + 1) - farthest;
    const int32_t other = cell + offset;
    // From cell 3 an offset of -4 gives -1 and so cell 1. A character already in cell 0 stays
    // there, since the smaller of the two is taken.
    if (other < 0) return std::min(cell, 1);
    return other >= last ? std::max(cell, last - 1) : other;
}

// Those around the place, or now and then some a little farther off.
const std::vector<int16_t>& PickCandidates(const NavNodeSet& nodes, Vector3 place) {
    int32_t x = NavNodeSet::CellOf(place.x), y = NavNodeSet::CellOf(place.y);
    if (Random().RandomUnit() <= 0.3f) {
        int32_t otherX = JitteredCell(x), otherY = JitteredCell(y);
        // An empty cell isn't worth a search, so the character's own cell serves instead.
        if (const auto& others = nodes.InCell(otherX, otherY); !others.empty()) return others;
    }
    return nodes.InCell(x, y);
}

// Whom the node is kept for, and whether that binds the character right now.
bool IsKeptFromHim(const Character& character, const NavNode& node) {
    // Another side's node is closed to the player's side in any case, and to others unless they
    // have a leader.
    if (node.side != Side::None && node.side != character.side && (character.side == Side::Player || !character.leader))
        return true;
    if (character.side <= Side::Player || character.territory.crossedAt == 0 || node.side == character.side)
        return false;
    // On the ground of another side the rule rests for a while: after a crossing at level time 20
    // it binds again from 27 on. On his own side's ground it binds at once.
    return character.territory.side == character.side || Level().levelTime - 7 >= character.territory.crossedAt;
}

// From the same node the threat is looked for once a step.
bool IsSeenFrom(const Character& character, NavNode& node, const Entity& threat) {
    // The stored answer doesn't tell whose it is. It can be shared because FindCoverNode runs no
    // more than once per level time on a node set, for one character and one threat.
    if (node.sightTime != Level().levelTime) {
        node.sightTime = Level().levelTime;
        node.sightVisible = CanSeeFrom(character, node.position, 0, threat);
    }
    return node.sightVisible;
}

// Whoever leans out a little there is seen after all.
bool IsSeenLeaningOut(const Character& character, const NavNode& node, const Entity& threat) {
    Vector3 away = node.position - threat.position;
    away = Normalized(Vector3{away.x, away.y, 0});
    for (float side : {-16.0f, 16.0f}) {
        for (float height : {-20.0f, 10.0f}) {
            // Each of the four places, 16 nearer to the threat or farther from it, is tried with
            // an even chance, so a node refused now may pass in a later search.
            if (Random().RandomInt(2) != 0) continue;
            const Vector3 place = node.position + away * side + Vector3{0, 0, height};
            if (CanSeeFrom(character, place, 0, threat)) return true;
        }
    }
    return false;
}

// Whether there is room is only known of what is close by.
bool CanHideAt(const Character& character, NavNode& node, const Entity& threat) {
    constexpr float closeBy = 128;
    if (IsSeenFrom(character, node, threat)) return false;
    // FindCoverNode has lowered the top of the character's box by now, so this asks for room to
    // crouch, not to stand.
    if (Distance(character.position, node.position) <= closeBy &&
        !IsBoxFree(node.position, character.boundsMin, character.boundsMax, &character, WalkTest::BodyMask))
        return false;
    return !IsSeenLeaningOut(character, node, threat);
}

// On a ladder he would be a better mark than where he is.
bool IsClimb(const NavNode& from, const NavNode* to) {
    constexpr float highestLeap = 54;
    // A leap that rises 60 is a climb, one that rises 54 is not.
    return to && to->index == from.leapNode && to->position.z - from.position.z > highestLeap;
}

// From the threat, to gain something by going there.
float LeastDistance(Cover mode, float distanceNow) {
    constexpr float margin = 48;
    // With the threat 300 away, Farthest asks for at least 348, Nearest for 252, and Anywhere
    // takes any distance.
    if (mode == Cover::Anywhere) return 0;
    return mode == Cover::Farthest ? distanceNow + margin : distanceNow - margin;
}

float DistanceToLeg(Vector3 from, Vector3 to, Vector3 place) {
    const Vector3 leg = to - from;
    const float square = Dot(leg, leg);
    // The clamp keeps the nearest point on the leg: from 0 to 100 along x, a place at 150 gives
    // 1.5, cut to 1, and so a distance of 50. A leg without length would divide by zero.
    const float part = square == 0 ? 0 : std::clamp(Dot(place - from, leg) / square, 0.0f, 1.0f);
    return Distance(from + leg * part, place);
}

// The way there neither shows the character to the threat nor leads past it.
bool StaysCovered(const Character& character, const Entity& threat, Cover mode, bool isSeen, const NavNode& first,
                  const NavNode& goal) {
    constexpr int32_t trustedLength = 8; // ways of just so many nodes are taken unseen
    NavNodeSet* const nodes = Navigation().GetNodes();
    int32_t length = 0;
    // A way that visits more nodes than there are must repeat one, so the count ends the loop and
    // shows the circle.
    for (const NavNode* node = &first; node && length <= nodes->Count(); node = nodes->NextToward(*node, goal)) {
        if (IsClimb(*node, nodes->NextToward(*node, goal))) return false;
        ++length;
    }
    if (length > nodes->Count()) return false; // it runs in a circle
    if (length == trustedLength) return true;

    Vector3 start = character.position, toThreat = Normalized(threat.position - start);
    // How near a leg may come to the threat: 100 when it is 200 away, and never more than 128.
    float near = std::min(Distance(start, threat.position) * 0.5f, 128.0f);
    Vector3 previous = start;
    bool isCovered = true;
    for (const NavNode* node = &first; node && isCovered; node = nodes->NextToward(*node, goal)) {
        Vector3 here = node->position;
        // Somebody who is seen already has nothing to lose on the way. Otherwise each node is
        // tested at eye height, and the answer stays on the node for IsSeenFrom when later
        // candidates come up.
        if (!isSeen) {
            NavNode& passed = nodes->nodes[node->index];
            passed.sightTime = Level().levelTime;
            passed.sightVisible = CanSeeFrom(character, here, character.eyeHeight, threat);
            isCovered = !passed.sightVisible;
        }
        if (mode != Cover::Farthest && !isSeen) {
            bool isClose = Distance(threat.position, here) <= 200 || Distance(previous, here) >= 200;
            // Above 0.5 the leg runs within 60 degrees of the direction to the threat. Below -0.5,
            // in the next check, the threat has come to lie behind, so the way has passed it.
            if (isClose && Dot(Normalized(here - previous), toThreat) > 0.5f) isCovered = false;
            if (node != &first && Dot(Normalized(threat.position - here), toThreat) < -0.5f) isCovered = false;
        }
        TraceResult leg = Collision().Trace(previous, here, &character, WalkTest::BodyMask);
        if (near >= DistanceToLeg(previous, here, threat.position) || leg.startSolid || leg.fraction != 1)
            isCovered = false;
        previous = here;
    }
    return isCovered;
}

} // namespace

std::optional<Vector3> FindCoverNode(Character& character, Entity* threat, Cover mode) {
    constexpr float tooClose = 128;
    constexpr int32_t longestWay = 640; // or he leaves the fight
    const float now = Level().levelTime;
    NavNodeSet* const nodes = Navigation().GetNodes();
    if (!threat || !nodes || character.hunt.coverSearchTime >= now - 1 || nodes->lastCoverSearchTime == now) return {};
    // Stamped before the search, so a failed one also counts: this character waits more than 1 of
    // level time, and all others on these nodes until the next step.
    nodes->lastCoverSearchTime = character.travel.navQueryTime = character.hunt.coverSearchTime = now;

    const bool isSeen = CanSee(character, *threat);
    const float leastDistance = LeastDistance(mode, Distance(threat->position, character.position));
    // Farthest climbs from 0 and Nearest comes down from infinity. For Anywhere no distance is
    // worse, so the last fitting candidate wins.
    float best = mode == Cover::Farthest ? 0 : std::numeric_limits<float>::infinity();
    const auto isWorse = [&](float distance) {
        return mode == Cover::Farthest ? distance < best : mode == Cover::Nearest && distance > best;
    };
    const std::vector<int16_t>& candidates = PickCandidates(*nodes, character.position);
    const Temporarily<float> crouched(character.boundsMax.z, HidingHeight);
    character.hunt.whom = threat;
    std::optional<Vector3> place;
    for (int16_t index : candidates) {
        NavNode& node = nodes->nodes[index];
        const bool mayEnter = NavigationGraph::CanEnter(character, node) && !IsKeptFromHim(character, node);
        if (!mayEnter || (node.flags & NavNodeFlag::Lift)) continue;
        float distance = Distance(threat->position, node.position);
        if (distance < tooClose) continue;
        // A low node at 200 counts as 400, which helps it in Farthest and hurts it in Nearest.
        if (node.IsLow()) distance *= 2;
        if (distance < leastDistance || isWorse(distance) || !CanHideAt(character, node, *threat)) continue;

        NavNextHop hop;
        if (Navigation().RouteToNode(character, node, hop) == RouteResult::None) continue;
        if (mode != Cover::Farthest && hop.distance > longestWay) continue;
        // A short way lowers the value, so it is compared again: 500 from the threat but 300 to
        // walk counts as 300, and loses in Farthest to a best of 400.
        distance = std::min(distance, static_cast<float>(hop.distance));
        if (isWorse(distance) || !StaysCovered(character, *threat, mode, isSeen, *nodes->At(hop.nextNode), node))
            continue;
        // The hop counts from 0 and routes from 1. It is set along with the place, so that both
        // belong to the same node.
        character.routeState.nextNode = static_cast<int16_t>(hop.nextNode + 1);
        best = distance;
        place = node.position;
        if (character.side != Side::Player && character.health < 150) break; // the weak take what they find first
    }
    return place;
}
