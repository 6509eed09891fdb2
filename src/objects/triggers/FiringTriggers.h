#pragma once

#include "entities/Kinds.h"
#include "objects/triggers/InteractiveEntityBase.h"

// Fires its targets as the level starts.
class LevelStartTrigger : public InteractiveEntityBase {
public:
    static constexpr int32_t Kind = 172;

    LevelStartTrigger(const PairListMap& keys, SpawnKeyScratch& scratch);
};

// Fires its targets when it has been used `count` times.
class UseCounter : public InteractiveEntityBase {
public:
    static constexpr int32_t Kind = 173;

    UseCounter(const PairListMap& keys, SpawnKeyScratch& scratch);
    void Use(Entity* other, Entity* activator);
};

// A volume that fires its targets when somebody is in it.
class TriggerVolume : public InteractiveEntityBase {
public:
    // The first use of a volume that waits for one: from then on it can be touched.
    void Use(Entity* other, Entity* activator);

protected:
    using InteractiveEntityBase::InteractiveEntityBase;

    void InitVolume();
    // False for those it isn't meant for.
    bool FireFor(Entity& toucher);
};

// Again and again.
class RepeatingVolume : public TriggerVolume {
public:
    static constexpr int32_t Kind = 179;

    RepeatingVolume(const PairListMap& keys, SpawnKeyScratch& scratch);
    void Touch(Entity* other) { FireFor(*other); }
};

// Once.
class OneShotVolume : public TriggerVolume {
public:
    static constexpr int32_t Kind = 180;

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
