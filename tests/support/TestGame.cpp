/*
 * Gives tests the local player by reference, so he must exist.
 */
#include "support/TestGame.h"

#include "entities/Character.h"
#include "player/PlayerEntity.h"

PlayerEntity& TestGame::Player() const {
    return *LocalPlayer();
}
