/*
 * Runs an item that lies in the level, from its appearance until a living player takes it. A
 * placed one waits for its first think to sweep down to the floor, while a dropped one is thrown
 * with a narrow box and gets its full width in EndThrow, once it stands on something. Both end in
 * Touch, which hands over to PickUp, and there the ItemDef decides whether the player gets it.
 * After a load, SettleAfterLoad has to come after Load, because it goes by the think that Load
 * restored.
 */
#include "combat/items/ItemPickup.h"

#include "assets/map/MapFormat.h"
#include "assets/ModelCache.h"
#include "combat/items/ItemTable.h"
#include "entities/Character.h"
#include "entities/LevelRecord.h"
#include "entities/MapKeys.h"
#include "entities/PlayerRecord.h"
#include "entities/SavedFields.h"
#include "entities/SaveRecords.h"
#include "entities/Storyteller.h"
#include "foundation/GameMath.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityModels.h"
#include "world/EntityWorld.h"
#include "world/navigation/NavigationGraph.h"
#include "world/sound/SoundSystem.h"

// Half the width of its box. One that is thrown is narrow, or it would come to rest on an edge beside it.
static constexpr float ReachToTake = 15, ReachInTheAir = 5;

ItemPickup::ItemPickup(int32_t kind, const MapKeys& keys)
    : Entity(keys), money(keys.Int("money")), rounds(keys.Int("count")) {
    Init(kind);
    bool keepsOptions = kind == CoilPickup::Kind;
    // Only a coil keeps the options that its map gives it. Any other pickup starts without them,
    // so a map can't mark a weapon as Dropped, which PickUp would hand over unloaded.
    if (!keepsOptions) spawnOptions = 0;
    ScheduleDropToFloor();
}

ItemPickup::ItemPickup(int32_t kind, Entity& dropper, std::string_view kindName) : Entity(kindName) {
    Init(kind);
    ThrowFromDropper(dropper);
}

void ItemPickup::Init(int32_t kind) {
    kindId = kind;
    // The kind has to bear the name of a row in the item table: FindByKind gives nullptr for any
    // other, and the lines below use the pointer at once.
    item = ItemTable::FindByKind(kind);
    drawn.pulses = true;
    drawn.flags = DrawFlag::NoLightSampling;
    drawn.kind = DrawKind::Model;
    // Loaded now, not in the middle of a fight.
    Models().Load(item->PickupModel());
    if (item->IsWeapon()) Models().Load(item->WeaponModel("view"));
}

void ItemPickup::ScheduleDropToFloor() {
    // DropToFloor can't simply be called here: during construction a virtual call would run this
    // class's version, even for a coil.
    SetThink<&ItemPickup::DropToFloor>();
    thinkDueTime = Level().levelTime + 1.0f / 30;
    routeState.flags |= RouteFlag::FixedNode;
}

void ItemPickup::TakeModel() {
    model.entry = Models().Load(item->PickupModel());
    TakeModelBounds(*this);
}

void ItemPickup::TakeBox(float halfWidth) {
    const Vector3 halfBox{halfWidth, halfWidth, 15};
    boundsMin = -halfBox;
    boundsMax = halfBox;
}

void ItemPickup::BecomeTouchable() {
    TakeBox(ReachToTake);
    TakeModel();
    collisionKind = CollisionKind::Trigger;
    moveKind = MoveKind::Toss;
    answersTouch = true;
}

// Looks at most 128 units down with the present box, so the box has to be set first; both callers
// do that through BecomeTouchable.
TraceResult ItemPickup::SweepToFloor() const {
    constexpr Vector3 reach{0, 0, -128};
    return Collision().Trace(position, boundsMin, boundsMax, position + reach, this, ContentMask::Solid);
}

void ItemPickup::DropToFloor() {
    BecomeTouchable();
    TraceResult floor = SweepToFloor();
    // Inside something solid there is no floor to settle on, so it is removed, and the return
    // keeps it from being linked afterwards.
    if (floor.startSolid) {
        World().Free(*this);
        return;
    }
    position = floor.endPosition;
    Collision().LinkEntity(*this);
}

// Like DropToFloor, but what once lay there isn't lost.
void ItemPickup::SettleAfterLoad() {
    BecomeTouchable();
    const TraceResult floor = SweepToFloor();
    // With 8 units between it and a wall, the wide box of 15 starts in the wall but the narrow one
    // of 5 doesn't, so it goes on as if thrown instead of being freed.
    if (IsJustThrown() || floor.startSolid) { // it falls on; beside a wall only a narrow one can
        TakeBox(ReachInTheAir);
        ScheduleThink<&ItemPickup::EndThrow>(0.1f);
    } else {
        position = floor.endPosition;
    }
    Collision().LinkEntity(*this);
}

void ItemPickup::ThrowFromDropper(Entity& dropper) {
    BecomeTouchable();
    // Has to follow BecomeTouchable, which sets the wide box.
    TakeBox(ReachInTheAir);
    spawnOptions = PickupOption::Dropped;
    answersTouch = true;
    ownerEntity = &dropper;
    position = dropper.position;
    if (dropper.worldFlags & WorldFlag::OwnSurface) { // out of a crate it only jumps up
        position.z += 8;
        velocity.z = 200;
    } else {
        velocity = GameMath::AnglesToAxes(dropper.eulerAngles).forward * 100;
        // Replaces the vertical part of the forward speed, so the dropper's pitch doesn't change
        // how fast it rises.
        velocity.z = 300;
    }
    SetThink<&ItemPickup::EndThrow>();
    thinkDueTime = Level().levelTime + 1;
    Collision().LinkEntity(*this);
}

// A throw lasts as long as EndThrow is still due. There is no flag for it, so giving a flying
// pickup another think also ends the dropper's lockout.
bool ItemPickup::IsJustThrown() const {
    return WillRun<&ItemPickup::EndThrow>() && thinkDueTime != 0;
}

void ItemPickup::EndThrow() {
    // Asks again every 0.1 seconds: one that lands after 1.25 seconds gets its full width at about
    // 1.3.
    if (!standingOn) return ScheduleThink<&ItemPickup::EndThrow>(0.1f);
    routeState.flags |= RouteFlag::FixedNode;
    TakeBox(ReachToTake);
    Collision().LinkEntity(*this);
}

void ItemPickup::Touch(Entity* toucher, const Contact&) {
    if (IsJustThrown() && toucher == ownerEntity) return;
    if (PlayerCharacter* player = toucher->AsPlayer(); player && player->IsAlive()) PickUp(*player);
}

void ItemPickup::PickUp(PlayerCharacter& player) {
    const bool isUnloaded = item->IsWeapon() && (spawnOptions & PickupOption::Dropped);
    // An amount of 0 asks for the item's own: bullets without a count start from 20 rounds, a gold
    // bar without money is worth 100. If the item is refused, the pickup stays where it is for a
    // later touch.
    const int32_t amount = item->IsAmmunition() ? rounds : item->behaviour == ItemBehaviour::Money ? money : 0;
    if (!(isUnloaded ? item->GiveUnloadedTo(player) : item->GiveTo(player, amount))) return;

    Story().OnDeed(Deed::ItemTaken, *this, &player, item->index);
    item->Announce(player);
    if (item->IsWeapon()) player.Record().carried.selectedItem = item->index;
    Sound().Play(item->TakenSound(), &player);
    World().UseTargets(*this, &player);
    // Asked only now, because the targets that were just used may already have removed this
    // pickup.
    if (isActive) World().Free(*this);
}

void ItemPickup::Use(Entity*, Entity*) {
    Reveal();
}

void ItemPickup::Reveal() {
    // A solid one becomes an obstacle that no longer answers touch, so walking into it doesn't
    // take it.
    bool isSolid = (spawnOptions & PickupOption::Solid) != 0;
    worldFlags &= ~WorldFlag::Hidden;
    answersUse = false;
    collisionKind = isSolid ? CollisionKind::Box : CollisionKind::Trigger;
    answersTouch = !isSolid;
    Collision().LinkEntity(*this);
}

void ItemPickup::Save(SaveRecordGroup& group) {
    Entity::Save(group);
    EntitySaveRecord record;
    record.id = SavedRecord::Pickup;
    // Load reads these by position: the think is 0, the rounds are 9, the money is 10 and the
    // dropped mark is 11. A value put in between would shift those after it.
    record.ints = {NumberOfThink(think), answersTouch, static_cast<int32_t>(collisionKind),
                   static_cast<int32_t>(moveKind), worldFlags, drawn.faded, drawn.pulses, answersUse, routeState.flags,
                   // What it is worth.
                   rounds, money, spawnOptions & PickupOption::Dropped};
    record.floats = {thinkDueTime};
    record.strings = {item->PickupModel()};
    group.AddRecord(std::move(record));
}

void ItemPickup::Load(const SaveRecordGroup& group) {
    Entity::Load(group);
    const EntitySaveRecord& record = group.FindRecord(SavedRecord::Pickup);
    think = ThinkOfNumber(record.Int(0));
    answersTouch = record.Int(1) != 0;
    collisionKind = static_cast<CollisionKind>(record.Int(2));
    moveKind = static_cast<MoveKind>(record.Int(3));
    worldFlags = record.Int(4);
    drawn.faded = record.Int(5);
    drawn.pulses = record.Int(6) != 0;
    answersUse = record.Int(7) != 0;
    thinkDueTime = record.Float(0);
    rounds = record.Int(9);
    money = record.Int(10);
    spawnOptions = record.Int(11);
}

void DropCarriedWeapon(Entity& owner, const ItemDef& weapon) {
    Entity* pickup = World().CreateItemEntity(owner, weapon.name);
    if (!pickup) return;
    pickup->model.entry = Models().Load(weapon.WeaponModel("carried"));
    TakeModelBounds(*pickup);
    // PickUp gives a weapon unloaded only while this option is set, so clearing it makes the
    // weapon come with ammunition.
    pickup->spawnOptions &= ~PickupOption::Dropped;
}
