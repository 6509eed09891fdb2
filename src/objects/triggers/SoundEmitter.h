#pragma once

#include "entities/Entity.h"
#include "entities/Kinds.h"

namespace SoundOption {
inline constexpr int32_t LoopsAtOnce = 1;
inline constexpr int32_t LoopsWhenUsed = 2;
} // namespace SoundOption

// Plays its sound when it is used, or keeps a loop that each use switches.
class SoundEmitter : public Entity {
public:
    static constexpr int32_t Kind = Kinds::SoundEmitter;

    SoundEmitter(const MapKeys& keys);
    void Use(Entity* other, Entity* activator) override;
    void ResumeAtLevelStart() override;

    void Save(SaveRecordGroup& group) override;
    void Load(const SaveRecordGroup& group) override;

    float Reach() const { return reach; }

private:
    void Init(std::string_view soundName, const MapKeys& keys);
    bool IsLooping() const;
    void StartLoop();
    void SwitchLoop();

    SoundEventId sound;
    float volume = 1;
    float reach = 0;
};
