#pragma once

#include "assets/sounds/ThingSounds.h"
#include "entities/Entity.h"

// Heavy things that stand on the floor. Whoever walks into one pushes it, the player can also pull it; the heavier he
// is against it, the faster.
class DraggableProp : public Entity {
public:
    DraggableProp(const MapKeys& keys) : Entity(keys) {}

    // Thinks: once down to the floor, and quiet again after a push.
    void SettleThink();
    void ScrapeSoundThink();

protected:
    struct Scrape {
        int32_t sound = ThingSound::Scrape;
        float pullDelay = 0.035f; // until the sound may end
        float pushDelay = 0.05166667f;
    };

    void MakeDraggable();
    // False when the toucher has no hold on it.
    bool PushOrPull(const Entity& toucher, bool isPull, const Scrape& scrape);

private:
    void ScrapeAlong(const Scrape& scrape, float delay);

    Vector3 lastScraped; // where it was
};
