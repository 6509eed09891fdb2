#pragma once

#include <cstdint>
#include <string_view>

class Character;
class Entity;
class PlayerCharacter;
struct Relation;

// What people of the story ask the player. Saves keep the numbers.
enum class Question : int32_t {
    None,
    Drawing, // of Beggar Tom
    Work,    // for the quartermaster
    Coin,    // for Bosun Crake
    GuideInAmber,
    Passport, // for the abbot
    Debt,     // of the novice
    GuideInBirch,
    GuideInCopper,
    GuideInDune,
    BrassKey, // of Ranger Sten
    GuideInFjord,
};

// None stands for all words but yes and no. Saves keep the numbers.
enum class TalkAnswer : int32_t { None, Yes, No };

// What the story can have its own say in. Each chapter overrides what it is interested in (story/chapters); all else
// has its usual course. An answer of true always means that the chapter has seen to it, and nothing else happens.
class Chapter {
public:
    virtual ~Chapter() = default;

    // --- Talk
    // Somebody would speak to another one, mostly to the player...
    virtual bool Greet(Character& /*speaker*/, Character& /*listener*/) { return false; }
    // ...or to a player who has offended him.
    virtual bool FaceOffender(Character& /*speaker*/, Character& /*listener*/) { return false; }
    // The player speaks to a friend, who can be hired and takes orders otherwise.
    virtual bool AnswerPlayer(Character& /*character*/) { return false; }
    // The player answers what the character has asked him.
    virtual void HearAnswer(Character& /*character*/, Question /*question*/, TalkAnswer /*answer*/) {}
    // The player has insulted somebody.
    virtual void TakeOffence(Character& /*character*/, Relation& /*relation*/) {}

    // --- Characters
    // One begins its life in a level.
    virtual void Prepare(Character& /*character*/) {}
    // One notices another.
    virtual bool Meet(Character& /*character*/, Character& /*other*/, Relation& /*relation*/) { return false; }
    virtual void FindInLineOfFire(Character& /*character*/, Character& /*other*/) {}
    // Somebody has used the character, or it dies.
    virtual bool GoToTheDead(Character& /*character*/, Character* /*other*/) { return false; }
    virtual void RememberDead(const Character& /*victim*/) {}

    // --- Companions
    virtual void NoteCompanion(const Character& /*character*/) {}
    virtual bool TakesDoorOrders(const Character& /*character*/) { return false; }
    // The player has given such an order, and points at something.
    virtual void PointAt(const Entity& /*target*/) {}

    // --- Scenes
    // Somebody arrives at a point with a step of the story.
    virtual void PlayStep(Character& /*character*/, std::string_view /*step*/) {}
    // Every frame of a walk that the story has sent the character on.
    virtual void WalkToGoal(Character& /*character*/) {}
    // It has crouched there, and gets up.
    virtual void LeaveGoal(Character& /*character*/) {}
    // It has lain there after a collapse.
    virtual void RiseAgain(Character& /*character*/) {}

    // --- The player
    // Somebody is in a volume that leaves it to the story.
    virtual void TouchVolume(Entity& /*volume*/, const Character& /*toucher*/) {}
    // The player is where something has to be handed in.
    virtual bool HandIn(PlayerCharacter& /*player*/, Entity& /*volume*/) { return false; }
    // The player enters a map where weapons stay put away.
    virtual void NoteUnarmed() {}
    // Somebody kills the player.
    virtual void NoteKiller(const Character& /*killer*/) {}
    // He has taken something of the story.
    virtual void NoteItem(int32_t /*item*/) {}
};
