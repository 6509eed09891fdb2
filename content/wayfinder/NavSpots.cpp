/*
 * Explores the level from given places and collects spots where a body fits, each with the spot it
 * was reached from. The constructor spreads out from the starts, the landings of lifts and both
 * sides of doors; Explore takes upright steps first, then ducked ones, then leaps. AddSpot keeps
 * one spot for each cell of a grid and notes where ways meet. In the end MarkUseful selects the
 * spots that deserve nodes, and DropTraps takes out those that nobody gets away from. Spots are
 * only appended, so their indices stay valid throughout.
 */
#include "wayfinder/NavSpots.h"

#include "entities/BodySize.h"
#include "wayfinder/NavDoors.h"
#include "wayfinder/NavLifts.h"
#include "world/collision/CollisionWorld.h"
#include "world/navigation/WalkTests.h"
#include "world/physics/EntityPhysics.h"
#include "world/physics/Pose.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <set>

namespace {

constexpr float StepLength = 32;
constexpr float LowStepLength = 16; // in low passages, which are narrow
constexpr float CellHeight = 48;
constexpr int32_t FinestStep = 4;

TraceResult Sweep(Vector3 from, Vector3 mins, Vector3 maxs, Vector3 to, int32_t mask) {
    return Collision().Trace(from, mins, maxs, to, nullptr, mask);
}

bool HasRoomToStand(const NavSpot& spot) {
    WalkTest::Box box = WalkTest::HullBox(NavHull::Body, false);
    // A sweep that goes nowhere only tells whether the upright box fits there.
    return !Sweep(spot.position, box.mins, box.maxs, spot.position, WalkTest::BodyMask).startSolid;
}

std::tuple<int, int, int, bool> CellOf(Vector3 place, bool low) {
    // Rounded to the nearest cell: x = 50 is in cell 2 for upright spots and in cell 3 for low
    // ones. Posture is part of the key, so one place can have a spot of both kinds.
    auto cell = [](float x, float size) { return static_cast<int>(std::lround(x / size)); };
    const float size = low ? LowStepLength : StepLength;
    return {cell(place.x, size), cell(place.y, size), cell(place.z, CellHeight), low};
}

// There is floor under all four corners of a square.
bool HasFooting(Vector3 place, float corner) {
    constexpr float depth = 24;
    for (float x : {-corner, corner}) {
        for (float y : {-corner, corner}) {
            const Vector3 foot = place + Vector3{x, y, BodyMins.z + 1};
            if (Sweep(foot, {}, {}, foot - Vector3{0, 0, depth}, WalkTest::FloorMask).fraction == 1) return false;
        }
    }
    return true;
}

bool FloorGoesOn(Vector3 place) {
    const Vector3 foot = place + Vector3{0, 0, BodyMins.z};
    const Vector3 stair{0, 0, PlayerStep};
    // Steps up or down by one stair still count as floor. A higher wall doesn't, as the trace
    // starts inside it, so leaps are tried there too.
    TraceResult below = Sweep(foot + stair, {}, {}, foot - stair, WalkTest::FloorMask);
    return !below.startSolid && below.fraction < 1;
}

// Where a body comes down that leaps like that, if it does so on a floor and without hurting itself.
std::optional<Vector3> LandingOf(Vector3 start, Vector3 velocity) {
    constexpr float interval = 0.05f, longest = 1.2f;
    constexpr float deepest = 200;
    Vector3 place = start;
    // The flight is followed in short straight pieces, with gravity slowing the rise after each.
    for (float time = 0; time < longest; time += interval) {
        Vector3 next = place + velocity * interval;
        TraceResult way = Sweep(place, BodyMins, BodyMaxs, next, WalkTest::BodyMask);
        if (way.startSolid) return {};
        if (way.fraction < 1) {
            // Whatever is hit first decides. A wall, a steep slope or a ceiling ends the leap
            // without a landing.
            bool isFloor = way.plane.normal.z > FloorSlope && velocity.z < 0;
            return isFloor && way.endPosition.z > start.z - deepest ? std::optional(way.endPosition) : std::nullopt;
        }
        place = next;
        velocity.z -= EntityPhysics::Gravity * interval;
    }
    return {};
}

} // namespace

bool CanWalk(const NavSpot& from, const NavSpot& to) {
    bool crouches = from.isLow || to.isLow;
    WalkTest::Box box = WalkTest::HullBox(NavHull::Body, crouches);
    TraceResult way = Sweep(from.position, box.mins, box.maxs, to.position, WalkTest::BodyMask);
    // A free way for the box isn't enough, as it could float over a pit; there must be floor below
    // it as well.
    return !way.startSolid && way.fraction == 1 &&
           WalkTest::HasFloorBetween(Sweep, from.position, to.position, from.liquidLevel, to.liquidLevel, crouches,
                                     FinestStep);
}

std::optional<Vector3> FindFloor(Vector3 above, bool low) {
    const Vector3 maxs{16, 16, low ? CrouchedHeight : BodyMaxs.z};
    auto letDown = [&] { return Sweep(above, BodyMins, maxs, above - Vector3{0, 0, 96}, WalkTest::FloorMask); };
    TraceResult fall = letDown();
    // The start is stuck in something. An upright body gets a second try one step higher.
    if (fall.startSolid && !low) { // two steps of a steep stair
        above.z += PlayerStep;
        fall = letDown();
    }
    // Still stuck, no floor within 96 units, or one too steep to stand on.
    if (fall.startSolid || fall.fraction == 1 || fall.plane.normal.z < FloorSlope) return {};
    if (!HasFooting(fall.endPosition, 4)) return {}; // its box just touches an edge
    // Adding BodyMins.z leads from the origin of the box down to its feet, and Height from there
    // up to where a spot lies.
    return fall.endPosition + Vector3{0, 0, NavSpot::Height + BodyMins.z};
}

NavSpots::NavSpots(const std::vector<Vector3>& starts, const std::vector<NavLift>& lifts,
                   const std::vector<NavDoor>& doors)
    : lifts(lifts) {
    // The rooms that people are known to get to and away from: those of the starts, lifts and
    // doors. DropTraps begins with them.
    std::set<int> openRooms;
    const auto exploreFrom = [&](const NavSpot& landing) {
        const int spot = AddLanding(landing);
        openRooms.insert(spots[spot].room);
        Explore();
        return spot;
    };
    for (Vector3 start : starts) {
        const int spot = AddSpot(start, -1, false); // all but the first are usually known by then
        if (spot >= 0) openRooms.insert(spots[spot].room);
        Explore();
    }
    for (const NavLift& lift : lifts) {
        auto& ofBoth = landings.emplace_back();
        for (size_t stop = 0; stop < ofBoth.size(); ++stop) {
            for (const NavSpot& landing : lift.stops[stop].landings)
                ofBoth[stop].push_back(exploreFrom(landing));
        }
    }
    for (const NavDoor& door : doors)
        thresholds.push_back({exploreFrom(door.ends[0].spot), exploreFrom(door.ends[1].spot)});
    // Level probes come last, so that they add only what the usual steps didn't find.
    Explore(true);
    // MarkUseful adds meetings between rooms, which DropTraps needs to see which rooms are open.
    MarkUseful();
    DropTraps(std::move(openRooms));
}

void NavSpots::Explore(bool alsoLevel) {
    // A level probe starts only 1 unit up, and so gets under ceilings where a start one stair
    // higher would be stuck.
    constexpr float lowStair = 4, none = 1;
    // Each pass has its own place in `spots`, and a later one moves on only when the earlier ones
    // have caught up. As leaps come last, nothing is left to do when they reach the end.
    while (nextLeap < spots.size() || (alsoLevel && nextLevel < spots.size())) {
        if (next < spots.size()) FindSpotsAround(static_cast<int>(next++), false, PlayerStep);
        else if (nextLow < spots.size()) FindSpotsAround(static_cast<int>(nextLow++), true, lowStair);
        else if (!alsoLevel || nextLevel == spots.size()) FindLeapsFrom(static_cast<int>(nextLeap++));
        else if (const auto spot = static_cast<int>(nextLevel++); !spots[spot].isLow)
            FindSpotsAround(spot, false, none);
    }
}

// Exactly there, even if the next spot is close by.
int NavSpots::AddLanding(const NavSpot& landing) {
    const int index = static_cast<int>(spots.size());
    // Looked up before the landing is stored. The landing isn't entered into `known`, so the grid
    // may still get a spot of its own beside it.
    const int near = FindKnownNear(landing.position);
    spots.push_back(landing);
    spots[index].parent = near;
    spots[index].room = near >= 0 ? spots[near].room : index;
    return index;
}

// Nobody waits where a lift comes down.
bool NavSpots::IsInShaft(Vector3 place) const {
    // A body's origin is inside as soon as its box would touch the shaft, hence the wider bounds.
    constexpr Vector3 body{16, 16, NavSpot::Height};
    return std::ranges::any_of(lifts, [&](const NavLift& lift) {
        const Vector3 low = lift.shaftMins - body, high = lift.shaftMaxs + body;
        return low.x < place.x && place.x < high.x && low.y < place.y && place.y < high.y && low.z < place.z &&
               place.z < high.z;
    });
}

void NavSpots::FindSpotsAround(int spot, bool low, float stair) {
    const float step = low ? LowStepLength : StepLength;
    // The place itself is probed too: that is how one ducks or stands up on the spot.
    for (float x : {-step, 0.0f, step}) {
        for (float y : {-step, 0.0f, step})
            AddSpot(spots[spot].position + Vector3{x, y, stair}, spot, low);
    }
}

int NavSpots::AddSpot(Vector3 above, int parent, bool low) {
    const std::optional<Vector3> floor = FindFloor(above, low);
    if (!floor || IsInShaft(*floor)) return -1;
    const bool comesFromLow = parent >= 0 && spots[parent].isLow;
    // A room is named after the index of its first spot, which MarkUseful relies on. Standing up
    // after a low passage begins a new one, as does a spot without a parent; low spots belong to
    // the room that they were entered from.
    const int room = parent < 0 || (comesFromLow && !low) ? static_cast<int>(spots.size()) : spots[parent].room;
    NavSpot spot{.position = *floor, .parent = parent, .isLow = low, .room = room};

    const auto cell = CellOf(spot.position, low);
    // The spot that is returned may not be reachable from the parent; only IsNews tests that.
    if (auto spotThere = known.find(cell); spotThere != known.end()) {
        if (!low && IsNews(parent, spotThere->second)) meetings.push_back({parent, spotThere->second});
        return spotThere->second;
    }
    // Counts how many of three heights of the body are under water, from 0 for dry to 3. Lava or
    // slime at one of them rules the place out.
    for (float height : {-20.0f, 8.0f, 36.0f}) {
        int32_t contents = Collision().PointContents(spot.position + Vector3{0, 0, height});
        if (contents & (ContentFlag::Lava | ContentFlag::Slime)) return -1;
        spot.liquidLevel += (contents & ContentFlag::Water) != 0;
    }
    // Ducking goes on only where nobody can stand. The first low spot after an upright one is
    // exempt, or no passage could be entered.
    if (comesFromLow && low && HasRoomToStand(spot)) return -1;
    if (parent >= 0 && !CanWalk(spots[parent], spot)) return -1;
    // The cell is taken only after all tests, so a place that can't be reached from one side may
    // still be found from another.
    const int index = known[cell] = static_cast<int>(spots.size());
    spots.push_back(spot);
    return index;
}

bool NavSpots::IsNews(int parent, int other) const {
    // The first comparison reports each pair from its later spot only. It also fails for a parent
    // of -1, before that is used as an index.
    return parent > other && spots[parent].parent != other && !spots[parent].isLow &&
           CanWalk(spots[parent], spots[other]) && CanWalk(spots[other], spots[parent]);
}

// Off edges, that is wherever the floor doesn't go on beside it.
void NavSpots::FindLeapsFrom(int spot) {
    // A copy, because TryLeap may add spots, which can move them all.
    const NavSpot here = spots[spot];
    if (here.isLow || here.liquidLevel > 0) return;
    for (float x : {-1.0f, 0.0f, 1.0f}) {
        for (float y : {-1.0f, 0.0f, 1.0f}) {
            const Vector3 direction{x, y, 0};
            if (direction != ZeroVector && !FloorGoesOn(here.position + direction * StepLength))
                TryLeap(spot, Normalized(direction));
        }
    }
}

int NavSpots::FindKnownNear(Vector3 place) const {
    const NavSpot here{.position = place};
    // The cell of the place itself is looked at first, then those around it.
    for (float x : {0.0f, -StepLength, StepLength}) {
        for (float y : {0.0f, -StepLength, StepLength}) {
            auto spot = known.find(CellOf(place + Vector3{x, y, 0}, false));
            if (spot != known.end() && CanWalk(here, spots[spot->second])) return spot->second;
        }
    }
    return -1;
}

// The usual leap carries a hundred units far; a node can ask for more speed.
void NavSpots::TryLeap(int spot, Vector3 direction) {
    constexpr float nearest = 40;
    struct Launch {
        float forward, up;
        bool isUsual;
    };
    const Vector3 start = spots[spot].position, stair{0, 0, PlayerStep};
    // Raised by a stair, the box passes over steps, so what stops it is a railing or a wall.
    const bool isRailed =
        Sweep(start, BodyMins + stair, BodyMaxs, start + direction * StepLength, WalkTest::BodyMask).fraction < 1;
    // The first launch that works is taken, so there is at most one leap for each direction, and
    // the usual one is preferred.
    for (Launch launch : {Launch{200, 200, true}, {80, 300, false}, {150, 300, false}, {300, 300, false}}) {
        const Vector3 velocity = direction * launch.forward + Vector3{0, 0, launch.up};
        std::optional<Vector3> landing = LandingOf(start, velocity);
        if (!landing || Distance(*landing, start) < nearest || !HasFooting(*landing, BodyMaxs.x - 2))
            continue;                                                // nobody balances on railings and shelves
        if (isRailed && landing->z < start.z - PlayerStep) continue; // or leaps down over them
        int there = FindKnownNear(*landing);
        // Without a parent the new spot starts a room of its own, and DropTraps has to find a way
        // back out of it.
        if (there < 0) there = AddSpot(*landing + Vector3{0, 0, 1}, -1, false);
        if (there < 0 || spots[there].liquidLevel > 0) continue;
        // Zero velocity stands for the usual leap.
        leaps.push_back({spot, there, launch.isUsual ? Vector3{} : velocity});
        return;
    }
}

// A low passage is worth its nodes when it leads to new ground that can't be walked to. Looked at that closely, some
// narrow places turn out to let an upright body through.
void NavSpots::MarkUseful() {
    constexpr int leastGround = 4;
    constexpr float nearby = 48;
    struct Room {
        int newGround = 0;
        std::optional<std::pair<int, int>> door;
    };
    std::map<int, Room> rooms;
    for (int spot = 0; spot < static_cast<int>(spots.size()); ++spot) {
        const NavSpot& here = spots[spot];
        if (here.isLow) continue;
        Room& room = rooms[here.room];
        // An upright spot close by in an earlier room, with a walk both ways, means that this
        // ground was known already. The first such pair is kept as the door between the rooms.
        auto neighbour = std::ranges::find_if(spots, [&](const NavSpot& other) {
            return !other.isLow && other.room < here.room && Distance(other.position, here.position) < nearby &&
                   CanWalk(other, here) && CanWalk(here, other);
        });
        if (neighbour == spots.end()) ++room.newGround;
        else if (!room.door) room.door = {static_cast<int>(neighbour - spots.begin()), spot};
    }
    const auto isWorthIt = [&](const NavSpot& spot) { return rooms[spot.room].newGround >= leastGround; };
    for (NavSpot& spot : spots) {
        if (spot.isLow || !isWorthIt(spot)) continue;
        spot.isUseful = true;
        // The room can be walked into from another one that counts, so the low passage to it isn't
        // needed.
        if (const auto& door = rooms[spot.room].door; door && isWorthIt(spots[door->first])) continue;
        // Otherwise the way back to the nearest useful spot is marked. If room 40 was entered from
        // low spots 39 and 38, and 38 from the useful spot 12, then 39 and 38 become useful.
        for (int way = spots[spot.room].parent; way >= 0 && !spots[way].isUseful; way = spots[way].parent)
            spots[way].isUseful = true;
    }
    for (const auto& [number, room] : rooms)
        if (room.door) meetings.push_back(*room.door);
}

// Nobody leaps to where he can't get away again.
void NavSpots::DropTraps(std::set<int> openRooms) {
    auto isOpen = [&](int spot) { return openRooms.contains(spots[spot].room); };
    // Goes on until a round opens no further room, since each room may open others.
    for (size_t count = 0; count != openRooms.size();) {
        count = openRooms.size();
        // Leaps count backward: whoever can leap into an open room gets away. Being leapt to
        // doesn't open a room, whereas meetings and steps from a parent do.
        for (const NavLeap& leap : leaps)
            if (isOpen(leap.to)) openRooms.insert(spots[leap.from].room);
        for (auto [spot, other] : meetings)
            if (isOpen(spot) || isOpen(other)) openRooms.insert({spots[spot].room, spots[other].room});
        for (const NavSpot& spot : spots)
            if (spot.parent >= 0 && isOpen(spot.parent)) openRooms.insert(spot.room);
    }
    for (NavSpot& spot : spots)
        spot.isUseful &= openRooms.contains(spot.room);
    // A leap whose end gets no node must go, as the graph looks up the nodes of both its ends.
    std::erase_if(leaps, [&](const NavLeap& leap) { return !spots[leap.from].isUseful || !spots[leap.to].isUseful; });
}
