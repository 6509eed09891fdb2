#pragma once

#include "foundation/Service.h"

#include <cstdint>

class Entity;
enum class Deed;

// Which of the 22 hidden keepsakes the player has found. They are moments of play that the entities report.
class KeepsakeTracker {
public:
    uint64_t foundMask = 0;

    void MarkFound(uint64_t id);
    void Reset() { foundMask = 0; }

    void OnDeed(Deed deed, const Entity& thing, const Entity* doer, int32_t item);
};

inline KeepsakeTracker& Keepsakes() {
    return The<KeepsakeTracker>();
}
