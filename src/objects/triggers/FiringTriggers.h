#pragma once

#include "entities/Kinds.h"
#include "objects/triggers/Trigger.h"

// Fires its targets as the level starts.
class LevelStart : public Trigger {
public:
    static constexpr int32_t Kind = 172;

    LevelStart(const MapKeys& keys);
};

// Fires its targets when it has been used `count` times.
class Counter : public Trigger {
public:
    static constexpr int32_t Kind = 173;

    Counter(const MapKeys& keys);
    int32_t UsesLeft() const { return usesLeft; }
    void Use(Entity* other, Entity* activator) override;
};

namespace VolumeOption {
inline constexpr int32_t ByCharacters = 1;
inline constexpr int32_t NotByPlayer = 2;
inline constexpr int32_t WaitsForUse = 4;
inline constexpr int32_t ArmedPlayerOnly = 8;
} // namespace VolumeOption

// What the player hears when it fires; 0: nothing.
namespace VolumeSound {
inline constexpr int32_t Metal = 1; // of a repeating volume only
inline constexpr int32_t Secret = 2;
} // namespace VolumeSound

// A volume that fires its targets when somebody is in it.
class TriggerVolume : public Trigger {
public:
    // The first use of a volume that waits for one: from then on it can be touched.
    void Use(Entity* other, Entity* activator) override;

protected:
    using Trigger::Trigger;

    void InitVolume();
    // False for those it isn't meant for.
    bool FireFor(Entity& toucher);
};

// Again and again.
class RepeatingVolume : public TriggerVolume {
public:
    static constexpr int32_t Kind = Kinds::RepeatingVolume;

    RepeatingVolume(const MapKeys& keys);
    void Touch(Entity* other, const Contact&) override { FireFor(*other); }
};

// Once.
class OneShotVolume : public TriggerVolume {
public:
    static constexpr int32_t Kind = Kinds::OneShotVolume;

    OneShotVolume(const MapKeys& keys);
    void Touch(Entity* other, const Contact& contact) override;

private:
    float healthBelow; // only for who has less; 0: for everybody
};

// Passes each use on to its targets.
class Relay : public Entity {
public:
    static constexpr int32_t Kind = Kinds::Relay;

    Relay(const MapKeys& keys);
    void Use(Entity* other, Entity* activator) override;
};
