#pragma once

#include <span>
#include <string_view>

class Entity;

// Single things and places of the levels that the story knows.
enum class StoryThing {
#define STORY_THING(thing, word, map) thing,
#include "story/StoryThings.inc"
};

bool Is(const Entity& entity, StoryThing thing);
// None in other levels, and when it is gone.
Entity* Find(StoryThing thing);

// The word for it, and the level that says it.
struct StoryThingRow {
    std::string_view word, map;
};
std::span<const StoryThingRow> StoryThings();
