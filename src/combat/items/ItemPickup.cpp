#include "combat/items/ItemPickup.h"

#include "assets/map/MapFormat.h"
#include "assets/ModelCache.h"
#include "assets/sounds/SoundEventCatalogue.h"
#include "combat/items/ItemPickupKindTable.h"
#include "combat/items/ItemTable.h"
#include "entities/HudStat.h"
#include "entities/MapDescriptor.h"
#include "entities/PlayerClient.h"
#include "entities/SaveRecords.h"
#include "entities/StoryHooks.h"
#include "foundation/GameMath.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityModels.h"
#include "world/EntityWorld.h"
#include "world/navigation/NavigationGraph.h"
#include "world/sound/SoundSystem.h"

namespace {

constexpr int32_t RecordId = 301;
constexpr int32_t WeaponGlow = 0x4000000; // effectFlags
constexpr int32_t LitDrawing = 0x200;     // drawFlags

} // namespace

ItemPickup::ItemPickup(int32_t kind, const MapKeys& keys) : Entity(keys) {
    Init(kind);
    bool keepsOptions = kind == CoilPickup::Kind;
    if (!keepsOptions) spawnOptions = 0;
    ScheduleDropToFloor(keepsOptions ? ThinkId::CoilPickupDropToFloor : ThinkId::ItemPickupDropToFloor);
}

ItemPickup::ItemPickup(int32_t kind, Entity& dropper, std::string_view className) : Entity(className) {
    Init(kind);
    ThrowFromDropper(dropper);
}

const ItemPickupKind& ItemPickup::KindRow() const {
    return ItemPickupKinds[kindId - Kinds::FirstPickup];
}

void ItemPickup::Init(int32_t kind) {
    kindId = kind;
    item = ItemTable::GetByIndex(KindRow().item);
    bool isShown = !KindRow().modelName.empty();
    bool isWeapon = (item->itemFlags & ItemFlag::Weapon) != 0;
    allowLitGlow = true;
    drawFlags = LitDrawing;
    renderFlags = RenderFlag::NoLightSampling;
    effectFlags = isWeapon && isShown ? WeaponGlow : 0;
    drawKind = isShown ? 1 : 0;
    // Loaded now, not in the middle of a fight.
    for (std::string_view name : {KindRow().modelName, item->viewModel}) {
        if (!name.empty()) Models().GetModelIndex(name);
    }
}

void ItemPickup::ScheduleDropToFloor(ThinkId think) {
    thinkHandler = think;
    thinkDueTime = Level().levelTime + 1.0f / 30;
    routeState.flags |= RouteFlag::FixedNode;
}

void ItemPickup::TakeModel() {
    if (KindRow().modelName.empty()) return;
    modelIndex = Models().GetModelIndexAndEntry(KindRow().modelName, model);
    TakeModelBounds(*this, true);
}

void ItemPickup::BecomeTouchable() {
    constexpr Vector3 halfBox{15, 15, 15};
    boundsMin = -halfBox;
    boundsMax = halfBox;
    TakeModel();
    collisionKind = CollisionKind::Trigger;
    moveKind = MoveKind::Toss;
    touchHandler = TouchId::ItemPickupTouch;
}

TraceResult ItemPickup::SweepToFloor() const {
    constexpr Vector3 reach{0, 0, -128};
    return Collision().Trace(position, boundsMin, boundsMax, position + reach, this, ContentMask::Solid);
}

// One in a team waits out of sight.
void ItemPickup::HideTeamMember() {
    if (teamLabel.empty()) return;
    stateFlags &= ~StateFlag::TeamFollower;
    groupNext = teamNext;
    teamNext = nullptr;
    worldFlags |= WorldFlag::Hidden;
    collisionKind = CollisionKind::None;
}

void ItemPickup::DropToFloor() {
    BecomeTouchable();
    TraceResult floor = SweepToFloor();
    if (floor.startSolid) {
        World().Free(*this);
        return;
    }
    position = floor.endPosition;
    HideTeamMember();
    Collision().LinkEntity(*this);
}

// Like DropToFloor, but what once lay there isn't lost.
void ItemPickup::SettleAfterLoad() {
    BecomeTouchable();
    TraceResult floor = SweepToFloor();
    if (!floor.startSolid) position = floor.endPosition;
    HideTeamMember();
    Collision().LinkEntity(*this);
}

void ItemPickup::ThrowFromDropper(Entity& dropper) {
    BecomeTouchable();
    spawnOptions = PickupOption::Dropped;
    touchHandler = TouchId::ItemPickupTouchUnlessOwner;
    ownerEntity = &dropper;
    position = dropper.position;
    if (dropper.worldFlags & WorldFlag::OwnSurface) { // out of a crate it only jumps up
        position.z += 8;
        velocity.z = 200;
    } else {
        velocity = GameMath::AnglesToAxes(dropper.eulerAngles).forward * 100;
        velocity.z = 300;
    }
    thinkHandler = ThinkId::ItemPickupMakeTouchable;
    thinkDueTime = Level().levelTime + 1;
    Collision().LinkEntity(*this);
}

void ItemPickup::MakeTouchable() {
    touchHandler = TouchId::ItemPickupTouch;
    routeState.flags |= RouteFlag::FixedNode;
}

void ItemPickup::TouchUnlessOwner(Entity* toucher) {
    if (toucher != ownerEntity) Touch(toucher);
}

void ItemPickup::Touch(Entity* toucher) {
    if (toucher->isPlayer && toucher->health >= 1) PickUp(*toucher);
}

void ItemPickup::PickUp(Entity& player) {
    bool isDropped = (item->itemFlags & ItemFlag::Weapon) && (spawnOptions & PickupOption::Dropped);
    PickupAmount source = KindRow().amount;
    int32_t amount = source == PickupAmount::Count ? count : source == PickupAmount::CarriedAmount ? carriedAmount : 0;
    if (!item->Pickup(player, isDropped, amount)) return;

    Story().OnDeed(Deed::ItemTaken, *this, &player, item->index);
    item->Announce(player);
    if (item->IsUsable()) {
        player.Client().persistent.selectedItem = item->index;
        player.Client().viewState.stats[HudStat::SelectedItem] = item->index;
    }
    Sound().StartSoundAtEntity(SoundEventCatalogue::Entry(KindRow().soundEntry), &player);
    World().UseTargets(*this, &player);
    if (isActive) World().Free(*this);
}

void ItemPickup::Reveal() {
    bool isSolid = (spawnOptions & PickupOption::Solid) != 0;
    worldFlags &= ~WorldFlag::Hidden;
    useHandler = UseId::None;
    collisionKind = isSolid ? CollisionKind::Box : CollisionKind::Trigger;
    touchHandler = isSolid ? TouchId::None : TouchId::ItemPickupTouch;
    Collision().LinkEntity(*this);
}

void ItemPickup::Save(SaveRecordGroup& group) {
    Entity::Save(group);
    EntitySaveRecord record;
    record.id = RecordId;
    record.ints = {static_cast<int32_t>(thinkHandler), static_cast<int32_t>(touchHandler),
                   static_cast<int32_t>(collisionKind), static_cast<int32_t>(moveKind), worldFlags, effectFlags,
                   drawFlags, static_cast<int32_t>(useHandler), routeState.flags,
                   // What it is worth.
                   count, carriedAmount, spawnOptions & PickupOption::Dropped};
    record.floats = {thinkDueTime};
    record.strings = {std::string(KindRow().modelName)};
    group.AddRecord(std::move(record));
}

void ItemPickup::Load(const SaveRecordGroup& group) {
    constexpr size_t worthlessLength = 9; // older records end before what the pickup is worth
    Entity::Load(group);
    const EntitySaveRecord& record = group.FindRecord(RecordId);
    thinkHandler = ThinkFromSave(record.Int(0));
    touchHandler = TouchFromSave(record.Int(1));
    collisionKind = static_cast<CollisionKind>(record.Int(2));
    moveKind = static_cast<MoveKind>(record.Int(3));
    worldFlags = record.Int(4);
    effectFlags = record.Int(5);
    drawFlags = record.Int(6);
    useHandler = UseFromSave(record.Int(7));
    thinkDueTime = record.Float(0);
    if (record.ints.size() == worthlessLength) return;
    count = record.Int(9);
    carriedAmount = record.Int(10);
    spawnOptions = record.Int(11);
}
