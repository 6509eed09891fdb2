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

// A point that only its label makes useful.
class Marker : public Entity {
public:
    static constexpr int32_t Kind = Kinds::Marker;

    Marker(const MapKeys& keys);
};
