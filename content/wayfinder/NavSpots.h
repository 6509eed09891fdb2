#pragma once

#include "foundation/Vector.h"

#include <array>
#include <cstdint>
#include <map>
#include <optional>
#include <set>
#include <tuple>
#include <utility>
#include <vector>

// A place where a body can stand, or crouch.
struct NavSpot {
    static constexpr float Height = 24.5f; // above the floor

    Vector3 position;
    int32_t liquidLevel = 0;
    int parent = -1; // the spot it was found from on foot
    bool isLow = false;
    int room = 0; // its first spot; another one begins behind a low passage, and where one has to leap to
    bool isUseful = false;
};

struct NavLeap {
    int from = 0, to = 0; // spots
    Vector3 velocity;     // as a node keeps it; none for the usual leap
};

// Whether a character gets straight from one to the other.
bool CanWalk(const NavSpot& from, const NavSpot& to);
// Where a body has its spot that is let down from there.
std::optional<Vector3> FindFloor(Vector3 above, bool low);

struct NavDoor;
struct NavLift;

// Everything in the current level that characters can get to, looked at in small steps.
class NavSpots {
public:
    NavSpots(const std::vector<Vector3>& starts, const std::vector<NavLift>& lifts, const std::vector<NavDoor>& doors);

    std::vector<NavSpot> spots;
    std::vector<std::array<std::vector<int>, 2>> landings; // of both stops of each lift
    std::vector<std::array<int, 2>> thresholds;            // before and behind each door
    std::vector<std::pair<int, int>> meetings;             // neighbours that were found from different sides
    std::vector<NavLeap> leaps;

private:
    // On foot as far as that goes, then ducked from everywhere, then with leaps; in the end also where a ceiling leaves
    // room to go on, but not to climb a stair.
    void Explore(bool alsoLevel = false);
    int AddLanding(const NavSpot& landing);
    bool IsInShaft(Vector3 place) const;
    void FindSpotsAround(int spot, bool low, float stair);
    // The new spot, or the one that is known there; -1: none.
    int AddSpot(Vector3 above, int parent, bool low);
    bool IsNews(int parent, int other) const;

    void FindLeapsFrom(int spot);
    void TryLeap(int spot, Vector3 direction);
    int FindKnownNear(Vector3 place) const;

    void MarkUseful();
    void DropTraps(std::set<int> openRooms);

    const std::vector<NavLift>& lifts;
    std::map<std::tuple<int, int, int, bool>, int> known;      // the spot in each cell
    size_t next = 0, nextLow = 0, nextLevel = 0, nextLeap = 0; // to explore from
};
