#pragma once

#include "entities/Storyteller.h"
#include "story/chapters/Chapters.h"

#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

// An entry of the journal. Its text has the key objective_CHAPTER_ROW.
struct JournalEntry {
    int32_t flag = 0;             // of the story, that opens it
    uint64_t objective = 0;       // ends it, done or failed
    int32_t endFlags = 0;         // each of them ends it
    int32_t item = 0;             // it ends when he carries this no more
    std::string_view lastLevel{}; // it ends behind this one; a chapter's levels are named in their order
    bool isCurrent = false;

    // The player has come far enough to read it, and it is still so.
    bool IsOpen() const;
};

// How far the player has got in the story: his flags, the journal, and the chapters themselves.
class StoryProgress : public Storyteller {
public:
    StoryProgress();
    // For a game that begins, or goes on from a save: also what he has found and was asked for.
    void Reset();

    Chapter& Now() override;

    // --- Flags and journal
    void SetStoryFlag(int32_t flag) override;
    // The current chapter's journal.
    std::span<JournalEntry> Journal();
    // The line of that flag, or with 0 the chapter's aim. False when there is none.
    bool MarkJournalLine(int32_t flag);
    int32_t CurrentJournalFlag();
    void ShowJournalSign() override;

    Character* FindCharacter(int32_t person) const override;

    void OnDeed(Deed deed, Entity& thing, Entity* doer, int32_t item) override;
    void OnStoryEvent(StoryEvent event) override;
    void Unlock(uint64_t achievement) override;

private:
    std::vector<std::vector<JournalEntry>> journals; // of each chapter

    HomeChapter home; // and that of a map without a story
    AmberChapter first;
    BirchChapter second;
    CopperChapter third;
    DuneChapter fourth;
    EmberChapter fifth;
    FjordChapter sixth;
};

inline StoryProgress& Progress() {
    return The<StoryProgress>();
}
