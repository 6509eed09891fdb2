/*
 * Swaps the one looping sound of an entity: the same event again leaves a running sound alone,
 * another event stops it first, and an unset one just ends it.
 */
#include "world/sound/LoopSound.h"

#include "entities/Entity.h"
#include "world/sound/SoundInstance.h"
#include "world/sound/SoundSystem.h"

void SetLoopSound(Entity& entity, const SoundEventId& event, float distance) {
    std::shared_ptr<SoundInstance>& running = entity.sounds.loop;
    if (event == entity.sounds.loopEvent && (running || !event.IsSet())) return;
    if (running) running->Stop();
    running = nullptr;
    entity.sounds.loopEvent = event;
    if (!event.IsSet()) return;

    running = Sound().Play(event, &entity, {.distance = distance, .throughWalls = true});
}
