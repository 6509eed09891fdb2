#pragma once

#include "objects/triggers/InteractiveEntityBase.h"

// Fires its targets as the level starts.
class EntityKind172 : public InteractiveEntityBase {
public:
    EntityKind172(const PairListMap& keys, SpawnKeyScratch& scratch);
};

// Fires its targets when it has been used `count` times.
class EntityKind173 : public InteractiveEntityBase {
public:
    EntityKind173(const PairListMap& keys, SpawnKeyScratch& scratch);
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
class EntityKind179 : public TriggerVolume {
public:
    EntityKind179(const PairListMap& keys, SpawnKeyScratch& scratch);
    void Touch(Entity* other) { FireFor(*other); }
};

// Once.
class EntityKind180 : public TriggerVolume {
public:
    EntityKind180(const PairListMap& keys, SpawnKeyScratch& scratch);
    void Touch(Entity* other);
    // Of one that a player with empty hands doesn't set off.
    void Touch2(Entity* other);
};

// Passes each use on to its targets.
class EntityKind182 : public Entity {
public:
    EntityKind182(const PairListMap& keys, SpawnKeyScratch& scratch);
    void Use(Entity* other, Entity* activator);
};
