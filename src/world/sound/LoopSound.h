#pragma once

#include "engine/SoundEventId.h"

class Entity;

// The sound that goes on as long as the entity does what it does. No event ends it.
void SetLoopSound(Entity& entity, const SoundEventId& event, float distance = 15);
