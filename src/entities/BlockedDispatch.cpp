#include "entities/Dispatch.h"

// What each blocked id runs.

void Entity::DispatchBlocked(Entity*) {
    if (blockedHandler != BlockedId::None) LogMissingCallback(*this, "blocked", static_cast<int32_t>(blockedHandler));
}
