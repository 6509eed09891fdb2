#pragma once

#include "foundation/Vector.h"
#include "support/PlacesOnFoot.h"

#include <cstdint>
#include <optional>

class Entity;
class PlayersHands;

// What the player can use from a place, and whether he should.

enum class HandReach {
    Open, // a thing answers when he looks at its middle
    Past, // or at an edge or a corner of it, also from right before whatever hides the rest
};

void StandAt(PlayersHands& hands, const PlacesOnFoot::Place& place);
// If so he stands there, and looks at it.
bool IsAtHand(PlayersHands& hands, const Entity& usable, const PlacesOnFoot::Place& place, HandReach reach);
// What shuts the thing at hand in and leaves no room for an arm, but opens or vanishes later. It may be moved by this
// very thing, unless that is only reached past it.
const Entity* FindLid(Entity& usable, HandReach reach);
// The middle of a thing, or an edge or a corner, that he would see from there. `hiddenBy` is a ContentMask.
std::optional<Vector3> FindOpenPart(const Entity& thing, Vector3 eyes, float range, int32_t hiddenBy);
