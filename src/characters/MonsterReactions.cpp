/*
 * The step's awareness call hands its own name to Unbuilt.
 */
#include "characters/MonsterReactions.h"

#include "foundation/Unbuilt.h"

void MonsterReactions::TickAwareness() {
    Unbuilt("MonsterReactions::TickAwareness");
}
