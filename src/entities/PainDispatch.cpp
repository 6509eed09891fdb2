/*
 * Runs the handler that an entity's painHandler id names and passes on who hurt it, how hard and
 * where.
 */
#include "characters/armed/ArmedCharacter.h"
#include "characters/lesser/MonsterKind19.h"
#include "characters/lesser/MonsterKind20.h"
#include "entities/Dispatch.h"

// What each pain id runs. The player's pain is all in his view.

void Entity::DispatchPain(Entity* other, float knockback, float damageTaken, int32_t part, int32_t subPart) {
    // Generic since the handlers are members of different classes, so their pointers differ in
    // type.
    auto run = [&](auto method) {
        RunCallback(*this, painHandler, method, other, knockback, damageTaken, part, subPart);
    };
    switch (painHandler) {
    case PainId::None:
    // These two do nothing on purpose, while an id without a case ends up in the log.
    case PainId::PlayerEntityOnDamagedHook: return;
    case PainId::MonsterKind19Pain: return run(&MonsterKind19::Pain);
    case PainId::MonsterKind20Pain: return run(&MonsterKind20::Pain);
    case PainId::MonsterKind18Pain:
    case PainId::MonsterKind21Pain:
    case PainId::MonsterKind22Pain:
    case PainId::MonsterKind23Pain:
    case PainId::MonsterKind24Pain:
    case PainId::MonsterKind25Pain: return run(&ArmedCharacter::Pain);
    default: LogMissingCallback(*this, "pain", static_cast<int32_t>(painHandler));
    }
}
