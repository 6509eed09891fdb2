#pragma once

#include "foundation/Service.h"

class Entity;

// Copies what the HUD shows of the player into it, once a step.
class HudStatus {
public:
    void Update(Entity& player);
};

inline HudStatus& Hud() {
    return The<HudStatus>();
}
