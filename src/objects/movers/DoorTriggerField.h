#pragma once

#include "entities/Kinds.h"
#include "objects/movers/DoorMover.h"

// The unseen box around a door team that opens it for whoever comes near.
class DoorTriggerField : public DoorMover {
public:
    static constexpr int32_t Kind = Kinds::DoorTriggerField;

    DoorTriggerField();
    bool IsDoor() const override { return false; }
    bool OpensByHand() const override { return false; }

    void Start(DoorMover& door, Vector3 mins, Vector3 maxs);
    void Touch(Entity* other, const Contact& contact) override;
};
