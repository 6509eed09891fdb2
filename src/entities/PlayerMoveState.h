#pragma once

#include "foundation/Vector.h"

#include <cstdint>

enum class PlayerMoveType : int32_t { Walking = 0, Flying = 6, Dead = 7, Frozen = 9 };

namespace PlayerMoveFlag {
inline constexpr int32_t Crouched = 0x1;
inline constexpr int32_t JumpLatched = 0x2; // the jump input is held since the last jump
inline constexpr int32_t Grounded = 0x4;
inline constexpr int32_t LeavingLiquidTimer = 0x8;
inline constexpr int32_t LandingTimer = 0x10;
inline constexpr int32_t TeleportHold = 0x20;
inline constexpr int32_t Timers = LeavingLiquidTimer | LandingTimer | TeleportHold;
} // namespace PlayerMoveFlag

// The state that a player's movement hands from command to command.
struct PlayerMoveState {
    PlayerMoveType moveType = PlayerMoveType::Walking;
    Vector3 origin;
    Vector3 velocity;
    int32_t flags = 0;
    float timer = 0; // seconds left of the timed state that a timer flag names
    int16_t gravity = 0;
    float stepTime = 0;
    float stepHeight = 0;
};

namespace UserButton {
inline constexpr uint8_t Attack = 0x1;
inline constexpr uint8_t Use = 0x4;
} // namespace UserButton

// What the player's input asks for during one command of 1/60 s.
struct UserCommand {
    float duration = 0;
    uint8_t buttons = 0;
    Vector3 angles{};
    int16_t forwardMove = 0;
    int16_t sideMove = 0; // positive: to the right
    int16_t upMove = 0;   // positive: jump or rise, negative: crouch or sink

    bool Jumps() const { return upMove >= 10; }
};
