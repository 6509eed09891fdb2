#pragma once

#include "foundation/Vector.h"

class Character;
class Entity;

// Where characters may put their feet.

// One that has stopped where its box hangs on an edge, or on the stair behind, comes back over it, and down from a
// post.
void KeepFooting(Character& character);
// Nobody wades in out of his depth, unless he follows somebody through. Into lava nobody does.
bool IsTooDeep(const Entity& entity, Vector3 place);
