#pragma once

#include <cstdint>

// How deep something stands in a liquid.
namespace LiquidLevel {
enum : int32_t { Dry, Feet, Waist, Under };
} // namespace LiquidLevel
