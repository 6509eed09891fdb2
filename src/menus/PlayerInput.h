#pragma once

#include "engine/ui/UiInput.h"
#include "entities/PlayerMoveState.h"
#include "foundation/Vector.h"
#include "menus/GamepadLook.h"

#include <string_view>

class PlayerEntity;
enum class PlayerAction;

// Turns what the player does on his devices into commands for his body, 60 a second, and into command lines.
class PlayerInput {
public:
    // Once a frame while the player is his own master; his body gets a command for each step that the frame has run.
    void BuildUserCommand(PlayerEntity& player, float seconds, int steps);
    // Also while he looks on.
    static void ReadSaveKeys();

private:
    void ReadActionButtons(PlayerEntity& player);
    void ReadMovement(PlayerEntity& player);
    void ReadSteps(PlayerEntity& player);
    void ReadUseAndTalk(PlayerEntity& player);
    void ReadUse(PlayerEntity& player);
    void ReadLook(const PlayerEntity& player, float seconds);
    void SendOnPress(PlayerAction action, PlayerEntity& player, std::string_view line);
    void Turn(PlayerEntity& player);
    void RunCommands(PlayerEntity& player, int count);

    UserCommand command; // that of this frame
    Vector3 lookDelta;   // what this frame takes off the view angles
    GamepadLook gamepadLook;
    engine::UiInputReader shopSteps;
};
