#pragma once

#include "foundation/Vector.h"
#include "support/Foes.h"

#include <span>

// Where the scripted player stands in a fight, and how.
struct Stand {
    Vector3 place;
    bool crouches = false;
};

// Of the places that he gets to in a straight line, the one that costs him least, with the way there. A shot at one of
// his foes is worth so much health to him.
Stand ChooseStand(std::span<const Foe> foes, float worthOfShot, const Stand& sofar);
