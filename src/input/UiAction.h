/*
 * Numbers the menu's actions from 0, in the order of their list.
 */
#pragma once

#include <cstdint>

enum class UiAction : int32_t {
#define UI_ACTION(name, kind, key, pad) name,
#include "input/UiActions.inc"
};
