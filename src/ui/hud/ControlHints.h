#pragma once

#include <cstdint>

namespace engine {
class Painter;
}

// Tells a newcomer the controls, one after another, on his way to the town. Each stays until he has used it.
class ControlHints {
public:
    void Restart() { *this = {}; }
    void Update();
    void Draw(engine::Painter& painter) const;

private:
    int32_t current = -1; // row of the hints; -1: none
    uint32_t learned = 0; // a bit for each row
    float changeTime = 0; // game time since when it is shown or hidden
};
