#pragma once

#include "engine/SoundEventId.h"

// A sound of menus and panels. What selects one thing and opens another at once makes one sound, not a louder one.
void PlayUiSound(SoundEventId event);
