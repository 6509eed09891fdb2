#include "story/StoryThings.h"

#include "entities/Entity.h"
#include "entities/LevelRecord.h"
#include "world/EntityWorld.h"

static constexpr StoryThingRow Things[] = {
#define STORY_THING(thing, word, map, slot) {word, map, slot},
#include "story/StoryThings.inc"
};

std::span<const StoryThingRow> StoryThings() {
    return Things;
}

bool Is(const Entity& entity, StoryThing thing) {
    const StoryThingRow& row = Things[static_cast<size_t>(thing)];
    return entity.slotIndex == row.slot && Level().mapName == row.map;
}

Entity* Find(StoryThing thing) {
    const StoryThingRow& row = Things[static_cast<size_t>(thing)];
    return Level().mapName == row.map ? World().GetEntity(row.slot) : nullptr;
}
