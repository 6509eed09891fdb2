#pragma once

#include "entities/Storyteller.h"
#include "story/chapters/Chapters.h"

#include <array>
#include <cstdint>
#include <span>

// An entry of the journal. Its text has the key objective_CHAPTER_ROW.
struct JournalEntry {
    int32_t flagMask = 0;   // the story flag that opens it
    uint64_t objective = 0; // that ends it, done or failed; 0: nothing does
    bool isCurrent = false;
};

// How far the player has got in the story: his flags, the journal, and the chapters themselves.
class StoryProgress : public Storyteller {
public:
    StoryProgress();

    Chapter& Now() override;

    // --- Flags and journal
    void SetStoryFlag(Character& player, int32_t flag) override;
    static void ForgetFlags(Character& player, int32_t flags);
    // The current chapter's journal.
    std::span<JournalEntry> Journal();
    // The line of that flag, or with 0 the chapter's aim. False when there is none.
    bool MarkJournalLine(int32_t flag);
    int32_t CurrentJournalFlag();
    void ResetJournal();
    void ShowJournalSign() override;

    Character* FindCharacter(int32_t person) const override;

    void OnDeed(Deed deed, Entity& thing, Entity* doer, int32_t item) override;
    void OnStoryEvent(StoryEvent event) override;
    void Unlock(uint64_t achievement) override;

private:
    static constexpr size_t ChapterCount = 6, LongestJournal = 13;
    std::array<std::array<JournalEntry, LongestJournal>, ChapterCount> journals;

    Chapter usual; // of a map without a story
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
