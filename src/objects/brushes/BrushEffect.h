#pragma once

#include <cstdint>

// Bits of Entity::effectFlags that a map sets on its brush entities.
namespace BrushEffect {
inline constexpr int32_t AtRest = 0x400; // a switch that isn't pressed
inline constexpr int32_t Pressed = 0x800;
inline constexpr int32_t A = 0x1000;
inline constexpr int32_t B = 0x2000;
} // namespace BrushEffect
