#pragma once

class PlayerEntity;

// Turns a gamepad player's view after the character he has his sights on: the turn of this frame, in degrees of yaw.
float UpdateAimAssist(const PlayerEntity& player, float seconds);
