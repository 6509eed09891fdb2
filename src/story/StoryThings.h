#pragma once

#include <cstdint>
#include <span>
#include <string_view>

class Entity;

// Single things and places of the levels that the story knows.
enum class StoryThing {
#define STORY_THING(thing, word, map, slot) thing,
#include "story/StoryThings.inc"
};

bool Is(const Entity& entity, StoryThing thing);
// None in other levels, and when it is gone.
Entity* Find(StoryThing thing);

// How a level names it, and where it puts it.
struct StoryThingRow {
    std::string_view word, map;
    int32_t slot = 0;
};
std::span<const StoryThingRow> StoryThings();
