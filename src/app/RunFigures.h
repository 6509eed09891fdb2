#pragma once

#include "foundation/Vector.h"

#include <string>

// How things stand in the game, for the closing line of a headless run and for whoever plays by a program.
struct RunFigures {
    std::string map; // empty in the main menu
    float levelTime = 0;
    int entities = 0;
    Vector3 playerPosition;
    int playerHealth = 0;
    std::string carried = "nothing"; // or such as "pistol, 30 bullets"
};
RunFigures GetRunFigures();
