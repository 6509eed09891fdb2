#pragma once

#include "foundation/Vector.h"

class Entity;

// Where characters may put their feet.

// One that has stopped where its box hangs on an edge comes back over the floor, and down from a post.
void KeepFooting(Entity& character);
// Nobody wades in out of his depth, unless he follows somebody through.
bool IsTooDeep(const Entity& entity, Vector3 place);
