#pragma once

#include "entities/Entity.h"
#include "entities/Kinds.h"

// Each use opens or closes an area portal. Doors work the portals that they target themselves.
class PortalSwitch : public Entity {
public:
    static constexpr int32_t Kind = Kinds::PortalSwitch;

    PortalSwitch(const MapKeys& keys);
    void OpenPortal(bool open) const;
    void Use(Entity* other, Entity* activator) override;

    void ListSaved(SavedFields& saved) override;
    void Load(const SaveRecordGroup& group) override;

    bool isOpen = false; // unless a door opens the portal meanwhile

private:
    int32_t portal = 0;
};
