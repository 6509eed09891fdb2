#pragma once

#include "foundation/Vector.h"

#include <string>
#include <vector>

namespace engine {
struct LaunchOptions;
}

// What the program's start needs of the game.

// Makes the scenes `Boot` and `Main` known to the engine.
void RegisterScenes();
// Loads the scene in which a run begins; with a map among the options, the game starts there at once.
void LoadFirstScene(const engine::LaunchOptions& options);

// How a run has ended, for the closing line of a headless one.
struct RunFigures {
    std::string map; // empty in the front end
    float levelTime = 0;
    std::vector<float> stepCosts{}; // seconds that each fixed step took
    int entities = 0;
    Vector3 playerPosition;
    int playerHealth = 0;
    std::string carried = "nothing"; // or such as "pistol, 30 bullets"
};
RunFigures GetRunFigures();
