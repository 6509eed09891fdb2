/*
 * Ties single entities of a level to the story by the word under their map key "story".
 */
#include "story/StoryThings.h"

#include "entities/MapKeys.h"
#include "world/EntitySearch.h"

// Built from the same list as the enum, so a thing's value is its row.
static constexpr StoryThingRow Things[] = {
#define STORY_THING(thing, word, map) {word, map},
#include "story/StoryThings.inc"
};

std::span<const StoryThingRow> StoryThings() {
    return Things;
}

bool Is(const Entity& entity, StoryThing thing) {
    return entity.mapKeys && entity.mapKeys->Text("story") == Things[static_cast<size_t>(thing)].word;
}

Entity* Find(StoryThing thing) {
    return EntitySearch([=](const Entity& entity) { return Is(entity, thing); }).First();
}
