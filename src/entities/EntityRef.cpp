/*
 * Joins a new reference to its entity's shared link, which needs the full `Entity` that the header
 * only declares.
 */
#include "entities/EntityRef.h"

#include "entities/Entity.h"

EntityRef::EntityRef(Entity* entity) : link(entity ? entity->Link() : nullptr) {
    Retain();
}
