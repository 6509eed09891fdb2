/*
 * Decides which objectives begin, end or fail. Story flags come in through OnStoryFlag and go to
 * the chapter they belong to; deeds done to doors, locks, items and people come in through OnDeed.
 * The two meet where a deed sets a story flag, whose own case then holds the rule for the
 * objective. Things may happen out of the expected order, so many cases first ask the player's
 * flags or what he carries. Errands that depend on a person are given up when that person is lost,
 * even before they begin.
 */
#include "characters/quarrels/Blame.h"
#include "combat/items/ItemDef.h"
#include "entities/Achievement.h"
#include "entities/Character.h"
#include "entities/CharacterNames.h"
#include "entities/GameState.h"
#include "entities/HudEvent.h"
#include "entities/ItemIndex.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "entities/StoryFlags.h"
#include "entities/Storyteller.h"
#include "foundation/RandomNumbers.h"
#include "story/chapters/Chapters.h"
#include "story/objectives/Achievements.h"
#include "story/objectives/Objective.h"
#include "story/objectives/ObjectiveTracker.h"
#include "story/StoryProgress.h"
#include "story/StoryThings.h"
#include "story/StoryVoices.h"
#include "world/sound/SoundSystem.h"

#include <fmt/format.h>

// What the story's flags, doors, locks and items mean to the objectives.

namespace {

void Speak(PlayerCharacter& player, int32_t line) {
    const auto& [speaker, sound] = StoryLineVoices[line - 1];
    Sound().Play(sound, &player);
    ShowInHud(News::Subtitle{.speaker = CharacterNames::DisplayName(speaker),
                             .table = "StoryLineTexts",
                             .text = fmt::format("story_{}", line),
                             .colour = speaker == Person::Traveller ? SpeakerColour::Player : SpeakerColour::Friend});
}

void Say(PlayerCharacter& player, StoryLine line) {
    Speak(player, static_cast<int32_t>(line));
}

// Whichever prisoner is here speaks.
void SayAsPrisoner(PlayerCharacter& player, StoryLine ofBrisk) {
    const bool isBrisk = Story().FindCharacter(Person::Brisk), isJute = Story().FindCharacter(Person::Jute);
    // Nobody is left to speak, so the line is dropped.
    if (!isBrisk && !isJute) return;
    // Chance decides only when both are here.
    const bool speaksBrisk = isBrisk && (!isJute || Random().RandomInt(100) > 50);
    // Jute's version of a line must directly follow Brisk's in StoryLine, as it is found by adding
    // 1.
    Speak(player, static_cast<int32_t>(ofBrisk) + (speaksBrisk ? 0 : 1));
}

// Every one of the given flags must be set; where one of several is enough, the callers test
// storyFlags themselves.
bool HasAll(const PlayerCharacter& player, int32_t flags) {
    return (player.storyFlags & flags) == flags;
}

} // namespace

// The chapter tells which set of flags the number belongs to, so it must be the flag's own
// chapter. Other chapters have no objectives that hang on flags.
void ObjectiveTracker::OnStoryFlag(PlayerCharacter& player, int32_t chapter, int32_t flag) {
    switch (chapter) {
    case AmberChapter::Number: return NoteInAmber(player, flag);
    case BirchChapter::Number: return NoteInBirch(player, flag);
    case CopperChapter::Number: return NoteInCopper(player, flag);
    case DuneChapter::Number: return NoteInDune(player, flag);
    case EmberChapter::Number: return NoteInEmber(player, flag);
    case FjordChapter::Number: return NoteInFjord(player, flag);
    default: return;
    }
}

void ObjectiveTracker::NoteInAmber(PlayerCharacter& player, int32_t flag) {
    switch (flag) {
    case AmberFlag::MetTrader:
        // If the ledger has been handed over already, meeting the trader must not ask for it.
        if (!HasAll(player, AmberFlag::TraderHasLedger)) StartObjective(Objective::BringLedger);
        return;
    case AmberFlag::TraderHasLedger: return CompleteObjective(Objective::BringLedger);
    case AmberFlag::CrakeGaveKnife: return UnlockedAchievements().UnlockAchievement(Achievement::CrakesKnife);
    case AmberFlag::MetReeve: return StartObjective(Objective::FindCrank);
    case AmberFlag::ReeveMadeKey: return CompleteObjective(Objective::FindCrank);
    case AmberFlag::TomAskedTwice: return StartObjective(Objective::FindDrawing);
    case AmberFlag::TomOpenedStore:
        StartObjective(Objective::FindDrawing); // he may have got it before he asked again
        return CompleteObjective(Objective::FindDrawing);
    case AmberFlag::FoundShip:
        // Only the remark depends on what he carries. The search for the signet begins with
        // LacksSignet.
        if (!player.Record().carried.Has(ItemIndex::Signet)) Say(player, StoryLine::NoSignet);
        return;
    case AmberFlag::LacksSignet: return StartObjective(Objective::FindSignet);
    case AmberFlag::HandedInSignet:
        UnlockedAchievements().UnlockAchievement(Achievement::HandedInSignet);
        return CompleteObjective(Objective::FindSignet);
    default: return;
    }
}

void ObjectiveTracker::NoteInBirch(PlayerCharacter& player, int32_t flag) {
    constexpr int32_t sawAll = BirchFlag::SawFirstMachine | BirchFlag::MachinesLackCoil | BirchFlag::SawSecondMachine;
    switch (flag) {
    case BirchFlag::WasRefused:
        // Begun as an errand, so that it stays away if the abbot has been lost before the player
        // is refused.
        if (!HasAll(player, BirchFlag::MetAbbot)) StartErrand(Objective::SpeakWithAbbot);
        return;
    case BirchFlag::MetAbbot:
    case BirchFlag::AbbotWantsProof: // for earlier saves, in which he had to tell all first
        return CompleteObjective(Objective::SpeakWithAbbot);
    case BirchFlag::AbbotWantsPassport: return StartObjective(Objective::BringPassport);
    case BirchFlag::FoundPassport: return UnlockedAchievements().UnlockAchievement(Achievement::FoundPassport);
    case BirchFlag::GaveAbbotPassport:
        UnlockedAchievements().UnlockAchievement(Achievement::DeliveredPassport);
        return CompleteObjective(Objective::BringPassport);
    case BirchFlag::SawFirstMachine:
    case BirchFlag::SawSecondMachine:
        // The machines may be seen in either order. The line about one coil for both needs all
        // three flags; with any of them missing he only notes that a part is missing.
        return Say(player, HasAll(player, sawAll) ? StoryLine::OneCoilForBoth : StoryLine::PartIsMissing);
    default: return;
    }
}

void ObjectiveTracker::NoteInCopper(PlayerCharacter& player, int32_t flag) {
    switch (flag) {
    case CopperFlag::HeardOfStore:
        // Hearing of the store after having seen it would start a search that is already over.
        if (!HasAll(player, CopperFlag::SawStore)) StartObjective(Objective::SearchStore);
        return;
    case CopperFlag::SawStore:
        StartObjective(Objective::SearchStore); // he may have looked before he heard of it
        return CompleteObjective(Objective::SearchStore);
    case CopperFlag::HeardOfTelegram:
        if (!HasAll(player, CopperFlag::FoundTelegram)) StartObjective(Objective::FindTelegram);
        return;
    case CopperFlag::FoundTelegram:
        Say(player, StoryLine::Telegram);
        CompleteObjective(Objective::FindTelegram);
        // There is nobody to bring it to once Dunn is dead. If he dies later, DunnDied fails the
        // errand.
        if (!HasAll(player, CopperFlag::DunnDied)) StartErrand(Objective::BringTelegram);
        return;
    case CopperFlag::DunnHasTelegram: return CompleteObjective(Objective::BringTelegram);
    case CopperFlag::DunnDied: return FailObjective(Objective::BringTelegram);
    case CopperFlag::DunnGaveKey:
        // The mechanic may have died before the key was given, and then there is nothing left to
        // do.
        if (!HasAll(player, CopperFlag::LuneDied)) StartObjective(Objective::RemoveMechanic);
        return;
    case CopperFlag::LuneDied: return CompleteObjective(Objective::RemoveMechanic);
    case CopperFlag::MillLacksFuse: return StartObjective(Objective::ReplaceFuse);
    default: return;
    }
}

void ObjectiveTracker::NoteInDune(PlayerCharacter& player, int32_t flag) {
    switch (flag) {
    case DuneFlag::HeardOfDalia:
        // Either flag shows that he has spoken with her, so this can't use HasAll, which would ask
        // for both.
        if (!(player.storyFlags & (DuneFlag::MetDalia | DuneFlag::DaliaGaveKey)))
            StartErrand(Objective::SpeakWithDalia);
        return;
    case DuneFlag::MetDalia: CompleteObjective(Objective::SpeakWithDalia); return StartObjective(Objective::FindScout);
    case DuneFlag::FaridDied: return Say(player, StoryLine::ScoutIsDead);
    case DuneFlag::DaliaAwaitsNews:
    case DuneFlag::FaridDiedUnknown:
        // The search ends in failure and the bad news takes its place. As an errand, it doesn't
        // begin if Dalia has been lost.
        FailObjective(Objective::FindScout);
        return StartErrand(Objective::TellDaliaOfScout);
    case DuneFlag::DaliaGaveKey:
        CompleteObjective(Objective::SpeakWithDalia); // it may be her first word
        // Whether the search is still active tells why she gave the key. If it failed earlier, he
        // brought the news of the scout; if it is still open, the scout was found, which also
        // earns the achievement.
        if (!IsActive(Objective::FindScout)) return CompleteObjective(Objective::TellDaliaOfScout);
        UnlockedAchievements().UnlockAchievement(Achievement::BefriendedScout);
        return CompleteObjective(Objective::FindScout);
    case DuneFlag::SawRaiders:
        if (HasAll(player, DuneFlag::MetRaiderLeader)) return; // he comes back from him
        Say(player, StoryLine::Raiders);
        return StartObjective(Objective::FindRaiderLeader);
    case DuneFlag::MetRaiderLeader:
        UnlockedAchievements().UnlockAchievement(Achievement::MetRaiderLeader);
        return CompleteObjective(Objective::FindRaiderLeader);
    default: return;
    }
}

void ObjectiveTracker::NoteInEmber(PlayerCharacter& player, int32_t flag) {
    switch (flag) {
    case EmberFlag::HeardOfValveHandle: return StartObjective(Objective::ReturnValveHandle);
    case EmberFlag::FoundPump:
        // He has heard of the handle and the objective is no longer active, so finding the pump
        // must not bring it up again.
        if (HasAll(player, EmberFlag::HeardOfValveHandle) && !IsActive(Objective::ReturnValveHandle)) return;
        // Finding the pump counts as having heard of the handle; that flag's own case above is the
        // one that starts the objective.
        Story().SetStoryFlag(EmberFlag::HeardOfValveHandle);
        if (!player.Record().carried.Has(ItemIndex::ValveHandle)) Say(player, StoryLine::HandleIsMissing);
        return;
    case EmberFlag::FoundObservatory:
        // With the coil in hand the remark would be wrong, but the objective begins either way.
        if (!player.Record().carried.Has(ItemIndex::Coil)) Say(player, StoryLine::CoilBurntThrough);
        return StartObjective(Objective::ReplaceCoil);
    default: return;
    }
}

void ObjectiveTracker::NoteInFjord(PlayerCharacter& player, int32_t flag) {
    // The three flags together earn the better achievement; two of them still give only
    // FreedPrisoners.
    constexpr int32_t diedQuietly =
        FjordFlag::AlphaDiedQuietly | FjordFlag::BravoDiedQuietly | FjordFlag::CarrowDiedQuietly;
    switch (flag) {
    case FjordFlag::HeardOfGuards: return StartObjective(Objective::RemoveGuardsQuietly);
    case FjordFlag::CrossedSilentLine: return SayAsPrisoner(player, StoryLine::QuietPlease);
    case FjordFlag::GuardsHeardShot:
        FailObjective(Objective::RemoveGuardsQuietly);
        return SayAsPrisoner(player, StoryLine::ShotHeard);
    case FjordFlag::FreedPrisonersQuietly:
        // The objective is completed in both cases, only the achievement differs.
        UnlockedAchievements().UnlockAchievement(HasAll(player, diedQuietly) ? Achievement::GuardsDiedQuietly
                                                                             : Achievement::FreedPrisoners);
        return CompleteObjective(Objective::RemoveGuardsQuietly);
    default: return;
    }
}

// --- What the player does to doors, locks and machines

namespace {

// What is put where it is missing. Whoever has it before he sees that counts as having seen it.
struct MissingPart {
    // The flag in seen belongs to this chapter, and so it may be set only there.
    int32_t item, chapter, seen;
    uint64_t objective;
};
constexpr MissingPart MissingParts[] = {
    {ItemIndex::Fuse, CopperChapter::Number, CopperFlag::MillLacksFuse, Objective::ReplaceFuse},
    {ItemIndex::ValveHandle, EmberChapter::Number, EmberFlag::HeardOfValveHandle, Objective::ReturnValveHandle},
    {ItemIndex::Coil, EmberChapter::Number, EmberFlag::FoundObservatory, Objective::ReplaceCoil},
};

// What ends with a word to somebody, and comes to nothing without him.
struct Errand {
    uint64_t objective;
    int32_t person;
    // Without a deputy of his own, the person stands in for himself, so that both questions in
    // GiveUpErrandsTo are about the same one.
    int32_t deputy = person; // does as well
};
// A person may have several rows, and all of them fall with him: losing Dalia ends three errands,
// losing Mirren two.
constexpr Errand Errands[] = {
    {Objective::FindDrawing, Person::Tom},
    {Objective::FindCrank, Person::Reeve},
    {Objective::SpeakWithAbbot, Person::Mirren},
    {Objective::BringPassport, Person::Mirren},
    {Objective::BringTelegram, Person::Dunn},
    {Objective::SpeakWithDalia, Person::Dalia},
    {Objective::FindScout, Person::Dalia},
    {Objective::TellDaliaOfScout, Person::Dalia},
    {Objective::RemoveGuardsQuietly, Person::Brisk, Person::Jute},
};

// Somebody who is gone and somebody who is here but blames the player are alike to an errand:
// neither will take the word.
bool StillListens(int32_t person) {
    const Character* character = Story().FindCharacter(person);
    return character && !BlamesPlayer(*character);
}

} // namespace

// What thing and item mean depends on the deed. With PersonLost the thing must be a character, as
// its person is read without a check.
void ObjectiveTracker::OnDeed(Deed deed, Entity& thing, Entity* doer, int32_t item) {
    switch (deed) {
    case Deed::DoorUsed: return UseDoor(thing, doer);
    case Deed::LockTried: return TryLock(*Player(), thing, item);
    case Deed::Unlocked: return Unlock(item);
    case Deed::PersonLost: return GiveUpErrandsTo(ToCharacter(&thing)->person);
    case Deed::ItemTaken:
        if (item == ItemIndex::VaultKey) CompleteObjective(Objective::FindVaultKey);
        // Whoever holds the signet counts as having been in the strongroom, however he got it.
        if (item == ItemIndex::Signet) CompleteObjective(Objective::EnterStrongroom);
        return;
    case Deed::ItemGiven:
        for (const MissingPart& part : MissingParts) {
            if (part.item != item || part.chapter != Level().chapter) continue;
            // Set before the objective is completed, because the flag's own case starts that
            // objective and would otherwise come after its end.
            Story().SetStoryFlag(part.seen);
            CompleteObjective(part.objective);
            Progress().MarkJournalLine(0); // or it would go on asking for the part
        }
        return;
    case Deed::CounterUsed:
        if (Is(thing, StoryThing::ReadingRoomLock)) CompleteObjective(Objective::OpenReadingRoom);
        return;
    case Deed::VolumeTouched:
        if (Is(thing, StoryThing::MastRoom)) UnlockedAchievements().UnlockAchievement(Achievement::FoundHiddenPlace);
        if (Is(thing, StoryThing::ReadingRoomShelf)) StartObjective(Objective::OpenReadingRoom);
        // Goes through the flag, whose case starts and completes the search of the store.
        if (Is(thing, StoryThing::PaymastersStore)) Story().SetStoryFlag(CopperFlag::SawStore);
        return;
    default: return;
    }
}

void ObjectiveTracker::StartErrand(uint64_t id) {
    // GiveUpErrandsTo marks errands as failed before they begin. If Mirren is lost first, bit 0x40
    // of SpeakWithAbbot is set, and a later refusal starts nothing.
    if (!(masks.failedMask & id)) StartObjective(id);
}

void ObjectiveTracker::GiveUpErrandsTo(int32_t person) {
    for (const Errand& errand : Errands) {
        const bool isHis = person == errand.person || person == errand.deputy;
        // One listener is enough to keep the errand: if Brisk is lost while Jute still listens,
        // RemoveGuardsQuietly goes on.
        if (!isHis || StillListens(errand.person) || StillListens(errand.deputy)) continue;
        FailObjective(errand.objective);
        // What was completed keeps its success. With SpeakWithAbbot (0x40) completed and
        // BringPassport (0x400) not begun, losing Mirren adds only 0x400.
        masks.failedMask |= errand.objective & ~masks.completedMask; // also one that hasn't begun
    }
}

void ObjectiveTracker::UseDoor(Entity& door, Entity* user) {
    const bool isByOthers = user && !user->isPlayer; // which helps whoever looks for a way in
    const auto complete = [&](auto objective) {
        // The player, or a door used by nobody, completes the objective even if it hasn't begun.
        // Other characters complete it only while it is active.
        if (!isByOthers || IsActive(objective)) CompleteObjective(objective);
    };
    if (Is(door, StoryThing::Strongroom)) complete(Objective::EnterStrongroom);
    if (Is(door, StoryThing::BellHouseBackDoor)) complete(Objective::EnterBellHouse);
    // What follows notes what the player himself has done; a use by others or by nobody ends here.
    if (!user || isByOthers) return;
    // TryLock asks for this flag, so that the locked front door doesn't send him looking for a way
    // in that he has already found.
    if (Is(door, StoryThing::BellHouseBackDoor)) Story().SetStoryFlag(BirchFlag::EnteredBellHouse);
    if (Is(door, StoryThing::SwitchLocker)) door.label.clear(); // the switch leaves it alone from now on
}

void ObjectiveTracker::TryLock(PlayerCharacter& player, const Entity& locked, int32_t key) {
    // A key of 0 names no key, so the objective is to get inside and not to find something that
    // fits.
    if (key == 0 && Is(locked, StoryThing::Strongroom)) StartObjective(Objective::EnterStrongroom);
    if (key == 0 && Is(locked, StoryThing::BellHouseFrontDoor) && !HasAll(player, BirchFlag::EnteredBellHouse))
        StartObjective(Objective::EnterBellHouse);
    // The key alone isn't enough to know which objective is meant, so the chapter must fit as
    // well. Unlock asks the same for this key.
    if (key == ItemIndex::RedKey && Level().chapter == AmberChapter::Number)
        StartObjective(Objective::FindLedgerRoomKey);
    if (key == ItemIndex::GateKey && Level().chapter == CopperChapter::Number) StartObjective(Objective::FindWorksKey);
    constexpr int32_t knowsKey = FjordFlag::SawBrassLock | FjordFlag::BoughtBrassKey; // it may be used up by now
    // Either flag is enough to hold the search back. The first one is set right here, so that
    // trying the lock again doesn't start the search anew.
    if (key == ItemIndex::BrassKey && !(player.storyFlags & knowsKey)) {
        Story().SetStoryFlag(FjordFlag::SawBrassLock);
        StartObjective(Objective::FindBrassKey);
    }
}

void ObjectiveTracker::Unlock(int32_t key) {
    if (key == ItemIndex::RedKey && Level().chapter == AmberChapter::Number)
        CompleteObjective(Objective::FindLedgerRoomKey);
    if (key == ItemIndex::GateKey) {
        for (StoryThing thing : {StoryThing::TelegramLocker, StoryThing::CashLocker}) // one key for both
            if (Entity* locker = Find(thing)) locker->interaction.lockCode = 0;
        CompleteObjective(Objective::FindWorksKey);
    }
    if (key == ItemIndex::BrassKey) CompleteObjective(Objective::FindBrassKey);
}
