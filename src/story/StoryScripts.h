#pragma once

#include "foundation/Service.h"

#include <array>
#include <cstdint>
#include <span>
#include <string_view>

class Entity;
class StoryTalk;
struct ActorRelation;

// An entry of the journal. Its text has the key objective_CHAPTER_ROW.
struct StoryLine {
    int32_t flagMask = 0; // the story flag that opens it
    bool isCurrent = false;
};

// What the story makes of the player's deeds, chapter by chapter. Its memory are the player's story flags, the
// relations of characters, and what everybody carries. Each chapter handles what it is interested in; all else has its
// usual course.
class StoryScripts {
public:
    StoryScripts();

    // --- Flags and journal
    void ResetFlags();
    // Once; the journal, objectives and the chapter hear of it.
    void SetStoryFlag(Entity& player, int32_t flag);
    static void ForgetFlags(Entity& player, int32_t flags);
    // The current chapter's journal.
    std::span<StoryLine> GetVariantFlags();
    // The HUD shows that the story has got on.
    void CompleteChapterStep();

    // --- Characters
    void AssignCharacter(Entity& entity, int32_t number);
    // The living character of that number, none when he isn't here.
    Entity* FindCharacter(int32_t number) const;
    // As subtitles name him.
    static std::string_view DisplayName(int32_t number);
    // A named character gets his number.
    void ResolveCharacterName(Entity& character);

    // --- What the current chapter makes of...
    void RunMonsterSpawnHook(Entity& character);
    // ...one character noticing another. True when that is all there is to it.
    bool RunActorPairHook(Entity& character, Entity& other, ActorRelation& relation);
    // ...a character that would speak to another, or has somebody in its line of fire. True when it does otherwise.
    bool RunTargetHook(Entity& character, Entity& other, int32_t occasion);
    // ...the frames of a move that belongs to the story.
    void RunNpcFrameEventHook(Entity& character);
    // ...the end of one.
    void RunNpcAiRoutineHook(Entity& character);
    void Chapter1NpcSpawnAction(Entity& character);
    // ...somebody who arrives at a point with a step of the story.
    void RunSequenceStepHook(Entity& character, std::string_view step);
    // ...somebody in one of its volumes.
    void RunFigureTouchHook(Entity& volume, Entity& toucher);
    // ...somebody using a character, or its death. True when there is no more to it.
    bool RunNpcDeathOrUseHook(Entity& character, Entity* other, Entity* activator);
    void RunKilledHook(Entity& victim);
    void RunKeyItemHook(int32_t item, Entity& receiver);
    void RunInteractHook(Entity& player, Entity* target, int32_t mode);
    // ...insults to the guide (character 18).
    void RunPlayerCommandHookB(Entity& player, ActorRelation& relation);
    // False when the story takes the player's words into its own hands.
    bool RunNpcReactionHookA(Entity& player, Entity& character);
    void RunNpcReactionHookB(Entity& player, Entity& character);
    bool RunNpcReactionHookC(Entity& player, Entity& character);
    // The player in the volume where he hands something in. True when the story has taken it.
    bool Chapter1TriggerAction(Entity& player, Entity& volume);

    // The player answers a question (TalkPieces.cpp): 1 for yes, 2 for no.
    void PlayerTalk(int32_t piece, Entity& player, Entity& character, int32_t answer);

private:
    bool MarkCurrentObjective(int32_t flag);

    static constexpr size_t Chapters = 6, LongestJournal = 13;
    std::array<std::array<StoryLine, LongestJournal>, Chapters> journals;
};

inline StoryScripts& Story() {
    return *service<StoryScripts>;
}
