#pragma once

#include "entities/Kinds.h"
#include "objects/movers/DoorMover.h"

// A sliding door.
class SlidingDoor : public DoorMover {
public:
    static constexpr int32_t Kind = Kinds::SlidingDoor;

    SlidingDoor(const MapKeys& keys);

    void ListSaved(SavedFields& saved) override;

private:
    void Init(int32_t inset);
};

// A door that turns on a hinge, away from whoever opens it.
class TurningDoor : public DoorMover {
public:
    static constexpr int32_t Kind = Kinds::TurningDoor;

    TurningDoor(const MapKeys& keys);

    void ForceClosed() override;

private:
    void Init(int32_t degrees);
};

// A bridge or a hatch: slides slowly, and each use sends it to its other end.
class SlidingBridge : public DoorMover {
public:
    static constexpr int32_t Kind = Kinds::SlidingBridge;

    SlidingBridge(const MapKeys& keys);

private:
    void Init(int32_t inset);
};
