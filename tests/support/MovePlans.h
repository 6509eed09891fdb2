#pragma once

#include "objects/movers/Mover.h"

// Where a door, a lift or a button is on its way.
inline const MovePlan& PlanOf(const Entity* mover) {
    return static_cast<const Mover*>(mover)->movePlan;
}

inline MoverState StateOf(const Entity* mover) {
    return PlanOf(mover).state;
}
