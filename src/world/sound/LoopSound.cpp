#include "world/sound/LoopSound.h"

#include "entities/Kinds.h"
#include "world/sound/SoundInstance.h"
#include "world/sound/SoundSystem.h"

void SetLoopSound(Entity& entity, const SoundEventId& event) {
    constexpr float usualAttenuation = 15;
    std::shared_ptr<SoundInstance>& running = entity.loopSoundInstance;
    if (event == entity.loopSoundEvent && (running || !event.IsSet())) return;
    if (running) running->Stop();
    running = nullptr;
    entity.loopSoundEvent = event;
    if (!event.IsSet()) return;

    const bool usesOwn = entity.kindId == Kinds::SoundEmitter || entity.attenuation != 0;
    running = Sound().StartSoundAtEntity(event, &entity, SoundChannel::NoHearingTest,
                                         usesOwn ? entity.attenuation : usualAttenuation);
    if (running && entity.kindId == Kinds::SoundEmitter && entity.volume != 0) running->SetVolume(entity.volume);
}
