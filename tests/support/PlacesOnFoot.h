#pragma once

#include "entities/EntityRef.h"
#include "foundation/Vector.h"

#include <cstdint>
#include <map>
#include <span>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

struct PlayerCommandState;

// Where the player gets to in the level that runs: by walking, falling, leaping, crawling, climbing and swimming, with
// the movement of the game. He goes round whatever would kill him.
class PlacesOnFoot {
public:
    struct Place {
        Vector3 at;
        bool isCrouched = false, isWet = false, isOutside = false;
        bool isAtDeath = false; // a few steps lead into fire and the like
        EntityRef ground;       // what may carry him
        Vector3 groundAt;
        int32_t from = -1; // the place he comes from

        bool Touches(const Entity& entity) const;
    };

    std::vector<Place> all;
    std::vector<std::pair<int32_t, int32_t>> steps; // from place to place, also to those that were known
    std::vector<Vector3> inside;    // whoever gets far from all of these has left the level, and goes no farther
    std::vector<EntityRef> avoided; // as long as they don't answer his touch

    void Add(Vector3 start);
    // Until nowhere new is found. What has moved, come or gone since the last time may have opened a way, and takes
    // along whoever stands on it.
    void Grow();
    // Its corners.
    std::string DescribeWayTo(const Place& place) const;

private:
    struct Box {
        Vector3 mins, maxs;
        bool Overlaps(Vector3 otherMins, Vector3 otherMaxs) const;
    };

    bool Add(const PlayerCommandState& arrived, int32_t from);
    void NoteChanges();
    void FindDangers();
    void LeaveFrom(int32_t index);
    void Swim(int32_t index, float yaw);
    struct Moment;
    bool Travel(PlayerCommandState& moving, int commands, int done = 0, std::span<Moment> moments = {}) const;
    bool IsDeadlyAt(const PlayerCommandState& moving) const;
    bool IsOutside(Vector3 at) const;

    std::unordered_map<uint64_t, int32_t> known; // the place in each cell
    std::vector<int32_t> open;
    std::vector<Box> dangers;
    std::map<int32_t, Box> shapes; // of all that can move and is at rest, by slot
    std::map<int32_t, Box> moving; // what the others left behind
};
