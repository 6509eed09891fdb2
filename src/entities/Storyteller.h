#pragma once

#include "entities/Chapter.h"
#include "foundation/Service.h"

#include <cstdint>

// What the player does that may mean something to an objective or hide a keepsake.
enum class Deed {
    DoorUsed,
    SwitchUsed,
    WallBroken,
    LockTried, // item: the key that fits; 0: none does
    Unlocked,  // item: the key
    ItemTaken, // item
    ItemGiven, // item: to a gate that asks for it
    CounterUsed,
    VolumeTouched,
    SecretFound,
    LockOpened, // by a pickup that opens locks
    PropPlayed,
    PersonLost, // somebody has died, or has seen a crime and speaks with the player no more
};

// Where a recording or a film has brought the story.
enum class StoryEvent : int32_t {
    None,
    VaultKeyMentioned,
    BellsMentioned,
    BellsExplained,
    FuseMentioned,
    FilmOfCopper,
    FilmOfDune,
    FilmOfEmber,
    LastHallMentioned,
    LastHallReached,
    GameFinished,
};

// What the rooms below tell the story, and ask of it.
class Storyteller {
public:
    virtual ~Storyteller() = default;

    // The current chapter, which can have its own say in much of what happens.
    virtual Chapter& Now() = 0;

    // Of the player; once. The journal, objectives and the chapter hear of it.
    virtual void SetStoryFlag(int32_t flag) = 0;
    // The HUD shows that there is news in the journal.
    virtual void ShowJournalSign() = 0;
    // None when he isn't here or dead. People go by CharacterNames.h.
    virtual Character* FindCharacter(int32_t person) const = 0;

    // --- What the player has achieved
    virtual void OnDeed(Deed deed, Entity& thing, Entity* doer, int32_t item = 0) = 0;
    virtual void OnStoryEvent(StoryEvent event) = 0;
    virtual void Unlock(uint64_t achievement) = 0;
};

inline Storyteller& Story() {
    return The<Storyteller>();
}
