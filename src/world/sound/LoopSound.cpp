#include "world/sound/LoopSound.h"

#include "entities/Entity.h"
#include "entities/Kinds.h"
#include "world/sound/SoundInstance.h"
#include "world/sound/SoundSystem.h"

void SetLoopSound(Entity& entity, const SoundEventId& event) {
    constexpr float usualDistance = 15;
    std::shared_ptr<SoundInstance>& running = entity.loopSoundInstance;
    if (event == entity.loopSoundEvent && (running || !event.IsSet())) return;
    if (running) running->Stop();
    running = nullptr;
    entity.loopSoundEvent = event;
    if (!event.IsSet()) return;

    const bool usesOwn = entity.kindId == Kinds::SoundEmitter || entity.soundDistance != 0;
    running = Sound().Play(event, &entity,
                           {.distance = usesOwn ? entity.soundDistance : usualDistance, .throughWalls = true});
    if (running && entity.kindId == Kinds::SoundEmitter && entity.volume != 0) running->SetVolume(entity.volume);
}
