/*
 * The methods take a character, an enemy or a projectile's source, and each one's whole body is a
 * call to Unbuilt with its own name.
 */
#include "characters/decisions/MonsterReactions.h"

#include "foundation/Unbuilt.h"

void MonsterReactions::TickAwareness() {
    Unbuilt("MonsterReactions::TickAwareness");
}

void MonsterReactions::NotifyIncomingProjectile(Entity&) {
    Unbuilt("MonsterReactions::NotifyIncomingProjectile");
}

void MonsterReactions::StartChase(Entity&, Entity&) {
    Unbuilt("MonsterReactions::StartChase");
}

void MonsterReactions::FireLinkedPoints(Entity&) {
    Unbuilt("MonsterReactions::FireLinkedPoints");
}
