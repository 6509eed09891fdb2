#pragma once

#include "foundation/Vector.h"
#include "support/player/Foes.h"

#include <span>

// Where the scripted player stands in a fight, and how.
struct Stand {
    Vector3 place;
    bool crouches = false;
};

struct Resolve {
    float worthOfShot = 0; // at one of his foes, in health
    bool mayCrouch = true;
};

// Of the places that he gets to in a straight line, the one that costs him least, with the way there.
Stand ChooseStand(std::span<const Foe> foes, Resolve resolve, const Stand& sofar);
