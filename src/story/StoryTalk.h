#pragma once

#include "entities/Chapter.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "story/StoryVoices.h"

#include <cstdint>

// A character that speaks to somebody, mostly to the player: what all talks of the story are made of. The player's
// deeds are story flags.
class StoryTalk {
public:
    explicit StoryTalk(Character& speaker, Character& listener = *Player());

    Character& speaker;
    Character& listener;
    Relation* relation; // none when the two never met

    // Who speaks turns to whom he speaks to.
    void Say(const Lines& lines) const;
    // One after the other, for whoever has something to tell. Who has told all waits until he is asked, or has news.
    void SayInTurn(const Lines& lines) const;
    // The player has just spoken to him.
    bool IsAsked() const;

    bool Has(int32_t flag) const;
    void Set(int32_t flag) const;
    // As if it never happened.
    void Forget(int32_t flags) const;
    // The first time only; false afterwards.
    bool SayOnce(int32_t flag, const Lines& lines) const;

    int32_t& Carried(int32_t item) const;
    bool HasItem(int32_t item) const { return Carried(item) != 0; }
    // What the character has carried for the player.
    void Give(int32_t item, int32_t amount = 0) const;

    // The player's next words are the answer. With none he says what he likes.
    void Ask(Question question) const;
    // What he answered within the last seconds, once.
    TalkAnswer TakeAnswer() const;
    // His last answer was a no, however long ago.
    bool WasRefused() const;
    static void ForgetAnswer();

    bool HasRelationFlag(int32_t flag) const;
    bool IsAtFault() const;
    // The player's last word was a friendly one: he is sorry.
    bool Apologizes() const;
    void Forgive() const;
    // Forgives him with civil words if he is sorry.
    bool AnswerOffence(const Lines& civil, const Lines& sharp) const;
    // The speaker bears the listener no grudge any more.
    void CalmDown() const;
    // Once the player has put his weapon away.
    void CalmDownIfUnarmed() const;
    void PaceSpeech(float seconds) const;
    // One of them; within 0 seconds: just now.
    static bool WasSaidWithin(const Lines& lines, float seconds);

    // The speaker comes along; the player's usual words to him do the rest.
    void CountAsFollower() const;
    // The same without words.
    void Join() const;

private:
    void FaceListener() const;
};
