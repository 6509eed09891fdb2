#pragma once

#include "entities/Entity.h"

struct UserCommand;

// The player: kind 2, always in slot 1.
class PlayerEntity : public Entity {
public:
    // Model index of an unharmed player. No model belongs to it: the player never sees himself.
    static constexpr int32_t BodyModelIndex = 394875;

    PlayerEntity();

    void ResetForNewGame();
    // Each time the player has been placed into a level.
    void BeginLevel();
    void UpdateWeaponModel();

    void RunCommand(const UserCommand& command);
    // At the end of every step: what the player sees, hears and feels of it.
    void UpdateView();

    void Die(Entity* inflictor, Entity* attacker, int32_t damage, Vector3 point);
    void OnDamagedHook(Entity*, float, float) {} // the end of the step answers to damage
};
