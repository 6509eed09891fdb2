#pragma once

#include "entities/Entity.h"
#include "entities/Kinds.h"

class DoorMover;

// The unseen box around a door team that opens it for whoever comes near.
class DoorTriggerField : public Entity {
public:
    static constexpr int32_t Kind = Kinds::DoorTriggerField;

    DoorTriggerField();
    void Start(DoorMover& door, Vector3 mins, Vector3 maxs);
    void Touch(Entity* other, const Contact& contact) override;

private:
    float nextTouchTime = 0;
};
