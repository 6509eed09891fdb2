/*
 * Turns deeds that entities report into found keepsakes. The thing is looked up among the hiding
 * places, which gives a bit of foundMask; the archive's keepsake goes by the key that opened the
 * lock. A new bit is announced with its name and the number found so far, and the full set unlocks
 * an achievement.
 */
#include "story/objectives/KeepsakeTracker.h"

#include "entities/Achievement.h"
#include "entities/Entity.h"
#include "entities/GameState.h"
#include "entities/HudEvent.h"
#include "entities/ItemIndex.h"
#include "entities/Storyteller.h"
#include "story/objectives/Achievements.h"
#include "story/StoryThings.h"

#include <algorithm>
#include <bit>
#include <fmt/format.h>

struct Keepsake {
    StoryThing hiddenBy{};
    // A single bit, since its position becomes the number in the keepsake's name.
    uint64_t id = 0;
};
// Several things may share a bit: the boards in cellar, court, chapel and on the roof all give
// 0x4, so only the first of them brings a keepsake.
static constexpr Keepsake Hidden[] = {
    {StoryThing::SleepersCellar, 0x1},
    {StoryThing::StoreLoft, 0x2},
    {StoryThing::BoardsInCellar, 0x4},
    {StoryThing::BoardsInCourt, 0x4},
    {StoryThing::BoardsInChapel, 0x4},
    {StoryThing::BoardsOnRoof, 0x4},
    {StoryThing::CandleTomb, 0x8},
    {StoryThing::FirstBell, 0x10},
    {StoryThing::PilgrimsGrave, 0x20},
    {StoryThing::YardBoards, 0x40},
    {StoryThing::Tapestry, 0x100},
    {StoryThing::TapestryCrawlway, 0x200},
    {StoryThing::CountingRoomKeys, 0x400},
    {StoryThing::DealersPapers, 0x800},
    {StoryThing::MinersHollow, 0x1000},
    {StoryThing::PumpMastersCoat, 0x2000},
    {StoryThing::PumpMastersBottles, 0x4000},
    {StoryThing::PumpMastersTools, 0x8000},
    {StoryThing::WatchersShelves, 0x10000},
    {StoryThing::NetStoreBoards, 0x20000},
    {StoryThing::ArmourySwitch, 0x40000},
    {StoryThing::OfficersCache, 0x80000},
    {StoryThing::FuelStoreBoards, 0x100000},
    {StoryThing::IceDoor, 0x200000},
};
static constexpr uint64_t KeepsakeOfArchive = 0x80; // behind the lock of its key, wherever it is

static uint64_t HiddenBy(const Entity& thing) {
    const auto keepsake = std::ranges::find_if(Hidden, [&](const Keepsake& each) { return Is(thing, each.hiddenBy); });
    // 0 means that nothing is hidden there, and MarkFound lets it pass.
    return keepsake == std::end(Hidden) ? 0 : keepsake->id;
}

void KeepsakeTracker::MarkFound(uint64_t id) {
    constexpr uint64_t all = 0x3FFFFF;
    if (id == 0 || foundMask & id) return;
    foundMask |= id;
    // The bit's position, not the order of finding: 0x100 is KEEPSAKE_8 even when it is the first
    // one found.
    const std::string name = fmt::format("KEEPSAKE_{}", std::countr_zero(id));
    // The bit is already set here, so the count includes the new keepsake.
    ShowInHud(News::KeepsakeFound{name, std::popcount(foundMask)});
    if ((foundMask & all) == all) UnlockedAchievements().UnlockAchievement(Achievement::AllKeepsakes);
}

void KeepsakeTracker::OnDeed(Deed deed, const Entity& thing, const Entity* doer, int32_t item) {
    switch (deed) {
    case Deed::DoorUsed:
    case Deed::SwitchUsed:
    case Deed::WallBroken:
        // A door, switch or wall needs the player as its doer; the deeds that follow count without
        // one.
        if (!doer || !doer->isPlayer) return;
        [[fallthrough]];
    case Deed::SecretFound:
    case Deed::LockOpened:
    case Deed::PropPlayed: return MarkFound(HiddenBy(thing));
    case Deed::Unlocked:
        if (item == ItemIndex::ArchiveKey) MarkFound(KeepsakeOfArchive);
        return;
    default: return;
    }
}
