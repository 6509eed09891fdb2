#pragma once

#include <cstdint>

class Entity;

// What the story makes of the player's deeds, chapter by chapter.
class StoryScripts {
public:
    void ResetFlags();
    void AssignCharacter(Entity& entity, int32_t number);
    void SetStoryFlag(Entity& player, int32_t flag);
    // The HUD shows that the story has got on.
    void CompleteChapterStep();
    // The player in the volume where he hands something in. True when the story has taken it.
    bool Chapter1TriggerAction(Entity& player, Entity& volume);

    // What the current chapter makes of...
    void RunKilledHook(Entity& victim);
    void RunNpcReactionHookA(Entity& player, Entity& character);
    void RunNpcReactionHookB(Entity& player, Entity& character);
};
