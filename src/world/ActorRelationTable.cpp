/*
 * Empties the whole row and column of one place.
 */
#include "world/ActorRelationTable.h"

void ActorRelationTable::ErasePlace(int32_t place) {
    for (int32_t other = 0; other < Size; ++other) {
        Erase(place, other);
        Erase(other, place);
    }
}
