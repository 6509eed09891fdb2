#pragma once

#include <cstdint>
#include <string_view>

class Entity;
class PlayerEntity;
struct UserCommand;

// Runs the command lines that keys, panels and menus send: a word of CommandWords.h and what follows it.
class PlayerCommands {
public:
    // Steering words change the command that is being built.
    void Execute(PlayerEntity& player, UserCommand& command, std::string_view line);
    // The few words that the debug page may send.
    void ExecuteRestricted(PlayerEntity& player, UserCommand& command, std::string_view line);

    void ToggleLamp(PlayerEntity& player);
    // On maps where weapons stay put away.
    void ToggleWeaponHolster(PlayerEntity& player);
    bool HasTwoFollowers(const PlayerEntity& player) const;
    Entity* FindNearestCharacter(const Entity& entity) const;
};
