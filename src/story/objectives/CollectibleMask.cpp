/*
 * Turns deeds that entities report into found collectibles. A deed leads to the entity's kind and
 * slot, these and the current map to a row of the table, and the row to a bit of foundMask. The
 * one behind the archive's lock goes by the key instead. A new bit is shown in the HUD, and the
 * last one unlocks an achievement.
 */
#include "story/objectives/CollectibleMask.h"

#include "entities/Achievement.h"
#include "entities/Entity.h"
#include "entities/GameState.h"
#include "entities/ItemIndex.h"
#include "entities/Kinds.h"
#include "entities/MapDescriptor.h"
#include "entities/Storyteller.h"
#include "story/objectives/Achievements.h"

#include <string_view>

// Stands for a row that takes every entity of its kind on the map.
static constexpr int32_t Any = -1;

// Where an entity of a kind hides a collectible.
struct CollectiblePlace {
    int32_t kindId = 0;
    std::string_view map;
    int32_t slot = Any;
    uint64_t id = 0;
};
// Slots are those of the entities in their map, so a map whose slots shift needs new numbers here.
// The four walls of amber_2 share 0x4: whichever breaks first counts, and the others bring nothing
// more.
static constexpr CollectiblePlace Places[] = {
    {Kinds::SecretVolume, "amber_0", Any, 0x1},       {Kinds::SecretVolume, "amber_1", Any, 0x2},
    {Kinds::SecretVolume, "copper_1", Any, 0x200},    {Kinds::SecretVolume, "ember_0", Any, 0x1000},
    {Kinds::SecretVolume, "ember_3", Any, 0x10000},   {Kinds::SecretVolume, "fjord_2", Any, 0x80000},

    {Kinds::BreakableWall, "amber_2", 792, 0x4},      {Kinds::BreakableWall, "amber_2", 793, 0x4},
    {Kinds::BreakableWall, "amber_2", 794, 0x4},      {Kinds::BreakableWall, "amber_2", 795, 0x4},
    {Kinds::BreakableWall, "birch_1", 165, 0x10},     {Kinds::BreakableWall, "birch_3", 80, 0x20},
    {Kinds::BreakableWall, "copper_0", 99, 0x40},     {Kinds::BreakableWall, "fjord_0", 103, 0x20000},
    {Kinds::BreakableWall, "fjord_3", 167, 0x100000},

    {Kinds::LockOpener, "birch_0", 83, 0x8},          {Kinds::LockOpener, "dune_0", 55, 0x400},
    {Kinds::LockOpener, "dune_2", 57, 0x800},

    {Kinds::WallPiece, "copper_1", Any, 0x100},       {Kinds::TurningDoor, "ember_2", 51, 0x2000},
    {Kinds::SlidingDoor, "ember_2", 152, 0x4000},     {Kinds::SlidingDoor, "ember_2", 141, 0x8000},
    {Kinds::SlidingDoor, "fjord_4", 36, 0x200000},    {Kinds::WallSwitch, "fjord_2", 222, 0x40000},
};

// The one bit below 0x400000 that the table leaves out.
static constexpr uint64_t ArchiveLock = 0x80; // opened by its key, wherever it is

static uint64_t FindAt(int32_t kindId, int32_t slot) {
    for (const CollectiblePlace& place : Places) {
        const bool isHere =
            place.kindId == kindId && place.map == Level().mapName && (place.slot == Any || place.slot == slot);
        if (isHere) return place.id;
    }
    // No bit, which MarkFound ignores: wall 793 of amber_2 gives 0x4, but wall 796 gives 0.
    return 0;
}

void CollectibleMask::MarkFound(uint64_t id) {
    // The lowest 22 bits, one for each collectible.
    constexpr uint64_t all = 0x3FFFFF;
    if (id == 0 || foundMask & id) return;
    foundMask |= id;
    ShowInHud({.kind = HudEventKind::CollectibleFound});
    if ((foundMask & all) == all) Awards().UnlockAchievement(Achievement::AllCollectibles);
}

void CollectibleMask::OnDeed(Deed deed, const Entity& thing, const Entity* doer, int32_t item) {
    switch (deed) {
    case Deed::DoorUsed:
    case Deed::SwitchUsed:
    case Deed::WallBroken:
        // Doors, switches and walls count only when the player himself is the doer. The deeds
        // below the fallthrough count whoever did them.
        if (!doer || !doer->isPlayer) return;
        [[fallthrough]];
    case Deed::SecretFound:
    case Deed::LockOpened:
    case Deed::PropPlayed: return MarkFound(FindAt(thing.kindId, thing.slotIndex));
    case Deed::Unlocked:
        if (item == ItemIndex::ArchiveKey) MarkFound(ArchiveLock);
        return;
    default: return;
    }
}
