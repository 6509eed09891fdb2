#pragma once

#include "entities/StoryHooks.h"

#include <array>
#include <cstdint>
#include <span>
#include <string_view>

class StoryTalk;

// An entry of the journal. Its text has the key objective_CHAPTER_ROW.
struct JournalEntry {
    int32_t flagMask = 0; // the story flag that opens it
    bool isCurrent = false;
};

// What the story makes of the player's deeds, chapter by chapter. Its memory are the player's story flags, the
// relations of characters, and what everybody carries. Each chapter handles what it is interested in; all else has its
// usual course.
class StoryScripts : public StoryHooks {
public:
    StoryScripts();

    // --- Flags and journal
    void ResetFlags();
    void SetStoryFlag(Entity& player, int32_t flag) override;
    static void ForgetFlags(Entity& player, int32_t flags);
    // The current chapter's journal.
    std::span<JournalEntry> Journal();
    // The line of that flag, or with 0 the chapter's aim. False when there is none.
    bool MarkJournalLine(int32_t flag);
    void CompleteChapterStep() override;

    // --- Characters
    void AssignCharacter(Entity& entity, int32_t person);
    Entity* FindCharacter(int32_t person) const override;
    // As subtitles name him.
    static std::string_view DisplayName(int32_t person);
    void ResolveCharacterName(Entity& character) override;

    void PrepareCharacter(Entity& character) override;
    bool MeetPair(Entity& character, Entity& other, ActorRelation& relation) override;
    bool Address(Entity& character, Entity& other, int32_t occasion) override;
    void PlayStoryFrame(Entity& character) override;
    void EndStoryMove(Entity& character) override;
    void SendToGoal(Entity& character) override;
    void PlayStep(Entity& character, std::string_view step) override;
    void TouchFigure(Entity& volume, Entity& toucher) override;
    bool GoToTheDead(Entity& character, Entity* other) override;
    void RememberDead(Entity& victim) override;
    void NoteItem(int32_t item, Entity& receiver) override;
    void PointAt(Entity& player, Entity& target) override;
    void OffendGuide(Entity& player, ActorRelation& relation) override;
    bool AnswerPlayer(Entity& player, Entity& character) override;
    void NoteCompanion(Entity& player, Entity& character) override;
    bool TakesDoorOrders(Entity& player, Entity& character) override;
    bool HandIn(Entity& player, Entity& volume) override;

    void PlayerTalk(int32_t question, Entity& player, Entity& character, int32_t answer) override;

    void OnDeed(Deed deed, Entity& thing, Entity* doer, int32_t item) override;
    void OnStoryEvent(StoryEvent event) override;
    void Unlock(uint64_t achievement) override;

private:
    static constexpr size_t ChapterCount = 6, LongestJournal = 13;
    std::array<std::array<JournalEntry, LongestJournal>, ChapterCount> journals;
};

inline StoryScripts& Chapters() {
    return The<StoryScripts>();
}
