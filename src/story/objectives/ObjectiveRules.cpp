#include "assets/sounds/SoundEventCatalogue.h"
#include "combat/items/ItemDef.h"
#include "entities/Entity.h"
#include "entities/GameState.h"
#include "entities/MapDescriptor.h"
#include "entities/PlayerClient.h"
#include "entities/StoryHooks.h"
#include "foundation/GameMath.h"
#include "story/objectives/Achievements.h"
#include "story/objectives/ObjectiveTracker.h"
#include "story/StoryScripts.h"
#include "world/EntityWorld.h"
#include "world/sound/SoundSystem.h"

#include <fmt/format.h>

// What the story's flags, doors, locks and items mean to the objectives. Rules name entities by their slots.

// Lines that characters say about an objective, counted from 1.
struct SpeechLine {
    int32_t speaker = 0; // character number
    int32_t sound = 0;   // entry of the sound catalogue; 0: the speaker makes it himself
};
static constexpr SpeechLine lines[] = {
    {101, 1236}, {0, 1237},  {101, 1239}, {101, 1240}, {101, 1247}, {101, 1248}, {101, 1250},
    {101, 1252}, {87, 1045}, {88, 1133},  {87, 1042},  {88, 1130},  {36, 0},
};

// A flag that the player didn't have, and what follows from it in this order.
struct StoryFlagRule {
    int32_t chapter = 0;
    uint32_t flag = 0;
    uint64_t unlock = 0; // achievement
    uint64_t fail = 0;
    int32_t line = 0;
    uint64_t complete = 0;
    uint64_t start = 0;
    uint32_t unlessFlag = 0; // the player's own conditions
    int32_t unlessItem = 0;
};
static constexpr StoryFlagRule rules[] = {
    {.chapter = 1, .flag = 0x4, .start = 0x10},
    {.chapter = 1, .flag = 0x8, .start = 0x1, .unlessFlag = 0x40000000},
    {.chapter = 1, .flag = 0x20, .unlock = 0x400},
    {.chapter = 1, .flag = 0x200, .start = 0x20},
    {.chapter = 1, .flag = 0x2000, .complete = 0x20},
    {.chapter = 1, .flag = 0x200000, .complete = 0x2},
    {.chapter = 1, .flag = 0x400000, .start = 0x2},
    {.chapter = 1, .flag = 0x8000000, .line = 1, .unlessItem = 15},
    {.chapter = 1, .flag = 0x40000000, .complete = 0x1},
    {.chapter = 1, .flag = 0x80000000, .unlock = 0x1000, .complete = 0x10},
    {.chapter = 2, .flag = 0x1, .complete = 0x40},
    {.chapter = 2, .flag = 0x4, .unlock = 0x2000},
    {.chapter = 2, .flag = 0x8, .unlock = 0x10000, .complete = 0x400},
    {.chapter = 2, .flag = 0x8000, .start = 0x400},
    {.chapter = 2, .flag = 0x1000000, .start = 0x40},
    {.chapter = 2, .flag = 0x20000000, .line = 3},
    {.chapter = 2, .flag = 0x80000000, .line = 3},
    {.chapter = 3, .flag = 0x1, .start = 0x1000, .unlessFlag = 0x8},
    {.chapter = 3, .flag = 0x4, .line = 8, .complete = 0x10000, .start = 0x2000},
    {.chapter = 3, .flag = 0x8, .complete = 0x1000},
    {.chapter = 3, .flag = 0x10, .complete = 0x20000},
    {.chapter = 3, .flag = 0x4000, .start = 0x10000},
    {.chapter = 3, .flag = 0x400000, .start = 0x20000},
    {.chapter = 3, .flag = 0x2000000, .complete = 0x2000},
    {.chapter = 3, .flag = 0x80000000, .start = 0x8000, .unlessItem = 24},
    {.chapter = 4, .flag = 0x100, .line = 2},
    {.chapter = 4, .flag = 0x1000, .complete = 0x80000},
    {.chapter = 4, .flag = 0x2000, .complete = 0x40000, .start = 0x200000},
    {.chapter = 4, .flag = 0x4000, .line = 5, .start = 0x100000},
    {.chapter = 4, .flag = 0x8000, .start = 0x40000},
    {.chapter = 4, .flag = 0x200000, .fail = 0x200000, .start = 0x80000},
    {.chapter = 4, .flag = 0x400000, .fail = 0x200000, .start = 0x80000},
    {.chapter = 4, .flag = 0x1000000, .unlock = 0x40000, .complete = 0x100000},
    {.chapter = 5, .flag = 0x8, .start = 0x400000, .unlessItem = 27},
    {.chapter = 5, .flag = 0x40, .line = 6, .start = 0x800000, .unlessItem = 30},
    {.chapter = 5, .flag = 0x80, .line = 7, .unlessItem = 27},
    {.chapter = 6, .flag = 0x20, .fail = 0x1000000, .line = 11},
    {.chapter = 6, .flag = 0x100, .start = 0x1000000},
    {.chapter = 6, .flag = 0x2000000, .line = 9},
    {.chapter = 6, .flag = 0x40000000, .unlock = 0x400000, .complete = 0x1000000},
};

static bool HasFlags(const Entity& player, uint32_t flags) {
    return (static_cast<uint32_t>(player.storyFlags) & flags) == flags;
}

// Of two characters the one who is here says his line, which stands before that of the other.
static int32_t ChooseSpeaker(int32_t firstLine) {
    const bool isFirst = Story().FindCharacter(87), isSecond = Story().FindCharacter(88);
    if (isFirst && isSecond) return Random().RandomInt(100) > 50 ? firstLine : firstLine + 1;
    return isFirst ? firstLine : isSecond ? firstLine + 1 : 0;
}

// The few rules that depend on more than a flag or an item.
static StoryFlagRule Adapt(StoryFlagRule rule, const Entity& player) {
    if (rule.chapter == 2 && rule.line != 0 && HasFlags(player, 0xE0000000)) rule.line = 4;
    if (rule.chapter == 4 && rule.flag == 0x1000 && Objectives().IsActive(0x200000)) {
        rule.unlock = 0x100000;
        rule.complete = 0x200000;
    }
    if (rule.chapter == 6 && rule.line != 0) rule.line = ChooseSpeaker(rule.line);
    if (rule.chapter == 6 && rule.unlock != 0 && HasFlags(player, 0x1C000000)) rule.unlock = 0x800000;
    return rule;
}

static void ShowSubtitle(int32_t line) {
    const std::string_view speaker = StoryScripts::DisplayName(lines[line - 1].speaker);
    const std::string entry = fmt::format("story_{}", line);
    ShowInHud({.kind = HudEventKind::Subtitle,
               .text = entry,
               .table = "StoryLineTexts",
               .speaker = speaker,
               .colour = SpeakerColour::Player});
}

static void SetStoryFlagOnce(Entity& player, uint32_t flag) {
    if (!HasFlags(player, flag)) Story().SetStoryFlag(player, static_cast<int32_t>(flag));
}

void ObjectiveTracker::Apply(const StoryFlagRule& rule, Entity& player) {
    if (rule.unlock) Awards().UnlockAchievement(rule.unlock);
    if (rule.line && lines[rule.line - 1].sound)
        Sound().StartSoundAtEntity(SoundEventCatalogue::Entry(lines[rule.line - 1].sound), &player, 2, 55);
    if (rule.fail) FailObjective(rule.fail);
    if (rule.chapter == 5 && rule.flag == 0x80) SetStoryFlagOnce(player, 0x8);
    if (rule.line) ShowSubtitle(rule.line);
    if (rule.complete) CompleteObjective(rule.complete);
    if (rule.start) StartObjective(rule.start);
}

void ObjectiveTracker::OnStoryFlag(Entity& player, int32_t chapter, int32_t flag) {
    for (const StoryFlagRule& rule : rules) {
        if (rule.chapter != chapter || rule.flag != static_cast<uint32_t>(flag)) continue;
        if (rule.unlessFlag && HasFlags(player, rule.unlessFlag)) return;
        if (rule.unlessItem && player.Client().persistent.inventory[rule.unlessItem] != 0) return;
        return Apply(Adapt(rule, player), player);
    }
}

void ObjectiveTracker::ShowStandingFigureLine(Entity&) {
    ShowSubtitle(13);
}

// --- Doors, locks, items and triggers

static bool IsAt(int32_t chapter, int32_t mapIndex, const Entity& entity, int32_t slot) {
    return Level().chapter == chapter && Game().mapIndex == mapIndex && entity.slotIndex == slot;
}

void ObjectiveTracker::CheckDoor34Use(Entity& door, const Entity* user) {
    if (user && user->isPlayer && IsAt(3, 2, door, 83)) door.label.clear();
}

void ObjectiveTracker::CheckDoor35Use(Entity& door, Entity* user) {
    if (IsAt(1, 0, door, 830)) CompleteObjective(0x4);
    if (IsAt(2, 1, door, 66)) CompleteObjective(0x80);
    if (IsAt(3, 0, door, 483) && user) SetStoryFlagOnce(*user, 0x8);
}

void ObjectiveTracker::CheckItemPickup(const Entity&, const ItemDef& item) {
    constexpr int32_t vaultKey = 34;
    if (item.index == vaultKey) CompleteObjective(0x100);
}

namespace KeyItem {
constexpr int32_t Red = 31;
constexpr int32_t Gate = 36;
constexpr int32_t Brass = 38;
} // namespace KeyItem
static constexpr int32_t RedKeyUnit = 2;

void ObjectiveTracker::CheckLockedUse(Entity& player, Entity& locked, int32_t keyItem) {
    constexpr uint32_t brassLockSeen = 0x80000000;
    if (keyItem == -1 && IsAt(1, 0, locked, 830)) StartObjective(0x4);
    if (keyItem == -1 && IsAt(2, 1, locked, 162)) StartObjective(0x80);
    if (keyItem == KeyItem::Red && Game().unit == RedKeyUnit) StartObjective(0x8);
    if (keyItem == KeyItem::Gate) StartObjective(0x4000);
    if (keyItem == KeyItem::Brass && !HasFlags(player, brassLockSeen)) {
        SetStoryFlagOnce(player, brassLockSeen);
        StartObjective(0x2000000);
    }
}

void ObjectiveTracker::CheckKeyUnlock(Entity&, Entity& opened, int32_t keyItem) {
    constexpr int32_t gateA = 318, gateB = 320; // the same key opens both
    if (keyItem == KeyItem::Red && Game().unit == RedKeyUnit) CompleteObjective(0x8);
    if (keyItem == KeyItem::Gate) {
        const int32_t other = opened.slotIndex == gateA ? gateB : opened.slotIndex == gateB ? gateA : -1;
        if (Entity* gate = World().GetEntity(other)) gate->lockCode = 0;
        CompleteObjective(0x4000);
    }
    if (keyItem == KeyItem::Brass) CompleteObjective(0x2000000);
}

void ObjectiveTracker::CheckKind173Use(const Entity& counter) {
    if (IsAt(2, 2, counter, 126)) CompleteObjective(0x200);
}

void ObjectiveTracker::CheckKind177Use(const Entity&, const Entity*, const ItemDef& item) {
    if (item.index == 24) CompleteObjective(0x8000);
    if (item.index == 27) CompleteObjective(0x400000);
    if (item.index == 30) CompleteObjective(0x800000);
}

void ObjectiveTracker::CheckKind180Touch(const Entity& trigger, const Entity*) {
    if (IsAt(6, 3, trigger, 115)) Awards().UnlockAchievement(0x1000000);
    if (IsAt(2, 2, trigger, 41)) StartObjective(0x200);
}
