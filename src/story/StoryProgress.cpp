#include "story/StoryProgress.h"

#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "entities/StoryFlags.h"
#include "story/objectives/Achievements.h"
#include "story/objectives/KeepsakeTracker.h"
#include "story/objectives/ObjectiveTracker.h"
#include "story/StoryTimers.h"
#include "world/CharacterRelations.h"
#include "world/EntityWorld.h"

#include <algorithm>
#include <vector>

namespace {

// The story flags that open the entries of each chapter's journal, in the order of its texts. The first one is always
// open.
const std::vector<int32_t> JournalFlags[] = {
    {0, AmberFlag::CrakeAskedForCoin, AmberFlag::MetTrader, AmberFlag::MetLane, AmberFlag::FoundLanding,
     AmberFlag::HeardOfOfficer, AmberFlag::MetIvo, AmberFlag::MetReeve, AmberFlag::FoundShip, AmberFlag::FoundWallWalk,
     AmberFlag::TomAskedForDrawing, AmberFlag::ReeveMadeKey, AmberFlag::TomOpenedStore},
    {0, BirchFlag::WasRefused, BirchFlag::HeardOfBellHouse, BirchFlag::HeardOfBellringers, BirchFlag::AbbotGaveKey,
     BirchFlag::NoviceAskedForMoney, BirchFlag::SawNovice, BirchFlag::MachinesLackCoil},
    {0, CopperFlag::SentToPaymaster, CopperFlag::HeardOfStore, CopperFlag::SentToDunn, CopperFlag::MillLacksFuse,
     CopperFlag::HeardOfDunn, CopperFlag::ToveJoined, CopperFlag::FoundTelegram, CopperFlag::DunnGaveKey},
    {0, DuneFlag::SawRaiders, DuneFlag::HeardOfSand, DuneFlag::HeardOfDalia, DuneFlag::MetDalia,
     DuneFlag::HeardOfCistern, DuneFlag::HeardOfTemple, DuneFlag::FaridAgrees, DuneFlag::DaliaAwaitsNews,
     DuneFlag::FaridDiedUnknown, DuneFlag::FaridDied, DuneFlag::DaliaGaveKey},
    {0, EmberFlag::MetKeepers, EmberFlag::HeardOfValveHandle, EmberFlag::FoundObservatory},
    {0, FjordFlag::MetPrisoners, FjordFlag::HeardOfBrassKey, FjordFlag::HeardOfLift, FjordFlag::MetVillagers,
     FjordFlag::GuardsHeardShot},
};

} // namespace

StoryProgress::StoryProgress() {
    for (size_t chapter = 0; chapter < ChapterCount; ++chapter) {
        for (size_t row = 0; row < JournalFlags[chapter].size(); ++row)
            journals[chapter][row].flagMask = JournalFlags[chapter][row];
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
    return std::span(journals[chapter]).first(JournalFlags[chapter].size());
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
