/*
 * Looks among the places found on foot for those from which no steps lead out. From the places
 * that count as free it follows the steps backwards; what this doesn't reach is trapped. Trapped
 * places close to each other become one pit, which the scripted player then tries to leave with
 * the keys of the game. A pit is reported only if he fails, too. The places must have been grown
 * before, since a missing step makes them look trapped.
 */
#include "support/Pits.h"

#include "assets/map/MapFormat.h"
#include "entities/LevelRecord.h"
#include "player/PlayerEntity.h"
#include "support/PlacesOnFoot.h"
#include "support/player/PlayersBody.h"
#include "support/player/ScriptedPlayer.h"
#include "support/player/Surroundings.h"
#include "support/ShippedGame.h"
#include "world/navigation/NavigationGraph.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>

namespace {

// Of people, who get from there to much of the level.
std::vector<Vector3> FindWays() {
    const NavNodeSet& set = *Navigation().GetNodes();
    std::vector<Vector3> ways;
    for (const NavNode& node : set.nodes) {
        // A node counts if it leads to more than a fifth of the nodes: of 100 it has to reach 21,
        // since 20 * 5 is not more than 100.
        const auto reached = std::ranges::count_if(node.nextHop, [](const auto& hop) { return hop.nextNode >= 0; });
        if (reached * 5 > set.Count()) ways.push_back(node.position);
    }
    return ways;
}

bool IsOnWay(const std::vector<Vector3>& ways, Vector3 at) {
    constexpr float near = 60, sameFloor = 36;
    return std::ranges::any_of(ways, [&](Vector3 way) {
        return Length(Vector2(way - at)) < near && std::abs(way.z - at.z) < sameFloor && CanSee(at, way);
    });
}

// By their numbers: all from which he gets neither onto a way nor onto what moves.
std::vector<int32_t> FindTrapped(const PlacesOnFoot& places, const std::vector<Vector3>& ways) {
    const size_t count = places.all.size();
    std::vector<std::vector<int32_t>> comeFrom(count);
    // The steps are turned round, so that the search can run from the free places to those that
    // lead to them.
    for (const auto& [from, to] : places.steps)
        comeFrom[to].push_back(from);
    std::vector<bool> isFree(count);
    std::vector<int32_t> open;
    const auto free = [&](int32_t place) {
        if (!isFree[place]) open.push_back(place);
        isFree[place] = true;
    };
    for (size_t i = 0; i < count; ++i)
        if (const auto& place = places.all[i];
            place.isOutside || place.isAtDeath || place.ground || IsOnWay(ways, place.at))
            free(static_cast<int32_t>(i));
    // `open` grows while it is read, so this goes by index. `free` enters a place just once, which
    // ends the loop.
    for (size_t next = 0; next < open.size(); ++next)
        for (const int32_t from : comeFrom[open[next]])
            free(from);
    std::vector<int32_t> trapped;
    // Going by rising numbers leaves the result sorted, as the binary search in `FindPits` needs
    // it.
    for (size_t i = 0; i < count; ++i)
        if (!isFree[i]) trapped.push_back(static_cast<int32_t>(i));
    return trapped;
}

// As people try it: in all directions, by leaps, too. Out is also whoever burns or leaves the map.
bool GetsOut(ScriptedPlayer& player, Vector3 from, const std::vector<Vector3>& outside) {
    constexpr float near = 16;
    constexpr int duration = 90, leap = 20;
    constexpr Vector3 feet{0, 0, -22};
    const std::string map = Level().mapName;
    bool isOut = false;
    for (int side = 0; side < 16 && !isOut; ++side) {
        player.hands.PutAt(from);
        player.hands.Look(0, static_cast<float>(side) * 22.5f);
        for (int i = 0; i < duration && !isOut; ++i) {
            ShippedGame::Hold("w", true);
            // On odd sides he leaps: of each 20 frames the key is down for 10 and up for 10, so
            // that each leap has its own press.
            ShippedGame::Hold("space", side % 2 != 0 && i % leap < leap / 2);
            player.hands.NextFrame();
            const Vector3 there = PlayersBody().position;
            const bool burns = Collision().PointContents(there + feet) & (ContentFlag::Lava | ContentFlag::Slime);
            isOut = burns || !IsInPlay() || Level().mapName != map ||
                    std::ranges::any_of(outside, [&](Vector3 place) { return Distance(place, there) < near; });
        }
    }
    // Otherwise the keys would stay down for whatever is played next.
    ShippedGame::Hold("w", false);
    ShippedGame::Hold("space", false);
    return isOut;
}

} // namespace

std::vector<std::string> FindPits(const PlacesOnFoot& places, ScriptedPlayer& player) {
    constexpr float besideIt = 60;
    const std::vector<Vector3> ways = FindWays();
    std::vector<std::string> pits;
    if (ways.empty()) return pits; // as in shops
    std::vector<int32_t> trapped = FindTrapped(places, ways);
    std::vector<Vector3> outside;
    for (int32_t i = 0; i < static_cast<int32_t>(places.all.size()); ++i)
        if (!std::ranges::binary_search(trapped, i)) outside.push_back(places.all[i].at);
    while (!trapped.empty()) {
        // The pit grows as long as trapped places lie within 60 of one of its own. Those leave
        // `trapped` at once, the first included, as it is 0 away from itself, so the outer loop
        // comes to an end.
        std::vector<int32_t> pit{trapped.back()};
        for (size_t next = 0; next < pit.size(); ++next) {
            const Vector3 at = places.all[pit[next]].at;
            const auto isBeside = [&](int32_t other) { return Distance(places.all[other].at, at) < besideIt; };
            std::ranges::copy_if(trapped, std::back_inserter(pit), isBeside);
            std::erase_if(trapped, isBeside);
        }
        const PlacesOnFoot::Place& middle = places.all[pit[pit.size() / 2]];
        if (GetsOut(player, middle.at, outside)) continue;
        pits.push_back(fmt::format("{:.0f} {:.0f} {:.0f} ({} places):{}", middle.at.x, middle.at.y, middle.at.z,
                                   pit.size(), places.DescribeWayTo(middle)));
    }
    return pits;
}
