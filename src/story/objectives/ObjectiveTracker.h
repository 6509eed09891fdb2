#pragma once

#include "foundation/Service.h"

#include <cstdint>

enum class Deed;
class Entity;
class PlayerCharacter;
enum class StoryEvent : int32_t;

// Objectives are single bits; each mask says which of them are in that state.
struct ObjectiveMasks {
    uint64_t activeMask = 0;
    uint64_t failedMask = 0;
    uint64_t completedMask = 0;
};

// The player's objectives: story and entities start, complete and fail them, the HUD shows them.
class ObjectiveTracker {
public:
    ObjectiveMasks masks;

    void StartObjective(uint64_t id);
    void CompleteObjective(uint64_t id);
    void FailObjective(uint64_t id);
    bool IsActive(uint64_t id) const { return (masks.activeMask & id) != 0; }
    // Shows the active ones again after a load.
    void RestorePopups();
    // Entering another part of the story ends what is active or failed.
    void ClearMasks();
    // For a new game.
    void Reset();

    // What the game reports.
    void OnStoryEvent(StoryEvent event);
    void OnStoryFlag(PlayerCharacter& player, int32_t chapter, int32_t flag);
    void OnDeed(Deed deed, Entity& thing, Entity* doer, int32_t item);

private:
    // Takes the objective from the active ones into `ended`.
    void End(uint64_t id, uint64_t& ended, bool succeeded);
    // Whom it leads to may be lost before the player hears of him.
    void StartErrand(uint64_t id);
    void GiveUpErrandsTo(int32_t person);
    void UseDoor(Entity& door, Entity* user);
    void TryLock(PlayerCharacter& player, const Entity& locked, int32_t key); // 0: no key fits
    void Unlock(int32_t key);
    // A flag that the player didn't have, chapter by chapter.
    void NoteInAmber(PlayerCharacter& player, int32_t flag);
    void NoteInBirch(PlayerCharacter& player, int32_t flag);
    void NoteInCopper(PlayerCharacter& player, int32_t flag);
    void NoteInDune(PlayerCharacter& player, int32_t flag);
    void NoteInEmber(PlayerCharacter& player, int32_t flag);
    void NoteInFjord(PlayerCharacter& player, int32_t flag);
};

inline ObjectiveTracker& Objectives() {
    return The<ObjectiveTracker>();
}
