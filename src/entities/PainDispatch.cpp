#include "entities/Dispatch.h"

// What each pain id runs. The player's pain is all in his view.

void Entity::DispatchPain(Entity*, float, float, int32_t, int32_t) {
    if (painHandler != PainId::None && painHandler != PainId::PlayerEntityOnDamagedHook)
        LogMissingCallback(*this, "pain", static_cast<int32_t>(painHandler));
}
