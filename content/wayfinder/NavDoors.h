#pragma once

#include "wayfinder/NavSpots.h"

#include <array>
#include <optional>
#include <vector>

class Entity;

// A shut door that people open by a button beside it.
struct NavDoor {
    struct End {
        NavSpot spot;                     // before it or behind it
        std::optional<int16_t> buttonYaw; // toward the button there, if there is one
    };
    std::array<End, 2> ends;
};

// Those of the current level, which stand in the way afterwards.
std::vector<NavDoor> FindDoors();
