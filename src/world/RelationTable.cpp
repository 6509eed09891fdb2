/*
 * Empties a character's row and column, both directions of every pair.
 */
#include "world/RelationTable.h"

void RelationTable::ErasePlace(int32_t place) {
    for (int32_t other = 0; other < Size; ++other) {
        Erase(place, other);
        Erase(other, place);
    }
}
