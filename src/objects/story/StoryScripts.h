#pragma once

#include <cstdint>
#include <span>
#include <string_view>

class Entity;
struct ActorRelation;

// An entry of the journal. Its text has the key objective_CHAPTER_ROW.
struct StoryLine {
    int32_t flagMask = 0; // the story flag that opens it
    bool isCurrent = false;
};

// What the story makes of the player's deeds, chapter by chapter.
class StoryScripts {
public:
    void ResetFlags();
    // The current chapter's journal.
    std::span<StoryLine> GetVariantFlags();
    void AssignCharacter(Entity& entity, int32_t number);
    // The living character of that number, none when he isn't here.
    Entity* FindCharacter(int32_t number) const;
    // As subtitles name him.
    static std::string_view DisplayName(int32_t number);
    void SetStoryFlag(Entity& player, int32_t flag);
    // The HUD shows that the story has got on.
    void CompleteChapterStep();
    // The player in the volume where he hands something in. True when the story has taken it.
    bool Chapter1TriggerAction(Entity& player, Entity& volume);

    // A named character gets his number, and what goes with it.
    void ResolveCharacterName(Entity& character);

    // What the current chapter makes of...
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
    void RunPlayerCommandHookA(Entity& player, int32_t step);
    void RunPlayerCommandHookB(Entity& player, ActorRelation& relation);
    // False when the story takes the player's words into its own hands.
    bool RunNpcReactionHookA(Entity& player, Entity& character);
    void RunNpcReactionHookB(Entity& player, Entity& character);
    bool RunNpcReactionHookC(Entity& player, Entity& character);

    // Talks with those who have something to tell; the variant is the row the player chose.
    void PlayerTalkChapter1A(Entity& player, Entity& character, int32_t variant);
    void PlayerTalkChapter1B(Entity& player, Entity& character, int32_t variant);
    void PlayerTalkChapter1C(Entity& player, Entity& character, int32_t variant);
    void PlayerTalkChapter1D(Entity& player, Entity& character, int32_t variant);
    void PlayerTalkChapter2A(Entity& player, Entity& character, int32_t variant);
    void PlayerTalkChapter2B(Entity& player, Entity& character, int32_t variant);
    void PlayerTalkChapter2C(Entity& player, Entity& character, int32_t variant);
    void PlayerTalkChapter3A(Entity& player, Entity& character, int32_t variant);
    void PlayerTalkChapter4A(Entity& player, Entity& character, int32_t variant);
    void PlayerTalkChapter6A(Entity& player, Entity& character, int32_t variant);
    void PlayerTalkChapter6B(Entity& player, Entity& character, int32_t variant);
};
