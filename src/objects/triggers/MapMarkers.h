#pragma once

#include "entities/Entity.h"
#include "entities/Kinds.h"

// Points of a map that others look for: where companions arrive, where small animals appear, and other places.
class MapMarker : public Entity {
public:
    MapMarker(int32_t kind, const MapKeys& keys);
};

// Where the player begins. One without a label is the map's own start.
class PlayerStart : public Entity {
public:
    static constexpr int32_t Kind = Kinds::PlayerStart;

    PlayerStart(const MapKeys& keys);
};

namespace MarkerOption {
inline constexpr int32_t ReachedAtOnce = 1; // lifts don't travel to it
} // namespace MarkerOption

// How a train travels from a point to the next one; 0: as it did before.
struct Leg {
    float speed = 0;
    float seconds = 0; // of a train that turns, in place of a speed
    float acceleration = 0, deceleration = 0;
    Vector3 turn; // degrees
};

// A point that only its label makes useful. Lifts and trains travel from one to the other.
class Marker : public Entity {
public:
    static constexpr int32_t Kind = Kinds::Marker;

    Marker(const MapKeys& keys);

    Leg leg;
};
