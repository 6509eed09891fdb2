#include "story/objectives/CollectibleMask.h"

#include "entities/Achievement.h"
#include "entities/Entity.h"
#include "entities/GameState.h"
#include "entities/ItemIndex.h"
#include "entities/MapDescriptor.h"
#include "story/objectives/Achievements.h"

static constexpr int32_t Any = -1;

// Where an entity of a kind hides a collectible.
struct CollectiblePlace {
    int32_t kindId = 0;
    int32_t chapter = 0;
    int32_t mapIndex = Any;
    int32_t slot = Any;
    uint64_t id = 0;
};
static constexpr CollectiblePlace places[] = {
    {184, 1, 0, Any, 0x1},     {184, 1, 1, Any, 0x2},       {184, 3, Any, Any, 0x200}, {184, 5, 0, Any, 0x1000},
    {184, 5, 3, Any, 0x10000}, {184, 6, Any, Any, 0x80000},

    {29, 1, 2, 792, 0x4},      {29, 1, 2, 793, 0x4},        {29, 1, 2, 794, 0x4},      {29, 1, 2, 795, 0x4},
    {29, 2, 1, 165, 0x10},     {29, 2, 3, 80, 0x20},        {29, 3, 0, 99, 0x40},      {29, 6, 0, 103, 0x20000},
    {29, 6, 3, 167, 0x100000},

    {183, 2, 0, 83, 0x8},      {183, 4, 0, 55, 0x400},      {183, 4, 2, 57, 0x800},

    {131, 3, 1, Any, 0x100},   {35, 5, 2, 51, 0x2000},      {35, 5, 2, 52, 0x2000},    {34, 5, 2, 152, 0x4000},
    {34, 5, 2, 141, 0x8000},   {34, 6, 4, 36, 0x200000},    {33, 6, 2, 222, 0x40000},
};

static uint64_t FindAt(int32_t kindId, int32_t slot) {
    for (const CollectiblePlace& place : places) {
        const bool isHere = place.kindId == kindId && place.chapter == Level().chapter &&
                            (place.mapIndex == Any || place.mapIndex == Game().mapIndex) &&
                            (place.slot == Any || place.slot == slot);
        if (isHere) return place.id;
    }
    return 0;
}

void CollectibleMask::MarkFound(uint64_t id) {
    constexpr uint64_t all = 0x3FFFFF;
    if (id == 0 || foundMask & id) return;
    foundMask |= id;
    ShowInHud({.kind = HudEventKind::CollectibleFound});
    if ((foundMask & all) == all) Awards().UnlockAchievement(Achievement::AllCollectibles);
}

void CollectibleMask::CheckBrushDestroyed(const Entity& brush, const Entity* attacker) {
    if (attacker && attacker->isPlayer) MarkFound(FindAt(29, brush.slotIndex));
}
void CollectibleMask::CheckDoor34Use(const Entity& door, const Entity* user) {
    if (user && user->isPlayer) MarkFound(FindAt(34, door.slotIndex));
}
void CollectibleMask::CheckDoor35Use(const Entity& door, const Entity* user) {
    if (user && user->isPlayer) MarkFound(FindAt(35, door.slotIndex));
}
void CollectibleMask::CheckMover33Use(const Entity& mover, const Entity* user) {
    if (user && user->isPlayer) MarkFound(FindAt(33, mover.slotIndex));
}
void CollectibleMask::CheckKeyUnlock(const Entity&, const Entity&, int32_t keyItem) {
    if (keyItem == ItemIndex::ArchiveKey) MarkFound(0x80);
}
void CollectibleMask::CheckProp131(const Entity& prop) {
    MarkFound(FindAt(131, prop.slotIndex));
}
void CollectibleMask::CheckTrigger184(const Entity& trigger, const Entity*) {
    MarkFound(FindAt(184, trigger.slotIndex));
}
void CollectibleMask::CheckKind183Event(const Entity& spot) {
    MarkFound(FindAt(183, spot.slotIndex));
}
