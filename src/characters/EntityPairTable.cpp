/*
 * Both methods report their names to Unbuilt; neither touches the table pointer.
 */
#include "characters/EntityPairTable.h"

#include "foundation/Unbuilt.h"

bool EntityPairTable::Register(Entity&) {
    return Unbuilt<bool>("EntityPairTable::Register");
}
void EntityPairTable::Clear() {
    Unbuilt("EntityPairTable::Clear");
}
