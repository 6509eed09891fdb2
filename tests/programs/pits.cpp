#include "assets/map/MapFormat.h"
#include "entities/LevelRecord.h"
#include "player/PlayerEntity.h"
#include "support/MapRuns.h"
#include "support/PlacesOnFoot.h"
#include "support/player/PlayersBody.h"
#include "support/player/ScriptedPlayer.h"
#include "support/player/Surroundings.h"
#include "support/ShippedGame.h"
#include "world/navigation/NavigationGraph.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>
#include <vector>

// Where somebody gets in and never out again: pits [MAP...], from the project's folder. From all ways of a level, as it
// is at its start, he goes wherever one can get on foot. It prints the places from which nothing leads back to any way,
// nor to a death, with the way there.

namespace {

// Of people, who get from there to much of the level.
std::vector<Vector3> FindWays() {
    const NavNodeSet& set = *Navigation().GetNodes();
    std::vector<Vector3> ways;
    for (const NavNode& node : set.nodes) {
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
    for (const auto& [from, to] : places.steps)
        comeFrom[to].push_back(from);
    std::vector<bool> isFree(count);
    std::vector<int32_t> open;
    const auto free = [&](int32_t place) {
        if (!isFree[place]) open.push_back(place);
        isFree[place] = true;
    };
    for (size_t i = 0; i < count; ++i)
        if (const auto& place = places.all[i]; place.isOutside || place.ground || IsOnWay(ways, place.at))
            free(static_cast<int32_t>(i));
    for (size_t next = 0; next < open.size(); ++next)
        for (const int32_t from : comeFrom[open[next]])
            free(from);
    std::vector<int32_t> trapped;
    for (size_t i = 0; i < count; ++i)
        if (!isFree[i]) trapped.push_back(static_cast<int32_t>(i));
    return trapped;
}

// As people try it: in all directions, by leaps, too. Out is also whoever burns or leaves the map.
bool GetsOut(ShippedGame& game, ScriptedPlayer& player, Vector3 from, const std::vector<Vector3>& ways) {
    constexpr int duration = 90, leap = 20;
    constexpr Vector3 feet{0, 0, -22};
    const std::string map = Level().mapName;
    bool isOut = false;
    for (int side = 0; side < 16 && !isOut; ++side) {
        player.hands.PutAt(from);
        player.hands.Look(0, static_cast<float>(side) * 22.5f);
        for (int i = 0; i < duration && !isOut; ++i) {
            ShippedGame::Hold("w", true);
            ShippedGame::Hold("space", side % 2 != 0 && i % leap < leap / 2);
            game.Frames(1);
            const Vector3 there = PlayersBody().position;
            const bool burns = Collision().PointContents(there + feet) & (ContentFlag::Lava | ContentFlag::Slime);
            isOut = burns || !IsInPlay() || Level().mapName != map || IsOnWay(ways, there);
        }
    }
    ShippedGame::Hold("w", false);
    ShippedGame::Hold("space", false);
    return isOut;
}

bool HasNoPits(const std::string& map) {
    ShippedGame game(map);
    if (!game.WaitFor(map)) return fmt::print("{}: doesn't begin\n", map), false;
    ScriptedPlayer player(game);
    player.fights.defendsHimself = false;
    player.hands.isInvulnerable = true;
    player.SitThroughFilms(60, true);
    const std::vector<Vector3> ways = FindWays();
    if (!IsInPlay() || ways.empty()) return true; // as in shops

    PlacesOnFoot places;
    places.inside = ways;
    places.Add(PlayersBody().position);
    for (const Vector3 way : ways)
        places.Add(way);
    places.Grow();

    bool isGood = true;
    std::vector<int32_t> trapped = FindTrapped(places, ways);
    while (!trapped.empty() && Level().mapName == map) {
        std::vector<int32_t> pit{trapped.back()};
        for (size_t next = 0; next < pit.size(); ++next) {
            const Vector3 at = places.all[pit[next]].at;
            const auto isBeside = [&](int32_t other) { return Distance(places.all[other].at, at) < 60; };
            std::ranges::copy_if(trapped, std::back_inserter(pit), isBeside);
            std::erase_if(trapped, isBeside);
        }
        const PlacesOnFoot::Place& middle = places.all[pit[pit.size() / 2]];
        if (GetsOut(game, player, middle.at, ways)) continue;
        isGood = false;
        fmt::print("{}: no way leads back from {:.0f} {:.0f} {:.0f} ({} places):{}\n", map, middle.at.x, middle.at.y,
                   middle.at.z, pit.size(), places.DescribeWayTo(middle));
    }
    return isGood;
}

} // namespace

int main(int count, char** arguments) {
    return RunMaps({arguments + 1, arguments + count}, HasNoPits) ? 0 : 1;
}
