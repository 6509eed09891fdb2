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
class Entity;
class PlayerCharacter;
class SoundInstance;
struct VolumeSettings;

// How far a sound is heard.
struct SoundReach {
    static constexpr float Usual = 55, AtListener = 0, OfItsEvent = -1;

    float distance = Usual;
    bool throughWalls = false; // else only a dull rest of it is heard behind closed doors
    float delay = 0;           // seconds before it starts
    bool once = false;         // also a recording that else goes on, and beside one that does
};

// The one road by which the game makes sound. A start with a delay answers no instance, and neither does one that isn't
// heard or only dully.
class SoundSystem {
public:
    SoundSystem() = default;
    ~SoundSystem();
    SoundSystem(const SoundSystem&) = delete;
    SoundSystem& operator=(const SoundSystem&) = delete;

    // At the entity, or the centre of a brush entity, which the sound then follows. Without one at the map's origin.
    // Either an event or its entry in the catalogue, such as ThingSound::Break.
    std::shared_ptr<SoundInstance> Play(SoundEventId event, Entity* entity, const SoundReach& reach = {});
    std::shared_ptr<SoundInstance> Play(int32_t entry, Entity* entity, const SoundReach& reach = {});
    std::shared_ptr<SoundInstance> PlayAt(SoundEventId event, Vector3 position, const SoundReach& reach = {});
    std::shared_ptr<SoundInstance> PlayAt(int32_t entry, Vector3 position, const SoundReach& reach = {});

    // One piece at a time.
    void PlayMusic(SoundEventId event);
    void PauseMusic(bool paused);
    void LetMusicEnd();
    void FadeMusic();
    bool IsMusicPlaying() const;

    // Effects, ambience and voices, while the menu of a running game is open.
    void PauseWorld(bool paused);
    void SetIndoors(bool indoors); // the player
    void SetVolumes(const VolumeSettings& volumes);
    void Preload(SoundEventId event);
    // The player leaves for another map: sounds of entities wait from now on until NotifyLevelChanged.
    void StopAll();

    // Before each picture: from where the player's eyes are and are turned to.
    static void ListenWith(const PlayerCharacter& player);
    // At the end of every step.
    void FollowEntities();
    // Sounds of other maps pause, those of the new current one go on.
    void NotifyLevelChanged();

    // Where an entity sounds from.
    static Vector3 PlaceOf(const Entity& entity);

private:
    friend class SoundInstance;
    std::shared_ptr<SoundInstance> FindOrCreateInstance(SoundEventId event, const SoundReach& reach);
    // How much stands between the player's ears and the place: 0 nothing, 1 walls and closed doors, or water.
    static float MufflingAt(Vector3 place);

    std::vector<std::shared_ptr<SoundInstance>> instances; // also stopped ones, for the next start of their event
    std::shared_ptr<engine::Sound> music;
    float roof = 0; // how much it keeps out of what is everywhere
    bool isBetweenLevels = false;
};

inline SoundSystem& Sound() {
    return The<SoundSystem>();
}
