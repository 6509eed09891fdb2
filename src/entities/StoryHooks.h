#pragma once

#include "foundation/Service.h"

#include <cstdint>
#include <string_view>

class Entity;
struct ActorRelation;

// What the player does that may mean something to an objective or hide a collectible.
enum class Deed {
    DoorUsed,
    SwitchUsed,
    WallBroken,
    LockTried, // item: the key that fits; -1: none does
    Unlocked,  // item: the key
    ItemTaken, // item
    ItemGiven, // item: to a gate that asks for it
    CounterUsed,
    VolumeTouched,
    SecretFound,
    LockOpened, // by a pickup that opens locks
    PropPlayed,
};

// Where a recording or a film has brought the story.
enum class StoryEvent : int32_t {
    None,
    VaultKeyMentioned,
    BellsMentioned,
    BellsExplained,
    FilmOfCopper,
    FilmOfDune,
    FilmOfEmber,
    LastHallMentioned,
    LastHallReached,
    GameFinished,
};

// Why the story is asked for words: a character has the player or somebody else before it, holds the player at fault,
// or has somebody in its line of fire.
namespace TalkOccasion {
inline constexpr int32_t Greeting = 0;
inline constexpr int32_t Fault = 2;
inline constexpr int32_t LineOfFire = 3;
} // namespace TalkOccasion

// What the rooms below ask of the story, whatever the chapter.
class StoryHooks {
public:
    virtual ~StoryHooks() = default;

    // Once; the journal, objectives and the chapter hear of it.
    virtual void SetStoryFlag(Entity& player, int32_t flag) = 0;
    // The HUD shows that the story has got on.
    virtual void CompleteChapterStep() = 0;
    // None when he isn't here or dead. People go by CharacterNames.h.
    virtual Entity* FindCharacter(int32_t person) const = 0;
    // A named character gets his number.
    virtual void ResolveCharacterName(Entity& character) = 0;

    // --- What the current chapter makes of...
    virtual void PrepareCharacter(Entity& character) = 0;
    // ...one character noticing another. True when that is all there is to it.
    virtual bool MeetPair(Entity& character, Entity& other, ActorRelation& relation) = 0;
    // ...a character that would speak to another, or has somebody in its line of fire. True when it does otherwise.
    virtual bool Address(Entity& character, Entity& other, int32_t occasion) = 0;
    // ...the frames of a move that belongs to the story.
    virtual void PlayStoryFrame(Entity& character) = 0;
    // ...the end of one.
    virtual void EndStoryMove(Entity& character) = 0;
    virtual void SendToGoal(Entity& character) = 0;
    // ...somebody who arrives at a point with a step of the story.
    virtual void PlayStep(Entity& character, std::string_view step) = 0;
    // ...somebody in one of its volumes.
    virtual void TouchFigure(Entity& volume, Entity& toucher) = 0;
    // ...somebody using a character, or its death. True when there is no more to it.
    virtual bool GoToTheDead(Entity& character, Entity* other) = 0;
    virtual void RememberDead(Entity& victim) = 0;
    virtual void NoteItem(int32_t item, Entity& receiver) = 0;
    virtual void PointAt(Entity& player, Entity& target) = 0;
    // ...insults to the guide.
    virtual void OffendGuide(Entity& player, ActorRelation& relation) = 0;
    // False when the story takes the player's words into its own hands.
    virtual bool AnswerPlayer(Entity& player, Entity& character) = 0;
    virtual void NoteCompanion(Entity& player, Entity& character) = 0;
    virtual bool TakesDoorOrders(Entity& player, Entity& character) = 0;
    // The player in the volume where he hands something in. True when the story has taken it.
    virtual bool HandIn(Entity& player, Entity& volume) = 0;
    // The player answers a question (TalkPieces.cpp): 1 for yes, 2 for no.
    virtual void PlayerTalk(int32_t question, Entity& player, Entity& character, int32_t answer) = 0;

    // --- What the player has achieved
    virtual void OnDeed(Deed deed, Entity& thing, Entity* doer, int32_t item = 0) = 0;
    virtual void OnStoryEvent(StoryEvent event) = 0;
    virtual void Unlock(uint64_t achievement) = 0;
};

inline StoryHooks& Story() {
    return The<StoryHooks>();
}
