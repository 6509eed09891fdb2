/*
 * Flips isOpen on each use and passes the new state to the collision world's visibility data,
 * which holds the portal itself.
 */
#include "objects/triggers/PortalSwitch.h"

#include "entities/MapKeys.h"
#include "entities/SavedFields.h"
#include "world/collision/CollisionWorld.h"
#include "world/collision/MapVisibility.h"

PortalSwitch::PortalSwitch(const MapKeys& keys) : Entity(keys), portal(keys.Int("portal")) {
    kindId = Kind;
    answersUse = true;
}

void PortalSwitch::OpenPortal(bool open) const {
    Collision().Visibility().SetPortalOpen(portal, open);
}

void PortalSwitch::Use(Entity*, Entity*) {
    isOpen = !isOpen;
    OpenPortal(isOpen);
}

void PortalSwitch::ListSaved(SavedFields& saved) {
    saved.Record(Kind, isOpen);
}

void PortalSwitch::Load(const SaveRecordGroup& group) {
    Entity::Load(group);
    // Entity::Load comes first, to bring back isOpen; the flag alone doesn't move the portal, so
    // it is applied here.
    OpenPortal(isOpen); // open doors open it after this
}
