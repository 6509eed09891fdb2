#include "player/PlayerEntity.h"

#include "foundation/Unbuilt.h"
#include "player/PlayerClient.h"

PlayerEntity::PlayerEntity() {
    clientBlock = std::make_unique<PlayerClient>();
    isPlayer = true;
    slotIndex = 1;
    kindId = 2;
}

void PlayerEntity::ResetForNewGame() {
    Unbuilt("PlayerEntity::ResetForNewGame");
}

void PlayerEntity::BeginLevel() {
    Unbuilt("PlayerEntity::BeginLevel");
}

void PlayerEntity::UpdateWeaponModel() {
    Unbuilt("PlayerEntity::UpdateWeaponModel");
}

void PlayerEntity::RunCommand(const UserCommand&) {
    Unbuilt("PlayerEntity::RunCommand");
}

void PlayerEntity::UpdateView() {
    Unbuilt("PlayerEntity::UpdateView");
}

void PlayerEntity::Die(Entity*, Entity*, int32_t, Vector3) {
    Unbuilt("PlayerEntity::Die");
}
