/*
 * Declares the chapters as sets of overrides on a common Chapter interface, with the guide's sale
 * put in between as a base class for those that have him. A chapter with a guide hands its story
 * flags, lines and question to that base once, in its constructor. The chapters declare no data
 * members of their own, so what has happened must be remembered elsewhere, as in story flags.
 * Where an override returns bool, the implementations use true for a matter settled and false to
 * leave it to the caller.
 */
#pragma once

#include "entities/Chapter.h"
#include "world/speech/Occasions.h"

#include <cstdint>
#include <string_view>

// Only references to it appear below, so the name is enough and the header needn't include
// StoryTalk.h.
class StoryTalk;

// The chapters of the game, and what each of them has its own say in. Their questions are explained in
// entities/Chapter.h.

// Guide Merrow sells the way through a locked door in every chapter but the fifth (GuideOffer.cpp). What a chapter
// overrides of this, it leaves to this first.
class ChapterWithGuide : public Chapter {
public:
    // An override calls this first and stops at true. Going on after true would let a second
    // person's talk follow the guide's in the same call.
    bool Greet(Character& speaker, Character& listener) override;
    bool FaceOffender(Character& speaker, Character& listener) override;
    // Returns nothing, unlike Greet, so an override can't tell whether the guide has used the
    // answer. It has to compare the question itself before acting.
    void HearAnswer(Character& character, Question question, TalkAnswer answer) override;
    void TakeOffence(Character& character, Relation& relation) override;
    // Here too an override goes on after the call in any case and picks its own people by their
    // person number.
    void Prepare(Character& character) override;
    bool Meet(Character& character, Character& other, Relation& relation) override;

protected:
    // All that differs in the sale from chapter to chapter. The constructors fill it by field
    // name, in the order of declaration, which designated initializers require: a field moved here
    // has to move there too.
    struct Offer {
        int32_t chapter;
        // Each chapter passes flags from its own set, so a deal made in one doesn't count as made
        // in another.
        int32_t met, made, paid; // story flags
        Lines introduction;
        Question question;
    };
    // Protected, so only a derived chapter can supply an offer.
    explicit ChapterWithGuide(const Offer& offer) : offer(offer) {}

private:
    // These four are const and so can't note progress in the chapter object.
    void OpenHisDoor() const;
    void MakeOffer(const StoryTalk& talk) const;
    void TakeMoney(const StoryTalk& talk) const;
    void Chat(const StoryTalk& talk) const;

    // A copy, not a reference: the constructors pass a temporary, which is gone once construction
    // ends. Being const, it also rules out assigning one chapter to another.
    const Offer offer;
};

class AmberChapter : public ChapterWithGuide {
public:
    static constexpr int32_t Number = 1;

    AmberChapter();

    // AmberTalk.cpp
    bool Greet(Character& speaker, Character& listener) override;
    bool FaceOffender(Character& speaker, Character& listener) override;
    void HearAnswer(Character& character, Question question, TalkAnswer answer) override;
    void NoteItem(int32_t item) override;
    void NoteUnarmed() override;
    void NoteKiller(const Character& killer) override;

    // AmberRelations.cpp
    bool Meet(Character& character, Character& other, Relation& relation) override;
    void FindInLineOfFire(Character& character, Character& other) override;
    void TouchVolume(Entity& volume, const Character& toucher) override;

    // AmberScenes.cpp
    void Prepare(Character& character) override;
    void RememberDead(const Character& victim) override;
    void PlayStep(Character& character, std::string_view step) override;
    void RiseAgain(Character& character) override;
    bool GoToTheDead(Character& character, Character* other) override;
    bool HandIn(PlayerCharacter& player, Entity& volume) override;
};

class BirchChapter : public ChapterWithGuide {
public:
    static constexpr int32_t Number = 2;

    BirchChapter();

    // BirchTalk.cpp
    bool Greet(Character& speaker, Character& listener) override;
    bool FaceOffender(Character& speaker, Character& listener) override;
    void HearAnswer(Character& character, Question question, TalkAnswer answer) override;
    void Prepare(Character& character) override;
    bool Meet(Character& character, Character& other, Relation& relation) override;
    void NoteItem(int32_t item) override;
    void NoteUnarmed() override;

    // BirchCompanions.cpp
    bool AnswerPlayer(Character& character) override;
    void NoteCompanion(const Character& character) override;
    bool TakesDoorOrders(const Character& character) override;
    void PointAt(const Entity& target) override;
    void WalkToGoal(Character& character) override;
    void LeaveGoal(Character& character) override;
    void RememberDead(const Character& victim) override;

private:
    static void OpenWithoutOpeners();
};

class CopperChapter : public ChapterWithGuide {
public:
    static constexpr int32_t Number = 3;

    CopperChapter();

    bool Greet(Character& speaker, Character& listener) override;
    bool FaceOffender(Character& speaker, Character& listener) override;
    bool AnswerPlayer(Character& character) override;
    bool Meet(Character& character, Character& other, Relation& relation) override;
    void RememberDead(const Character& victim) override;
    void NoteItem(int32_t item) override;
};

// The two halves share Yusra's flight: DuneTalk.cpp sends her to the door, and WalkToGoal and
// LeaveGoal in DuneCompanion.cpp take her through it. A change to one needs a look at the other.
class DuneChapter : public ChapterWithGuide {
public:
    static constexpr int32_t Number = 4;

    DuneChapter();

    // DuneTalk.cpp
    bool Greet(Character& speaker, Character& listener) override;
    bool FaceOffender(Character& speaker, Character& listener) override;
    bool Meet(Character& character, Character& other, Relation& relation) override;

    // DuneCompanion.cpp
    void Prepare(Character& character) override;
    bool AnswerPlayer(Character& character) override;
    bool TakesDoorOrders(const Character& character) override;
    void PointAt(const Entity& target) override;
    void WalkToGoal(Character& character) override;
    void LeaveGoal(Character& character) override;
    void RememberDead(const Character& victim) override;
    void TouchVolume(Entity& volume, const Character& toucher) override;
};

// Derived from Chapter directly, so its overrides have no guide to ask first.
class EmberChapter : public Chapter {
public:
    static constexpr int32_t Number = 5;

    bool Greet(Character& speaker, Character& listener) override;
    bool FaceOffender(Character& speaker, Character& listener) override;
    bool AnswerPlayer(Character& character) override;
};

class FjordChapter : public ChapterWithGuide {
public:
    static constexpr int32_t Number = 6;

    FjordChapter();

    bool Greet(Character& speaker, Character& listener) override;
    bool FaceOffender(Character& speaker, Character& listener) override;
    bool AnswerPlayer(Character& character) override;
    void HearAnswer(Character& character, Question question, TalkAnswer answer) override;
    bool Meet(Character& character, Character& other, Relation& relation) override;
    void RememberDead(const Character& victim) override;
};

// When all is over, the doctor comes to meet the player in the garden.
class HomeChapter : public Chapter {
public:
    bool AnswerPlayer(Character& character) override;
    void Prepare(Character& character) override;
    bool Meet(Character& character, Character& other, Relation& relation) override;
};
