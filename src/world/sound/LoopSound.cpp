#include "world/sound/LoopSound.h"

#include "entities/Entity.h"
#include "world/sound/SoundInstance.h"
#include "world/sound/SoundSystem.h"

void SetLoopSound(Entity& entity, const SoundEventId& event) {
    constexpr int32_t soundEmitter = 170;
    constexpr float usualAttenuation = 15;
    std::shared_ptr<SoundInstance>& running = entity.loopSoundInstance;
    if (event == entity.loopSoundEvent && (running || !event.IsSet())) return;
    if (running) running->Stop();
    running = nullptr;
    entity.loopSoundEvent = event;
    if (!event.IsSet()) return;

    const bool usesOwn = entity.kindId == soundEmitter || entity.attenuation != 0;
    running = Sound().StartSoundAtEntity(event, &entity, 8, usesOwn ? entity.attenuation : usualAttenuation);
    if (running && entity.kindId == soundEmitter && entity.volume != 0) running->SetVolume(entity.volume);
}
