#pragma once

#include "entities/Entity.h"

// A place on the floor, as big as a man and seen by nobody, where characters are sent: their guard post (6), where the
// story wants them (55, 58, 60, 61), or just a name (4, 12).
class FloorPoint : public Entity {
public:
    FloorPoint(int32_t kind, const MapKeys& keys);
};
