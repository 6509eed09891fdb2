/*
 * Hands out a unit table that holds no units.
 */
#include "game/flow/MapUnitTable.h"

#include "foundation/Unbuilt.h"

MapUnitTable MapUnitTable::Shipped() {
    NoteUnbuilt("MapUnitTable::Shipped");
    return MapUnitTable({});
}
