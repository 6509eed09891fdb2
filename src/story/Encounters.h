#pragma once

#include <cstdint>

class Entity;

// What people of several chapters do when the player comes too near.

// They chase him from their own place. True while they take no notice of him.
bool GuardPlace(Entity& character, Entity& player);
// To the farthest shelter of this kind that isn't near.
void RunToShelter(Entity& character, Entity& player, int32_t shelterKind);
// Hagen and Ruul, the foreman's helpers.
void SendHelpersAgainst(Entity& victim);
