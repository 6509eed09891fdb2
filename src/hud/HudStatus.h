#pragma once

#include "foundation/Service.h"

class Entity;

// Copies what the HUD shows of the player into it, once a step.
class HudStatus {
public:
    void Update(Entity& player);

    // Puts the player to the place from which a scripted sequence is seen.
    void CopyViewVectors(Entity& player);
    // The same for levels that are watched from a fixed place.
    void CopyLevelViewVector(Entity& player);
};

inline HudStatus& Hud() {
    return *service<HudStatus>;
}
