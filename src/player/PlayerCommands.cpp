#include "player/PlayerCommands.h"

#include "foundation/Unbuilt.h"

void PlayerCommands::Execute(PlayerEntity&, UserCommand&, std::string_view) {
    Unbuilt("PlayerCommands::Execute");
}

void PlayerCommands::ExecuteRestricted(PlayerEntity&, UserCommand&, std::string_view) {
    Unbuilt("PlayerCommands::ExecuteRestricted");
}

void PlayerCommands::ToggleLamp(PlayerEntity&) {
    Unbuilt("PlayerCommands::ToggleLamp");
}

void PlayerCommands::ToggleWeaponHolster(PlayerEntity&) {
    Unbuilt("PlayerCommands::ToggleWeaponHolster");
}

bool PlayerCommands::HasTwoFollowers(const PlayerEntity&) const {
    return Unbuilt<bool>("PlayerCommands::HasTwoFollowers");
}

Entity* PlayerCommands::FindNearestCharacter(const Entity&) const {
    return Unbuilt<Entity*>("PlayerCommands::FindNearestCharacter");
}
