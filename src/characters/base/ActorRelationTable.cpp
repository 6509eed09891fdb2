#include "characters/base/ActorRelationTable.h"

#include "foundation/Unbuilt.h"

void ActorRelationTable::RebuildFromEntities(const WorldStateSnapshot&) {
    Unbuilt("ActorRelationTable::RebuildFromEntities");
}
