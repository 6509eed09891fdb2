#pragma once

#include "entities/Entity.h"
#include "world/collision/TraceResult.h"

#include <cstdint>
#include <string_view>

struct ItemDef;

// In Entity::spawnOptions.
namespace PickupOption {
inline constexpr int32_t HiddenUntilUsed = 0x1; // this and the next: the coil only
inline constexpr int32_t Solid = 0x2;
inline constexpr int32_t Dropped = 0x10000; // thrown out of somebody
} // namespace PickupOption

// An item that lies in the level until the player takes it. Each item has a kind of its own.
class ItemPickup : public Entity {
public:
    // Placed by the map, or re-created from a save: settles on what is below it.
    ItemPickup(int32_t kindId, const MapKeys& keys);
    // Thrown out of whoever drops it, who can't take it back for a second.
    ItemPickup(int32_t kindId, Entity& dropper, std::string_view kindName);

    void Save(SaveRecordGroup& group) override;
    void Load(const SaveRecordGroup& group) override;
    // Once everything of a loaded map exists: puts it down on what it lay on.
    virtual void SettleAfterLoad();

    // Think, touch and use
    virtual void DropToFloor();
    void EndThrow();
    void Touch(Entity* toucher, const Contact& contact) override;
    void Use(Entity* other, Entity* activator) override;
    virtual void Reveal();

    const ItemDef* item = nullptr;
    int32_t money = 0;

protected:
    void ScheduleDropToFloor();
    // Takes the box and the model of something that lies about, and answers touches.
    void BecomeTouchable();
    void TakeBox(float halfWidth);
    void TakeModel();
    TraceResult SweepToFloor() const;

private:
    void Init(int32_t kind);
    void ThrowFromDropper(Entity& dropper);
    bool IsJustThrown() const;
    void PickUp(PlayerCharacter& player);

    int32_t rounds = 0; // of ammunition; 0: as many as usual
};

// What a dying character leaves of his weapon. It looks as he carried it, and comes with its ammunition.
void DropCarriedWeapon(Entity& owner, const ItemDef& weapon);

// The pickup of a coil. A map may place it hidden or as a solid object, and it stays where it is put.
class CoilPickup : public ItemPickup {
public:
    static constexpr int32_t Kind = 215;

    CoilPickup(const MapKeys& keys);
    CoilPickup(Entity& dropper, std::string_view kindName);

    void Save(SaveRecordGroup& group) override;
    void Load(const SaveRecordGroup& group) override;
    void SettleAfterLoad() override {}

    void DropToFloor() override;
    void Reveal() override;

private:
    bool placed = false; // has settled
};
