#pragma once

#include "engine/SoundEventId.h"
#include "foundation/Service.h"
#include "foundation/Vector.h"

#include <cstdint>
#include <memory>
#include <vector>

namespace engine {
class Sound;
}
class Character;
class Entity;
class SoundInstance;
struct VolumeSettings;

// The one bit of a channel that means something.
namespace SoundChannel {
inline constexpr int32_t NoHearingTest = 8;
}

// The one road by which the game makes sound.
//
// Attenuation 0 plays at the listener, -1 keeps the event's own distances, any other value is the greatest distance at
// which the event is heard. A start with a delay answers no instance, and neither does one behind closed doors, where
// only a dull rest of it is heard.
class SoundSystem {
public:
    SoundSystem() = default;
    ~SoundSystem();
    SoundSystem(const SoundSystem&) = delete;
    SoundSystem& operator=(const SoundSystem&) = delete;

    static constexpr float UsualDistance = 55;

    // At the entity, or the centre of a brush entity, which the sound then follows. Without one at the map's origin.
    std::shared_ptr<SoundInstance> StartSoundAtEntity(SoundEventId event, Entity* entity, int32_t channel = 0,
                                                      float attenuation = UsualDistance, float delay = 0);
    std::shared_ptr<SoundInstance> StartSoundAtPosition(SoundEventId event, Vector3 position, int32_t channel = 0,
                                                        float attenuation = UsualDistance, float delay = 0);

    // The one sound without a place: music and titles.
    void Play2DInstance(SoundEventId event);
    void PauseInstance(bool paused);
    void ReleaseInstance(); // it plays to its end
    bool Is2DPlaying() const;
    void Stop2D(); // fades out

    // Effects, ambience and voices, while the menu of a running game is open.
    void PauseBus(bool paused);
    void SetGlobalParameter(float value); // 1 indoors, 0 outside
    void SetVolumes(const VolumeSettings& volumes);
    void PreloadSampleData(SoundEventId event);
    // The player leaves for another map: sounds of entities wait from now on until NotifyLevelChanged.
    void StopAll();

    // Before each picture: from where the player's eyes are and are turned to.
    static void ListenWith(const Character& player);
    // At the end of every step: attached sounds follow their entities.
    void RunFrameUpdate();
    // Sounds of other maps pause, those of the new current one go on.
    void NotifyLevelChanged();

    // Where an entity sounds from.
    static Vector3 PlaceOf(const Entity& entity);

private:
    friend class SoundInstance;
    std::shared_ptr<SoundInstance> FindOrCreateInstance(SoundEventId event, float attenuation);
    // How much stands between the player's ears and the place: 0 nothing, 1 walls and closed doors, or water.
    static float MufflingAt(Vector3 place);

    std::vector<std::shared_ptr<SoundInstance>> instances; // also stopped ones, for the next start of their event
    std::shared_ptr<engine::Sound> current2D;
    float roof = 0; // how much it keeps out of what is everywhere
    bool isBetweenLevels = false;
};

inline SoundSystem& Sound() {
    return The<SoundSystem>();
}
