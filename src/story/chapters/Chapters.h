#pragma once

#include "entities/Chapter.h"

#include <cstdint>
#include <string_view>

class StoryTalk;

// The chapters of the game, and what each of them has its own say in. Their questions are explained in
// entities/Chapter.h.

// Guide Merrow sells the way through a locked door in every chapter but the fifth (GuideOffer.cpp). What a chapter
// overrides of this, it leaves to this first.
class ChapterWithGuide : public Chapter {
public:
    bool Greet(Entity& speaker, Entity& listener) override;
    bool FaceOffender(Entity& speaker, Entity& listener) override;
    void HearAnswer(Entity& character, Question question, TalkAnswer answer) override;
    void OffendGuide(ActorRelation& relation) override;
    void Prepare(Entity& character) override;
    bool Meet(Entity& character, Entity& other, ActorRelation& relation) override;

protected:
    struct Offer {
        int32_t chapter;
        int32_t met, made, paid; // story flags
        int32_t introduction;    // line
        Question question;
    };
    explicit ChapterWithGuide(const Offer& offer) : offer(offer) {}

private:
    void OpenHisDoor() const;
    void MakeOffer(const StoryTalk& talk) const;
    void TakeMoney(const StoryTalk& talk) const;
    void Chat(const StoryTalk& talk) const;

    const Offer offer;
};

class Chapter1 : public ChapterWithGuide {
public:
    Chapter1();

    // Chapter1Talk.cpp
    bool Greet(Entity& speaker, Entity& listener) override;
    bool FaceOffender(Entity& speaker, Entity& listener) override;
    bool AnswerPlayer(Entity& character) override;
    void HearAnswer(Entity& character, Question question, TalkAnswer answer) override;
    void NoteItem(Entity& player, int32_t item) override;
    void NoteUnarmed(Entity& player) override;
    void NoteKiller(const Entity& killer) override;

    // Chapter1Relations.cpp
    bool Meet(Entity& character, Entity& other, ActorRelation& relation) override;
    void FindInLineOfFire(Entity& character, Entity& other) override;
    void TouchVolume(Entity& volume, const Entity& toucher) override;

    // Chapter1Scenes.cpp
    void PlayStep(Entity& character, std::string_view step) override;
    void RiseAgain(Entity& character) override;
    bool GoToTheDead(Entity& character, Entity* other) override;
    bool HandIn(Entity& player, Entity& volume) override;
};

class Chapter2 : public ChapterWithGuide {
public:
    Chapter2();

    // Chapter2Talk.cpp
    bool Greet(Entity& speaker, Entity& listener) override;
    bool FaceOffender(Entity& speaker, Entity& listener) override;
    void HearAnswer(Entity& character, Question question, TalkAnswer answer) override;
    void Prepare(Entity& character) override;
    bool Meet(Entity& character, Entity& other, ActorRelation& relation) override;
    void NoteItem(Entity& player, int32_t item) override;
    void NoteUnarmed(Entity& player) override;

    // Chapter2Companions.cpp
    bool AnswerPlayer(Entity& character) override;
    void NoteCompanion(const Entity& character) override;
    bool TakesDoorOrders(const Entity& character) override;
    void PointAt(const Entity& target) override;
    void WalkToGoal(Entity& character) override;
    void LeaveGoal(Entity& character) override;
    void RememberDead(const Entity& victim) override;

private:
    static void OpenWithoutOpeners();
};

class Chapter3 : public ChapterWithGuide {
public:
    Chapter3();

    bool Greet(Entity& speaker, Entity& listener) override;
    bool FaceOffender(Entity& speaker, Entity& listener) override;
    bool AnswerPlayer(Entity& character) override;
    bool Meet(Entity& character, Entity& other, ActorRelation& relation) override;
    void RememberDead(const Entity& victim) override;
    void NoteItem(Entity& player, int32_t item) override;
};

class Chapter4 : public ChapterWithGuide {
public:
    Chapter4();

    // Chapter4Talk.cpp
    bool Greet(Entity& speaker, Entity& listener) override;
    bool FaceOffender(Entity& speaker, Entity& listener) override;
    bool Meet(Entity& character, Entity& other, ActorRelation& relation) override;

    // Chapter4Companion.cpp
    void Prepare(Entity& character) override;
    bool AnswerPlayer(Entity& character) override;
    bool TakesDoorOrders(const Entity& character) override;
    void PointAt(const Entity& target) override;
    void WalkToGoal(Entity& character) override;
    void LeaveGoal(Entity& character) override;
    void RememberDead(const Entity& victim) override;
    void TouchVolume(Entity& volume, const Entity& toucher) override;
};

class Chapter5 : public Chapter {
public:
    bool Greet(Entity& speaker, Entity& listener) override;
    bool FaceOffender(Entity& speaker, Entity& listener) override;
};

class Chapter6 : public ChapterWithGuide {
public:
    Chapter6();

    bool Greet(Entity& speaker, Entity& listener) override;
    bool FaceOffender(Entity& speaker, Entity& listener) override;
    bool AnswerPlayer(Entity& character) override;
    void HearAnswer(Entity& character, Question question, TalkAnswer answer) override;
    bool Meet(Entity& character, Entity& other, ActorRelation& relation) override;
    void RememberDead(const Entity& victim) override;
};
