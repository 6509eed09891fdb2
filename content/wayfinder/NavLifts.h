#pragma once

#include "wayfinder/NavSpots.h"

#include <array>
#include <vector>

// Where a lift waits for people.
struct NavLiftStop {
    NavSpot platform;              // in the middle of it
    std::vector<NavSpot> landings; // beside it, where they get on and off
};

// A lift that carries people from one floor to another.
struct NavLift {
    std::array<NavLiftStop, 2> stops;
    Vector3 shaftMins, shaftMaxs; // the space it takes on its way
};

// Those of the current level. None of them stands in the way afterwards.
std::vector<NavLift> FindLifts();
