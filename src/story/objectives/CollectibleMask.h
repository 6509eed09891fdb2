#pragma once

#include "foundation/Service.h"

#include <cstdint>

class Entity;

// Which of the 22 hidden collectibles the player has found. They are moments of play that the entities report.
class CollectibleMask {
public:
    uint64_t foundMask = 0;

    void MarkFound(uint64_t id);
    void Reset() { foundMask = 0; }

    void CheckBrushDestroyed(const Entity& brush, const Entity* attacker);
    void CheckDoor34Use(const Entity& door, const Entity* user);
    void CheckDoor35Use(const Entity& door, const Entity* user);
    void CheckMover33Use(const Entity& mover, const Entity* user);
    void CheckKeyUnlock(const Entity& player, const Entity& opened, int32_t keyItem);
    void CheckProp131(const Entity& prop);
    void CheckTrigger184(const Entity& trigger, const Entity* toucher);
    void CheckKind183Event(const Entity& spot);
};

inline CollectibleMask& Collectibles() {
    return *service<CollectibleMask>;
}
