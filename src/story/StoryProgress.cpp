#include "story/StoryProgress.h"

#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "entities/StoryFlags.h"
#include "story/objectives/Achievements.h"
#include "story/objectives/KeepsakeTracker.h"
#include "story/objectives/Objective.h"
#include "story/objectives/ObjectiveTracker.h"
#include "story/StoryTimers.h"
#include "world/CharacterRelations.h"
#include "world/EntityWorld.h"

#include <algorithm>
#include <vector>

namespace {

struct JournalRow {
    int32_t flag = 0;       // opens it
    uint64_t objective = 0; // ends it, done or failed
};

// In the order of the journal's texts. The first row of each chapter is always open.
const std::vector<JournalRow> JournalRows[] = {
    {{},
     {AmberFlag::CrakeAskedForCoin},
     {AmberFlag::MetTrader, Objective::BringLedger},
     {AmberFlag::MetLane},
     {AmberFlag::FoundLanding},
     {AmberFlag::HeardOfOfficer, Objective::FindSignet},
     {AmberFlag::MetIvo},
     {AmberFlag::MetReeve, Objective::FindCrank},
     {AmberFlag::FoundShip, Objective::FindSignet},
     {AmberFlag::FoundWallWalk},
     {AmberFlag::TomAskedForDrawing, Objective::FindDrawing},
     {AmberFlag::ReeveMadeKey, Objective::FindLedgerRoomKey},
     {AmberFlag::TomOpenedStore}},
    {{},
     {BirchFlag::WasRefused, Objective::SpeakWithAbbot},
     {BirchFlag::HeardOfBellHouse, Objective::EnterBellHouse},
     {BirchFlag::HeardOfBellringers},
     {BirchFlag::AbbotGaveKey},
     {BirchFlag::NoviceAskedForMoney},
     {BirchFlag::SawNovice},
     {BirchFlag::MachinesLackCoil}},
    {{},
     {CopperFlag::SentToPaymaster},
     {CopperFlag::HeardOfStore, Objective::SearchStore},
     {CopperFlag::SentToDunn},
     {CopperFlag::MillLacksFuse, Objective::ReplaceFuse},
     {CopperFlag::HeardOfDunn},
     {CopperFlag::ToveJoined},
     {CopperFlag::FoundTelegram, Objective::BringTelegram},
     {CopperFlag::DunnGaveKey}},
    {{},
     {DuneFlag::SawRaiders},
     {DuneFlag::HeardOfSand},
     {DuneFlag::HeardOfDalia, Objective::SpeakWithDalia},
     {DuneFlag::MetDalia, Objective::FindScout},
     {DuneFlag::HeardOfCistern},
     {DuneFlag::HeardOfTemple},
     {DuneFlag::FaridAgrees, Objective::TellDaliaOfScout},
     {DuneFlag::DaliaAwaitsNews, Objective::TellDaliaOfScout},
     {DuneFlag::FaridDiedUnknown},
     {DuneFlag::FaridDied},
     {DuneFlag::DaliaGaveKey}},
    {{},
     {EmberFlag::MetKeepers},
     {EmberFlag::HeardOfValveHandle, Objective::ReturnValveHandle},
     {EmberFlag::FoundObservatory, Objective::ReplaceCoil}},
    {{},
     {FjordFlag::MetPrisoners, Objective::RemoveGuardsQuietly},
     {FjordFlag::HeardOfBrassKey, Objective::FindBrassKey},
     {FjordFlag::HeardOfLift},
     {FjordFlag::MetVillagers, Objective::RemoveGuardsQuietly},
     {FjordFlag::GuardsHeardShot}},
};

} // namespace

StoryProgress::StoryProgress() {
    for (size_t chapter = 0; chapter < ChapterCount; ++chapter) {
        for (size_t row = 0; row < JournalRows[chapter].size(); ++row) {
            journals[chapter][row].flagMask = JournalRows[chapter][row].flag;
            journals[chapter][row].objective = JournalRows[chapter][row].objective;
        }
        journals[chapter].front().isCurrent = true;
    }
}

Chapter& StoryProgress::Now() {
    Chapter* const chapters[] = {&first, &second, &third, &fourth, &fifth, &sixth};
    const auto number = static_cast<size_t>(Level().chapter);
    return number >= 1 && number <= ChapterCount ? *chapters[number - 1] : usual;
}

// --- Flags and journal

std::span<JournalEntry> StoryProgress::Journal() {
    if (Level().chapter < 1 || Level().chapter > static_cast<int32_t>(ChapterCount)) return {};
    auto chapter = static_cast<size_t>(Level().chapter - 1);
    return std::span(journals[chapter]).first(JournalRows[chapter].size());
}

void StoryProgress::SetStoryFlag(Character& player, int32_t flag) {
    if (!player.isPlayer || (player.Record().carried.storyFlags & flag)) return;
    player.Record().carried.storyFlags |= flag;
    player.storyFlags = player.Record().carried.storyFlags;
    if (MarkJournalLine(flag)) ShowJournalSign();
    Objectives().OnStoryFlag(player, Level().chapter, flag);
}

void StoryProgress::ForgetFlags(Character& player, int32_t flags) {
    player.storyFlags = player.Record().carried.storyFlags &= ~flags;
}

bool StoryProgress::MarkJournalLine(int32_t flag) {
    bool isNew = false;
    for (JournalEntry& line : Journal()) {
        line.isCurrent = line.flagMask == flag;
        isNew |= line.isCurrent;
    }
    return isNew;
}

int32_t StoryProgress::CurrentJournalFlag() {
    const auto journal = Journal();
    const auto current = std::ranges::find(journal, true, &JournalEntry::isCurrent);
    return current == journal.end() ? 0 : current->flagMask;
}

void StoryProgress::ResetJournal() {
    for (auto& journal : journals)
        for (JournalEntry& line : journal)
            line.isCurrent = false;
}

void StoryProgress::ShowJournalSign() {
    if (Entity* running = World().FindByKind(JournalSign::Kind)) World().Free(*running);
    World().Create<JournalSign>();
    ShowInHud({.kind = HudEventKind::StoryStep});
}

Character* StoryProgress::FindCharacter(int32_t person) const {
    Character* found = nullptr;
    Relations().ForEachParticipant([&](Character& entity) {
        if (!found && entity.person == person) found = &entity;
    });
    bool isThere = found && found->isActive && found->IsActor() && found->IsAlive();
    return isThere ? found : nullptr;
}

// --- Deeds

void StoryProgress::OnDeed(Deed deed, Entity& thing, Entity* doer, int32_t item) {
    Keepsakes().OnDeed(deed, thing, doer, item);
    Objectives().OnDeed(deed, thing, doer, item);
}

void StoryProgress::OnStoryEvent(StoryEvent event) {
    Objectives().OnStoryEvent(event);
}

void StoryProgress::Unlock(uint64_t achievement) {
    UnlockedAchievements().UnlockAchievement(achievement);
}
