/*
 * Runs the pain method that belongs to an entity's painHandler id, or nothing for the two ids that
 * return at once.
 */
#include "characters/armed/ArmedCharacter.h"
#include "characters/lesser/Beast.h"
#include "characters/lesser/Bystander.h"
#include "kinds/Dispatch.h"

// What each pain id runs. The player's pain is all in his view.

void Entity::DispatchPain(Entity* other, float knockback, float damageTaken, int32_t part, int32_t subPart) {
    // Generic because each case passes a member pointer of a different class.
    auto run = [&](auto method) {
        RunCallback(*this, painHandler, method, other, knockback, damageTaken, part, subPart);
    };
    switch (painHandler) {
    case PainId::None:
    case PainId::PlayerEntityPain: return;
    case PainId::BystanderPain: return run(&Bystander::Pain);
    case PainId::BeastPain: return run(&Beast::Pain);
    case PainId::ArmedCharacterPain: return run(&ArmedCharacter::Pain);
    // An id without a case is logged with its number.
    default: LogMissingCallback(*this, "pain", static_cast<int32_t>(painHandler));
    }
}
