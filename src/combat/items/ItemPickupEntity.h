#pragma once

#include "entities/Entity.h"

#include <cstdint>
#include <string_view>

// An item that lies in the level until the player takes it: kinds 186 to 239, one for each item.
class ItemPickupEntity : public Entity {
public:
    // Placed by the map, or re-created from a save: settles on what is below it.
    ItemPickupEntity(int32_t kindId, const PairListMap& keys, SpawnKeyScratch& scratch);
    // Thrown out of whoever drops it, who can't take it back for a second.
    ItemPickupEntity(int32_t kindId, Entity& dropper, std::string_view className);

    void Save(SaveRecordGroup& group) const override;
    void Load(const SaveRecordGroup& group) override;
    // Puts it down on what it lay on, once everything of the loaded map exists.
    void SettleAfterLoad();

    // Think, touch and use.
    void Think() {}
    void DropToFloor();
    void MakeTouchable();
    void TouchUnlessOwner(Entity* toucher);
    virtual void Touch(Entity* toucher);
    virtual void Reveal();
};

// The pickup of item 30 (kind 215). A map may place it hidden or as a solid object.
class ItemPickup30 : public ItemPickupEntity {
public:
    ItemPickup30(const PairListMap& keys, SpawnKeyScratch& scratch);
    ItemPickup30(Entity& dropper, std::string_view className);

    void Save(SaveRecordGroup& group) const override;
    void Load(const SaveRecordGroup& group) override;
    void RestoreLinks(const SaveRecordGroup& group) override;

    void DropToFloor();
    void Reveal() override;
};
