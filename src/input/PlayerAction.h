#pragma once

#include <cstdint>

// For those who name an action. `enum class PlayerAction : int32_t;` is enough for who only passes it on.
enum class PlayerAction : int32_t {
#define PLAYER_ACTION(name, kind, key, pad, tab, traits) name,
#include "input/PlayerActions.inc"
};
