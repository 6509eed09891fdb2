#pragma once

#include "foundation/Vector.h"

// How somebody gets on who runs after another.
class RunProgress {
public:
    // Asked with each step. False when he has run on the spot for a while, or up and down before something: a crowd can
    // keep a fighter there for good. Whoever still turns round takes small steps.
    bool GetsOn(Vector3 place, bool turns, float now);
    // He turns back, and has done so just before: whoever he is after runs round the same thing.
    bool Wavers(Vector3 place, float now);

private:
    void BeginLeg(Vector3 place, float now);

    float stepTime = 0; // of the last step
    Vector3 lastPlace;  // where he got along, and when
    float lastTime = 0;
    Vector3 legStart, legDirection; // of the stretch that he runs straight on
    float legTime = 0, turnBackTime = 0;
};
