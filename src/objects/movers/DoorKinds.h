#pragma once

#include "entities/Kinds.h"
#include "objects/movers/DoorMover.h"

namespace SlidingDoorOption {
inline constexpr int32_t OpensByContact = 0x2; // for the player too
inline constexpr int32_t SeeThrough = 0x80;
} // namespace SlidingDoorOption

// A sliding door.
class SlidingDoor : public DoorMover {
public:
    static constexpr int32_t Kind = Kinds::SlidingDoor;

    SlidingDoor(const MapKeys& keys);
};

namespace TurningDoorOption {
inline constexpr int32_t Reverse = 0x2;
inline constexpr int32_t SeeThrough = 0x4;
inline constexpr int32_t RollAxis = 0x40;
inline constexpr int32_t PitchAxis = 0x80;
} // namespace TurningDoorOption

// A door that turns on a hinge, away from whoever opens it.
class TurningDoor : public DoorMover {
public:
    static constexpr int32_t Kind = Kinds::TurningDoor;

    TurningDoor(const MapKeys& keys);
    bool IsRotating() const override { return true; }

    void ForceClosed() override;
};

// A bridge or a hatch: slides slowly, and each use sends it to its other end.
class SlidingBridge : public DoorMover {
public:
    static constexpr int32_t Kind = Kinds::SlidingBridge;
    static constexpr int32_t MachineSound = 1; // else it is silent; 2 is the same

    SlidingBridge(const MapKeys& keys);
    bool OpensByHand() const override { return false; }
    void Blocked(Entity*) override {} // it waits
};
