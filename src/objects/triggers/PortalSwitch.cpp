#include "objects/triggers/PortalSwitch.h"

#include "entities/SavedFields.h"
#include "world/collision/CollisionWorld.h"
#include "world/collision/MapVisibility.h"

PortalSwitch::PortalSwitch(const MapKeys& keys) : Entity(keys) {
    kindId = Kind;
    answersUse = true;
    count = 0; // shut
}

void PortalSwitch::Use(Entity*, Entity*) {
    count ^= 1;
    Collision().Visibility().SetPortalOpen(style, count != 0);
}

void PortalSwitch::ListSaved(SavedFields& saved) {
    saved.Record(Kind, count);
}

void PortalSwitch::Load(const SaveRecordGroup& group) {
    Entity::Load(group);
    Collision().Visibility().SetPortalOpen(style, count != 0); // open doors open it after this
}
