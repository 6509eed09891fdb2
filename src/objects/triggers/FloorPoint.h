#pragma once

#include "entities/Entity.h"

// A place on the floor, as big as a man and seen by nobody, where characters are sent: their guard post, where the
// story wants them, or just a name.
class FloorPoint : public Entity {
public:
    FloorPoint(int32_t kind, const MapKeys& keys);
};
