#include "assets/sounds/SoundEventCatalogue.h"
#include "combat/items/ItemDef.h"
#include "entities/Achievement.h"
#include "entities/CharacterNames.h"
#include "entities/Entity.h"
#include "entities/GameState.h"
#include "entities/ItemIndex.h"
#include "entities/MapDescriptor.h"
#include "entities/PlayerClient.h"
#include "entities/StoryFlags.h"
#include "entities/StoryHooks.h"
#include "foundation/GameMath.h"
#include "story/objectives/Achievements.h"
#include "story/objectives/Objective.h"
#include "story/objectives/ObjectiveTracker.h"
#include "story/StoryScripts.h"
#include "world/EntityWorld.h"
#include "world/sound/SoundSystem.h"

#include <fmt/format.h>

// What the story's flags, doors, locks and items mean to the objectives. Rules name entities by their slots.

namespace {

// What somebody says about an objective, counted from 1: line 3 has the text "story_3".
enum class StoryLine {
    NoSignet = 1,
    ScoutIsDead,
    PartIsMissing,
    OneCoilForThree,
    Raiders,
    CoilBurntThrough,
    HandleIsMissing,
    Telegram,
    QuietPlease, // Brisk's words; Jute has others, which come next
    ShotHeard = 11,
    DebtPromised = 13,
};

struct Speech {
    int32_t speaker;
    int32_t sound; // entry of the sound catalogue; 0: the speaker makes it himself
};
constexpr Speech Speeches[] = {
    {Person::Traveller, 1236}, {Person::Stranger, 1237},  {Person::Traveller, 1239}, {Person::Traveller, 1240},
    {Person::Traveller, 1247}, {Person::Traveller, 1248}, {Person::Traveller, 1250}, {Person::Traveller, 1252},
    {Person::Brisk, 1045},     {Person::Jute, 1133},      {Person::Brisk, 1042},     {Person::Jute, 1130},
    {Person::Aldous, 0},
};

void ShowSubtitle(int32_t line) {
    const std::string entry = fmt::format("story_{}", line);
    ShowInHud({.kind = HudEventKind::Subtitle,
               .text = entry,
               .table = "StoryLineTexts",
               .speaker = StoryScripts::DisplayName(Speeches[line - 1].speaker),
               .colour = SpeakerColour::Player});
}

void Speak(Entity& player, int32_t line) {
    Sound().StartSoundAtEntity(SoundEventCatalogue::Entry(Speeches[line - 1].sound), &player, 2, 55);
    ShowSubtitle(line);
}

void Say(Entity& player, StoryLine line) {
    Speak(player, static_cast<int32_t>(line));
}

// Whichever prisoner is here speaks.
void SayAsPrisoner(Entity& player, StoryLine ofBrisk) {
    const bool isBrisk = Story().FindCharacter(Person::Brisk), isJute = Story().FindCharacter(Person::Jute);
    if (!isBrisk && !isJute) return;
    const bool speaksBrisk = isBrisk && (!isJute || Random().RandomInt(100) > 50);
    Speak(player, static_cast<int32_t>(ofBrisk) + (speaksBrisk ? 0 : 1));
}

bool HasAll(const Entity& player, int32_t flags) {
    return (player.storyFlags & flags) == flags;
}

bool Carries(const Entity& player, int32_t item) {
    return player.Client().persistent.inventory[item] != 0;
}

void SetStoryFlagOnce(Entity& player, int32_t flag) {
    if (!HasAll(player, flag)) Story().SetStoryFlag(player, flag);
}

} // namespace

void ObjectiveTracker::OnStoryFlag(Entity& player, int32_t chapter, int32_t flag) {
    switch (chapter) {
    case 1: return NoteInAmber(player, flag);
    case 2: return NoteInBirch(player, flag);
    case 3: return NoteInCopper(player, flag);
    case 4: return NoteInDune(player, flag);
    case 5: return NoteInEmber(player, flag);
    case 6: return NoteInFjord(player, flag);
    default: return;
    }
}

void ObjectiveTracker::NoteInAmber(Entity& player, int32_t flag) {
    switch (flag) {
    case Chapter1Flag::MetTrader:
        if (!HasAll(player, Chapter1Flag::TraderHasLedger)) StartObjective(Objective::BringLedger);
        return;
    case Chapter1Flag::TraderHasLedger: return CompleteObjective(Objective::BringLedger);
    case Chapter1Flag::CrakeGaveKnife: return Awards().UnlockAchievement(Achievement::CrakesKnife);
    case Chapter1Flag::MetReeve: return StartObjective(Objective::FindCrank);
    case Chapter1Flag::ReeveMadeKey: return CompleteObjective(Objective::FindCrank);
    case Chapter1Flag::TomAskedTwice: return StartObjective(Objective::FindDrawing);
    case Chapter1Flag::TomOpenedStore: return CompleteObjective(Objective::FindDrawing);
    case Chapter1Flag::FoundShip:
        if (!Carries(player, ItemIndex::Signet)) Say(player, StoryLine::NoSignet);
        return;
    case Chapter1Flag::LacksSignet: return StartObjective(Objective::FindSignet);
    case Chapter1Flag::HandedInSignet:
        Awards().UnlockAchievement(Achievement::HandedInSignet);
        return CompleteObjective(Objective::FindSignet);
    default: return;
    }
}

void ObjectiveTracker::NoteInBirch(Entity& player, int32_t flag) {
    constexpr int32_t sawAll =
        Chapter2Flag::SawFirstMachine | Chapter2Flag::MachinesLackCoil | Chapter2Flag::SawSecondMachine;
    switch (flag) {
    case Chapter2Flag::WasRefused: return StartObjective(Objective::SpeakWithAbbot);
    case Chapter2Flag::MetAbbot: return CompleteObjective(Objective::SpeakWithAbbot);
    case Chapter2Flag::AbbotWantsPassport: return StartObjective(Objective::BringPassport);
    case Chapter2Flag::FoundPassport: return Awards().UnlockAchievement(Achievement::FoundPassport);
    case Chapter2Flag::GaveAbbotPassport:
        Awards().UnlockAchievement(Achievement::DeliveredPassport);
        return CompleteObjective(Objective::BringPassport);
    case Chapter2Flag::SawFirstMachine:
    case Chapter2Flag::SawSecondMachine:
        return Say(player, HasAll(player, sawAll) ? StoryLine::OneCoilForThree : StoryLine::PartIsMissing);
    default: return;
    }
}

void ObjectiveTracker::NoteInCopper(Entity& player, int32_t flag) {
    switch (flag) {
    case Chapter3Flag::HeardOfStore:
        if (!HasAll(player, Chapter3Flag::SawStore)) StartObjective(Objective::SearchStore);
        return;
    case Chapter3Flag::SawStore: return CompleteObjective(Objective::SearchStore);
    case Chapter3Flag::HeardOfTelegram: return StartObjective(Objective::FindTelegram);
    case Chapter3Flag::FoundTelegram:
        Say(player, StoryLine::Telegram);
        CompleteObjective(Objective::FindTelegram);
        return StartObjective(Objective::BringTelegram);
    case Chapter3Flag::DunnHasTelegram: return CompleteObjective(Objective::BringTelegram);
    case Chapter3Flag::DunnGaveKey: return StartObjective(Objective::RemoveMechanic);
    case Chapter3Flag::LuneDied: return CompleteObjective(Objective::RemoveMechanic);
    case Chapter3Flag::MillLacksFuse:
        if (!Carries(player, ItemIndex::Fuse)) StartObjective(Objective::ReplaceFuse);
        return;
    default: return;
    }
}

void ObjectiveTracker::NoteInDune(Entity& player, int32_t flag) {
    switch (flag) {
    case Chapter4Flag::HeardOfDalia: return StartObjective(Objective::SpeakWithDalia);
    case Chapter4Flag::MetDalia:
        CompleteObjective(Objective::SpeakWithDalia);
        return StartObjective(Objective::FindScout);
    case Chapter4Flag::FaridDied: return Say(player, StoryLine::ScoutIsDead);
    case Chapter4Flag::DaliaAwaitsNews:
    case Chapter4Flag::FaridDiedUnknown:
        FailObjective(Objective::FindScout);
        return StartObjective(Objective::TellDaliaOfScout);
    case Chapter4Flag::DaliaGaveKey:
        if (!IsActive(Objective::FindScout)) return CompleteObjective(Objective::TellDaliaOfScout);
        Awards().UnlockAchievement(Achievement::BefriendedScout);
        return CompleteObjective(Objective::FindScout);
    case Chapter4Flag::SawRaiders: Say(player, StoryLine::Raiders); return StartObjective(Objective::FindRaiderLeader);
    case Chapter4Flag::MetRaiderLeader:
        Awards().UnlockAchievement(Achievement::MetRaiderLeader);
        return CompleteObjective(Objective::FindRaiderLeader);
    default: return;
    }
}

void ObjectiveTracker::NoteInEmber(Entity& player, int32_t flag) {
    switch (flag) {
    case Chapter5Flag::HeardOfValveHandle:
        if (!Carries(player, ItemIndex::ValveHandle)) StartObjective(Objective::ReturnValveHandle);
        return;
    case Chapter5Flag::FoundPump:
        if (Carries(player, ItemIndex::ValveHandle)) return;
        SetStoryFlagOnce(player, Chapter5Flag::HeardOfValveHandle);
        return Say(player, StoryLine::HandleIsMissing);
    case Chapter5Flag::FoundObservatory:
        if (Carries(player, ItemIndex::Coil)) return;
        Say(player, StoryLine::CoilBurntThrough);
        return StartObjective(Objective::ReplaceCoil);
    default: return;
    }
}

void ObjectiveTracker::NoteInFjord(Entity& player, int32_t flag) {
    constexpr int32_t diedQuietly =
        Chapter6Flag::AlphaDiedQuietly | Chapter6Flag::BravoDiedQuietly | Chapter6Flag::CarrowDiedQuietly;
    switch (flag) {
    case Chapter6Flag::HeardOfGuards: return StartObjective(Objective::RemoveGuardsQuietly);
    case Chapter6Flag::CrossedSilentLine: return SayAsPrisoner(player, StoryLine::QuietPlease);
    case Chapter6Flag::GuardsHeardShot:
        FailObjective(Objective::RemoveGuardsQuietly);
        return SayAsPrisoner(player, StoryLine::ShotHeard);
    case Chapter6Flag::FreedPrisonersQuietly:
        Awards().UnlockAchievement(HasAll(player, diedQuietly) ? Achievement::GuardsDiedQuietly
                                                               : Achievement::FreedPrisoners);
        return CompleteObjective(Objective::RemoveGuardsQuietly);
    default: return;
    }
}

void ObjectiveTracker::ShowStandingFigureLine() {
    ShowSubtitle(static_cast<int32_t>(StoryLine::DebtPromised));
}

// --- Doors, locks, items and triggers

static bool IsAt(int32_t chapter, int32_t mapIndex, const Entity& entity, int32_t slot) {
    return Level().chapter == chapter && Game().mapIndex == mapIndex && entity.slotIndex == slot;
}

void ObjectiveTracker::CheckDoor34Use(Entity& door, const Entity* user) {
    if (user && user->isPlayer && IsAt(3, 2, door, 83)) door.label.clear();
}

void ObjectiveTracker::CheckDoor35Use(Entity& door, Entity* user) {
    if (IsAt(1, 0, door, 830)) CompleteObjective(Objective::EnterStrongroom);
    if (IsAt(2, 1, door, 66)) CompleteObjective(Objective::EnterBellHouse);
    if (IsAt(3, 0, door, 483) && user) SetStoryFlagOnce(*user, Chapter3Flag::SawStore);
}

void ObjectiveTracker::CheckItemPickup(const Entity&, const ItemDef& item) {
    if (item.index == ItemIndex::VaultKey) CompleteObjective(Objective::FindVaultKey);
}

static constexpr int32_t Amber = 2; // the unit where the red key opens the ledger room

void ObjectiveTracker::CheckLockedUse(Entity& player, Entity& locked, int32_t keyItem) {
    if (keyItem == -1 && IsAt(1, 0, locked, 830)) StartObjective(Objective::EnterStrongroom);
    if (keyItem == -1 && IsAt(2, 1, locked, 162)) StartObjective(Objective::EnterBellHouse);
    if (keyItem == ItemIndex::RedKey && Game().unit == Amber) StartObjective(Objective::FindLedgerRoomKey);
    if (keyItem == ItemIndex::GateKey) StartObjective(Objective::FindWorksKey);
    if (keyItem == ItemIndex::BrassKey && !HasAll(player, Chapter6Flag::SawBrassLock)) {
        SetStoryFlagOnce(player, Chapter6Flag::SawBrassLock);
        StartObjective(Objective::FindBrassKey);
    }
}

void ObjectiveTracker::CheckKeyUnlock(Entity&, Entity& opened, int32_t keyItem) {
    constexpr int32_t gateA = 318, gateB = 320; // the same key opens both
    if (keyItem == ItemIndex::RedKey && Game().unit == Amber) CompleteObjective(Objective::FindLedgerRoomKey);
    if (keyItem == ItemIndex::GateKey) {
        const int32_t other = opened.slotIndex == gateA ? gateB : opened.slotIndex == gateB ? gateA : -1;
        if (Entity* gate = World().GetEntity(other)) gate->lockCode = 0;
        CompleteObjective(Objective::FindWorksKey);
    }
    if (keyItem == ItemIndex::BrassKey) CompleteObjective(Objective::FindBrassKey);
}

void ObjectiveTracker::CheckKind173Use(const Entity& counter) {
    if (IsAt(2, 2, counter, 126)) CompleteObjective(Objective::OpenReadingRoom);
}

void ObjectiveTracker::CheckKind177Use(const Entity&, const Entity*, const ItemDef& item) {
    if (item.index == ItemIndex::Fuse) CompleteObjective(Objective::ReplaceFuse);
    if (item.index == ItemIndex::ValveHandle) CompleteObjective(Objective::ReturnValveHandle);
    if (item.index == ItemIndex::Coil) CompleteObjective(Objective::ReplaceCoil);
}

void ObjectiveTracker::CheckKind180Touch(const Entity& trigger, const Entity*) {
    if (IsAt(6, 3, trigger, 115)) Awards().UnlockAchievement(Achievement::FoundHiddenPlace);
    if (IsAt(2, 2, trigger, 41)) StartObjective(Objective::OpenReadingRoom);
}
