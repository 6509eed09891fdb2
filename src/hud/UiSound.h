#pragma once

#include <cstdint>

// The sounds of menus and panels: entries of the sound catalogue.
enum class UiSound : int32_t { ShowItems = 937, AwaitKey = 939, Select = 941, OpenMenu = 942, TurnPage = 1418 };

// What selects one thing and opens another at once makes one sound, not a louder one.
void PlayUiSound(UiSound sound);
