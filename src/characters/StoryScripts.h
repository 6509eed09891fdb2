#pragma once

#include <cstdint>

class Entity;

// What the story makes of the player's deeds, chapter by chapter.
class StoryScripts {
public:
    void ResetFlags();
    void AssignCharacter(Entity& entity, int32_t number);
};
