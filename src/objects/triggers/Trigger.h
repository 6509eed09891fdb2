#pragma once

#include "entities/Entity.h"

// The base of all that fires its targets when it is touched or used: at most once in waitTime seconds, or a single time
// when that isn't above 0.
class Trigger : public Entity {
public:
    Trigger(const MapKeys& keys) : Entity(keys) {}

    void Use(Entity* other, Entity* activator) override;
    void RearmThink() { thinkDueTime = 0; }

    void ListSaved(SavedFields& saved) override;

protected:
    // An unseen volume in the shape of its brush model, with the direction that its angles give.
    void InitTriggerBox();
    // On behalf of `firedBy`. Does nothing while it waits for the next time.
    void Fire();

    EntityRef firedBy;
    Vector3 direction;     // of a push
    int32_t usesLeft = 0;  // of a counter
    float nextHitTime = 0; // of one that hurts
};
