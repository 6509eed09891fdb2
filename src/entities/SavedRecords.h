#pragma once

#include <cstdint>

// By which numbers saves find the records that several kinds share. One that a single kind has bears that kind's.
namespace SavedRecord {
enum : int32_t {
    Entity = 0,
    RoutePoint = 1,
    Actor = 299,
    Mover = 300,
    Pickup = 301,
    Film = 302,
    MovePlan = 303,
    Flame = 304,
    Light = 305,
    BurstingProp = 306,
    ExplosiveProp = 307,
    Crate = 308,
    Trigger = 309,
    Door = 310,
    Route = 312,
};
} // namespace SavedRecord
