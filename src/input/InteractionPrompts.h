#pragma once

#include <cstdint>
#include <string>
#include <string_view>

class Entity;
class PlayerEntity;
enum class PlayerAction;

// Tells the player what he can do with what is before him, and with himself when he steers somebody or is dead.
class InteractionPrompts {
public:
    // Once a frame, before the player's input is read.
    void Update();

private:
    std::string DescribeTarget(const PlayerEntity& player);
    std::string DescribeCharacter(const PlayerEntity& player, Entity& character, bool near);
};
