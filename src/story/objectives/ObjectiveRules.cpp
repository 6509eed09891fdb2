#include "combat/items/ItemDef.h"
#include "entities/Achievement.h"
#include "entities/Character.h"
#include "entities/CharacterNames.h"
#include "entities/GameState.h"
#include "entities/ItemIndex.h"
#include "entities/MapDescriptor.h"
#include "entities/PlayerClient.h"
#include "entities/StoryFlags.h"
#include "entities/Storyteller.h"
#include "foundation/GameMath.h"
#include "story/objectives/Achievements.h"
#include "story/objectives/Objective.h"
#include "story/objectives/ObjectiveTracker.h"
#include "story/StoryProgress.h"
#include "story/StoryThings.h"
#include "world/sound/SoundSystem.h"

#include <fmt/format.h>

// What the story's flags, doors, locks and items mean to the objectives.

namespace {

// What somebody says about an objective, counted from 1: line 3 has the text "story_3".
enum class StoryLine {
    NoSignet = 1,
    ScoutIsDead,
    PartIsMissing,
    OneCoilForBoth,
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

std::optional<Color> ColourOf(int32_t speaker) {
    if (speaker == Person::Aldous) return {}; // he speaks to others
    return speaker == Person::Traveller ? SpeakerColour::Player : SpeakerColour::Friend;
}

void ShowSubtitle(int32_t line) {
    const std::string entry = fmt::format("story_{}", line);
    ShowInHud({.kind = HudEventKind::Subtitle,
               .text = entry,
               .table = "StoryLineTexts",
               .speaker = CharacterNames::DisplayName(Speeches[line - 1].speaker),
               .colour = ColourOf(Speeches[line - 1].speaker)});
}

void Speak(Character& player, int32_t line) {
    Sound().Play(Speeches[line - 1].sound, &player);
    ShowSubtitle(line);
}

void Say(Character& player, StoryLine line) {
    Speak(player, static_cast<int32_t>(line));
}

// Whichever prisoner is here speaks.
void SayAsPrisoner(Character& player, StoryLine ofBrisk) {
    const bool isBrisk = Story().FindCharacter(Person::Brisk), isJute = Story().FindCharacter(Person::Jute);
    if (!isBrisk && !isJute) return;
    const bool speaksBrisk = isBrisk && (!isJute || Random().RandomInt(100) > 50);
    Speak(player, static_cast<int32_t>(ofBrisk) + (speaksBrisk ? 0 : 1));
}

bool HasAll(const Character& player, int32_t flags) {
    return (player.storyFlags & flags) == flags;
}

bool Carries(const Character& player, int32_t item) {
    return player.Client().persistent.inventory[item] != 0;
}

void SetStoryFlagOnce(Character& player, int32_t flag) {
    if (!HasAll(player, flag)) Story().SetStoryFlag(player, flag);
}

} // namespace

void ObjectiveTracker::OnStoryFlag(Character& player, int32_t chapter, int32_t flag) {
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

void ObjectiveTracker::NoteInAmber(Character& player, int32_t flag) {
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

void ObjectiveTracker::NoteInBirch(Character& player, int32_t flag) {
    constexpr int32_t sawAll =
        Chapter2Flag::SawFirstMachine | Chapter2Flag::MachinesLackCoil | Chapter2Flag::SawSecondMachine;
    switch (flag) {
    case Chapter2Flag::WasRefused:
        if (!HasAll(player, Chapter2Flag::MetAbbot)) StartObjective(Objective::SpeakWithAbbot);
        return;
    case Chapter2Flag::MetAbbot: return CompleteObjective(Objective::SpeakWithAbbot);
    case Chapter2Flag::AbbotWantsPassport: return StartObjective(Objective::BringPassport);
    case Chapter2Flag::FoundPassport: return Awards().UnlockAchievement(Achievement::FoundPassport);
    case Chapter2Flag::GaveAbbotPassport:
        Awards().UnlockAchievement(Achievement::DeliveredPassport);
        return CompleteObjective(Objective::BringPassport);
    case Chapter2Flag::SawFirstMachine:
    case Chapter2Flag::SawSecondMachine:
        return Say(player, HasAll(player, sawAll) ? StoryLine::OneCoilForBoth : StoryLine::PartIsMissing);
    default: return;
    }
}

void ObjectiveTracker::NoteInCopper(Character& player, int32_t flag) {
    switch (flag) {
    case Chapter3Flag::HeardOfStore:
        if (!HasAll(player, Chapter3Flag::SawStore)) StartObjective(Objective::SearchStore);
        return;
    case Chapter3Flag::SawStore: return CompleteObjective(Objective::SearchStore);
    case Chapter3Flag::HeardOfTelegram:
        if (!HasAll(player, Chapter3Flag::FoundTelegram)) StartObjective(Objective::FindTelegram);
        return;
    case Chapter3Flag::FoundTelegram:
        Say(player, StoryLine::Telegram);
        CompleteObjective(Objective::FindTelegram);
        if (!HasAll(player, Chapter3Flag::DunnDied)) StartObjective(Objective::BringTelegram);
        return;
    case Chapter3Flag::DunnHasTelegram: return CompleteObjective(Objective::BringTelegram);
    case Chapter3Flag::DunnDied: return FailObjective(Objective::BringTelegram);
    case Chapter3Flag::DunnGaveKey:
        if (!HasAll(player, Chapter3Flag::LuneDied)) StartObjective(Objective::RemoveMechanic);
        return;
    case Chapter3Flag::LuneDied: return CompleteObjective(Objective::RemoveMechanic);
    case Chapter3Flag::MillLacksFuse: return StartObjective(Objective::ReplaceFuse);
    default: return;
    }
}

void ObjectiveTracker::NoteInDune(Character& player, int32_t flag) {
    switch (flag) {
    case Chapter4Flag::HeardOfDalia:
        if (!(player.storyFlags & (Chapter4Flag::MetDalia | Chapter4Flag::DaliaGaveKey)))
            StartObjective(Objective::SpeakWithDalia);
        return;
    case Chapter4Flag::MetDalia:
        CompleteObjective(Objective::SpeakWithDalia);
        return StartObjective(Objective::FindScout);
    case Chapter4Flag::FaridDied: return Say(player, StoryLine::ScoutIsDead);
    case Chapter4Flag::DaliaAwaitsNews:
    case Chapter4Flag::FaridDiedUnknown:
        FailObjective(Objective::FindScout);
        return StartObjective(Objective::TellDaliaOfScout);
    case Chapter4Flag::DaliaGaveKey:
        CompleteObjective(Objective::SpeakWithDalia); // it may be her first word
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

void ObjectiveTracker::NoteInEmber(Character& player, int32_t flag) {
    switch (flag) {
    case Chapter5Flag::HeardOfValveHandle: return StartObjective(Objective::ReturnValveHandle);
    case Chapter5Flag::FoundPump:
        if (HasAll(player, Chapter5Flag::HeardOfValveHandle) && !IsActive(Objective::ReturnValveHandle)) return;
        SetStoryFlagOnce(player, Chapter5Flag::HeardOfValveHandle);
        if (!Carries(player, ItemIndex::ValveHandle)) Say(player, StoryLine::HandleIsMissing);
        return;
    case Chapter5Flag::FoundObservatory:
        if (!Carries(player, ItemIndex::Coil)) Say(player, StoryLine::CoilBurntThrough);
        return StartObjective(Objective::ReplaceCoil);
    default: return;
    }
}

void ObjectiveTracker::NoteInFjord(Character& player, int32_t flag) {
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

void ObjectiveTracker::ShowDebtPromise() {
    ShowSubtitle(static_cast<int32_t>(StoryLine::DebtPromised));
}

// --- What the player does to doors, locks and machines

namespace {

constexpr int32_t Amber = 2; // the unit where the red key opens the ledger room

// What is put where it is missing. Whoever has it before he sees that counts as having seen it.
struct MissingPart {
    int32_t item, chapter, seen;
    uint64_t objective;
};
constexpr MissingPart MissingParts[] = {
    {ItemIndex::Fuse, 3, Chapter3Flag::MillLacksFuse, Objective::ReplaceFuse},
    {ItemIndex::ValveHandle, 5, Chapter5Flag::HeardOfValveHandle, Objective::ReturnValveHandle},
    {ItemIndex::Coil, 5, Chapter5Flag::FoundObservatory, Objective::ReplaceCoil},
};

} // namespace

void ObjectiveTracker::OnDeed(Deed deed, Entity& thing, Entity* doer, int32_t item) {
    switch (deed) {
    case Deed::DoorUsed: return UseDoor(thing, doer);
    case Deed::LockTried: return TryLock(*ToCharacter(doer), thing, item);
    case Deed::Unlocked: return Unlock(item);
    case Deed::ItemTaken:
        if (item == ItemIndex::VaultKey) CompleteObjective(Objective::FindVaultKey);
        return;
    case Deed::ItemGiven:
        for (const MissingPart& part : MissingParts) {
            if (part.item != item || part.chapter != Level().chapter) continue;
            SetStoryFlagOnce(*ToCharacter(doer), part.seen);
            CompleteObjective(part.objective);
            Progress().MarkJournalLine(0); // or it would go on asking for the part
        }
        return;
    case Deed::CounterUsed:
        if (Is(thing, StoryThing::ReadingRoomLock)) CompleteObjective(Objective::OpenReadingRoom);
        return;
    case Deed::VolumeTouched:
        if (Is(thing, StoryThing::MastRoom)) Awards().UnlockAchievement(Achievement::FoundHiddenPlace);
        if (Is(thing, StoryThing::ReadingRoomShelf)) StartObjective(Objective::OpenReadingRoom);
        return;
    default: return;
    }
}

void ObjectiveTracker::UseDoor(Entity& door, Entity* user) {
    const bool isByOthers = user && !user->isPlayer; // which helps whoever looks for a way in
    const auto complete = [&](auto objective) {
        if (!isByOthers || IsActive(objective)) CompleteObjective(objective);
    };
    if (Is(door, StoryThing::Strongroom)) complete(Objective::EnterStrongroom);
    if (Is(door, StoryThing::BellHouseBackDoor)) complete(Objective::EnterBellHouse);
    Character* player = ToCharacter(user);
    if (!player || isByOthers) return;
    if (Is(door, StoryThing::BellHouseBackDoor)) SetStoryFlagOnce(*player, Chapter2Flag::EnteredBellHouse);
    if (Is(door, StoryThing::PaymastersStore)) SetStoryFlagOnce(*player, Chapter3Flag::SawStore);
    if (Is(door, StoryThing::SwitchLocker)) door.label.clear(); // the switch leaves it alone from now on
}

void ObjectiveTracker::TryLock(Character& player, const Entity& locked, int32_t key) {
    if (key == 0 && Is(locked, StoryThing::Strongroom)) StartObjective(Objective::EnterStrongroom);
    if (key == 0 && Is(locked, StoryThing::BellHouseFrontDoor) && !HasAll(player, Chapter2Flag::EnteredBellHouse))
        StartObjective(Objective::EnterBellHouse);
    if (key == ItemIndex::RedKey && Game().unit == Amber) StartObjective(Objective::FindLedgerRoomKey);
    if (key == ItemIndex::GateKey && Level().chapter == 3) StartObjective(Objective::FindWorksKey);
    if (key == ItemIndex::BrassKey && !HasAll(player, Chapter6Flag::SawBrassLock)) {
        SetStoryFlagOnce(player, Chapter6Flag::SawBrassLock);
        StartObjective(Objective::FindBrassKey);
    }
}

void ObjectiveTracker::Unlock(int32_t key) {
    if (key == ItemIndex::RedKey && Game().unit == Amber) CompleteObjective(Objective::FindLedgerRoomKey);
    if (key == ItemIndex::GateKey) {
        for (StoryThing thing : {StoryThing::TelegramLocker, StoryThing::CashLocker}) // one key for both
            if (Entity* locker = Find(thing)) locker->lockCode = 0;
        CompleteObjective(Objective::FindWorksKey);
    }
    if (key == ItemIndex::BrassKey) CompleteObjective(Objective::FindBrassKey);
}
