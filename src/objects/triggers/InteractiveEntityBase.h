#pragma once

#include "entities/Entity.h"

// The base of all that fires its targets when it is touched or used: at most once in waitTime seconds, or a single time
// when that isn't above 0.
class InteractiveEntityBase : public Entity {
public:
    InteractiveEntityBase(const PairListMap& keys, SpawnKeyScratch& scratch) : Entity(keys, scratch) {}

    void Use(Entity* other, Entity* activator);
    void RearmThink() { thinkDueTime = 0; }

    void Save(SaveRecordGroup& group) const override;
    void Load(const SaveRecordGroup& group) override;
    void RestoreLinks(const SaveRecordGroup& group) override;

protected:
    // An unseen volume in the shape of its brush model, with the direction that its angles give.
    void InitTriggerBox();
    // On behalf of `firedBy`. Does nothing while it waits for the next time.
    void Fire();
};
