#pragma once

#include <cstdint>

class Character;
class Entity;

// What people of several chapters do when the player comes too near.

// They chase him from their own place. True while they take no notice of him.
bool GuardPlace(Character& character, Character& player);
// He hurries there, whatever else he is about.
void RunTo(Character& character, Entity& place);
// To the farthest shelter of this kind that isn't near.
void RunToShelter(Character& character, Character& player, int32_t shelterKind);
// Hagen and Ruul, the foreman's helpers.
void SendHelpersAgainst(Character& victim);
