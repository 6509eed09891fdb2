#pragma once

#include <cstdint>

class Entity;

// Which of the 22 hidden collectibles the player has found. They are moments of play that the entities report.
class CollectibleMask {
public:
    uint64_t foundMask = 0;

    void MarkFound(uint64_t id);
    void Reset();

    void CheckBrushDestroyed(Entity& brush, Entity* attacker);
    void CheckDoor34Use(Entity& door, Entity* user);
    void CheckDoor35Use(Entity& door, Entity* user);
    void CheckMover33Use(Entity& mover, Entity* user);
    void CheckKeyUnlock(Entity& player, Entity& opened, int32_t keyItem);
    void CheckProp131(Entity& prop);
    void CheckTrigger184(Entity& trigger, Entity* toucher);
    void CheckKind183Event(Entity& spot);
};
