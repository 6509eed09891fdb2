#pragma once

#include "foundation/Vector.h"

#include <cstdint>
#include <optional>

class Character;
class Entity;

// Where a character goes in a fight; none when it finds no place.

// Which places out of a threat's sight it looks for.
enum class Cover : int32_t {
    Anywhere = 0,
    Farthest = -1, // as far from the threat as can be
    Nearest = 1,   // not much farther from it than now
};

// From where the character sees the enemy, and with a blade gets on to him.
std::optional<Vector3> FindOutlookNode(Character& character, Entity& enemy);
std::optional<Vector3> FindCoverNode(Character& character, Entity* threat, Cover mode);
// From where the character sees the enemy, by a way on which none of its comrades stands or lies. Only if one does on
// the usual way.
std::optional<Vector3> FindWayRound(Character& character, Entity& enemy);
