#pragma once

#include "foundation/Vector.h"

#include <array>
#include <cstddef>
#include <map>
#include <string_view>
#include <vector>

class Character;

// How those who fight the player come, stand and die before his eyes. Each second count has its reason before it.
class FightersConduct {
public:
    enum Count : size_t {
        InSight, // seconds that somebody with a gun is seen,
        InOpen,  // and that he stands there upright for longer than a moment, though he could hide close by
        Comes,   // they come into sight for the first time,
        SameWay, // and within two metres of where another one just did
        Dies,
        OnHeap, // within two metres of where another one just died
        CountCount
    };
    static constexpr std::array<std::string_view, CountCount> Names{"in sight", "in the open", "comes",
                                                                    "same way", "dies",        "on a heap"};

    // At one of them, some times a second. Answers the counts that go up.
    std::vector<Count> Look(const Character& character);

private:
    struct Print {
        Vector3 place;
        float time;
    };
    struct Fighter {
        bool fights = false, hasCome = false;
        Vector3 place; // where he stands
        float standsSince = 0, nextSecond = 0;
    };

    void CountSecond(const Character& character, Fighter& fighter, std::vector<Count>& counts) const;
    static bool Follows(std::vector<Print>& prints, Vector3 place, float memory);

    std::map<const Character*, Fighter> fighters;
    std::vector<Print> comings, deaths;
};
