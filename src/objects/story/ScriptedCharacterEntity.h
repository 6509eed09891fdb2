#pragma once

#include "entities/Entity.h"

// The trader of a shop map (kind 68), whom the player steers there instead of himself.
class ScriptedCharacterEntity : public Entity {
public:
    static constexpr int32_t Kind = 68;

    using Entity::Entity;

    // A new visit begins.
    void UpdateHudVisibility();

    // What the player's keys do there.
    void CommandA(Entity& player);
    void CommandB(Entity& player);
    void CommandC(Entity& player, int32_t step, bool pressed);
    void CommandD(Entity& player);
    void CommandE(Entity& player, bool toTheRight);
};
