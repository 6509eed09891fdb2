/*
 * Each method here only passes its own name to Unbuilt and touches neither its arguments nor the
 * table; Register returns whatever Unbuilt<bool> gives. What works on the table is in the header:
 * SetTable stores a pointer that this class doesn't free, and FindRelation and ForEachParticipant
 * read through it, finding nothing while it is null.
 */
#include "characters/decisions/EntityPairTable.h"

#include "foundation/Unbuilt.h"

bool EntityPairTable::Register(Entity&) {
    return Unbuilt<bool>("EntityPairTable::Register");
}

void EntityPairTable::RemoveParticipant(Entity&) {
    Unbuilt("EntityPairTable::RemoveParticipant");
}

void EntityPairTable::ForgetEntity(Entity&) {
    Unbuilt("EntityPairTable::ForgetEntity");
}

void EntityPairTable::CreateRelationSets(Entity&) {
    Unbuilt("EntityPairTable::CreateRelationSets");
}

void EntityPairTable::Clear() {
    Unbuilt("EntityPairTable::Clear");
}

void EntityPairTable::EvaluatePair(Entity&, Entity&, float) {
    Unbuilt("EntityPairTable::EvaluatePair");
}

void EntityPairTable::UpdateForPlayer(int32_t) {
    Unbuilt("EntityPairTable::UpdateForPlayer");
}

void EntityPairTable::UpdateRelatedPairs(Entity&, Entity&) {
    Unbuilt("EntityPairTable::UpdateRelatedPairs");
}

void EntityPairTable::MakeHostile(Entity&, Entity&) {
    Unbuilt("EntityPairTable::MakeHostile");
}

void EntityPairTable::AddToRelationSet(Entity&, ActorRelation&, RelationState) {
    Unbuilt("EntityPairTable::AddToRelationSet");
}

void EntityPairTable::RemoveFromRelationSets(Entity&, ActorRelation&) {
    Unbuilt("EntityPairTable::RemoveFromRelationSets");
}
