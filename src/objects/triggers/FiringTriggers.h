#pragma once

#include "entities/Kinds.h"
#include "objects/triggers/Trigger.h"

// Fires its targets as the level starts.
class LevelStartTrigger : public Trigger {
public:
    static constexpr int32_t Kind = Kinds::LevelStartTrigger;

    LevelStartTrigger(const PairListMap& keys, SpawnKeyScratch& scratch);
};

// Fires its targets when it has been used `count` times.
class UseCounter : public Trigger {
public:
    static constexpr int32_t Kind = Kinds::UseCounter;

    UseCounter(const PairListMap& keys, SpawnKeyScratch& scratch);
    void Use(Entity* other, Entity* activator);
};

// A volume that fires its targets when somebody is in it.
class TriggerVolume : public Trigger {
public:
    // The first use of a volume that waits for one: from then on it can be touched.
    void Use(Entity* other, Entity* activator);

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

    RepeatingVolume(const PairListMap& keys, SpawnKeyScratch& scratch);
    void Touch(Entity* other) { FireFor(*other); }
};

// Once.
class OneShotVolume : public TriggerVolume {
public:
    static constexpr int32_t Kind = Kinds::OneShotVolume;

    OneShotVolume(const PairListMap& keys, SpawnKeyScratch& scratch);
    void Touch(Entity* other);
    // Of one that a player with empty hands doesn't set off.
    void TouchArmed(Entity* other);
};

// Passes each use on to its targets.
class UseRelay : public Entity {
public:
    static constexpr int32_t Kind = Kinds::UseRelay;

    UseRelay(const PairListMap& keys, SpawnKeyScratch& scratch);
    void Use(Entity* other, Entity* activator);
};
