#include "story/StoryProgress.h"

#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/MapDescriptor.h"
#include "entities/PlayerClient.h"
#include "entities/StoryFlags.h"
#include "story/objectives/Achievements.h"
#include "story/objectives/KeepsakeTracker.h"
#include "story/objectives/ObjectiveTracker.h"
#include "story/StoryTimers.h"
#include "world/CharacterRelations.h"
#include "world/EntityWorld.h"

#include <vector>

namespace {

// The story flags that open the entries of each chapter's journal, in the order of its texts. The first one is always
// open.
const std::vector<int32_t> JournalFlags[] = {
    {0, Chapter1Flag::CrakeAskedForCoin, Chapter1Flag::MetTrader, Chapter1Flag::MetLane, Chapter1Flag::FoundLanding,
     Chapter1Flag::HeardOfOfficer, Chapter1Flag::MetIvo, Chapter1Flag::MetReeve, Chapter1Flag::FoundShip,
     Chapter1Flag::FoundWallWalk, Chapter1Flag::TomAskedForDrawing, Chapter1Flag::ReeveMadeKey,
     Chapter1Flag::TomOpenedStore},
    {0, Chapter2Flag::WasRefused, Chapter2Flag::HeardOfBellHouse, Chapter2Flag::HeardOfBellringers,
     Chapter2Flag::AbbotGaveKey, Chapter2Flag::NoviceAskedForMoney, Chapter2Flag::SawNovice,
     Chapter2Flag::MachinesLackCoil},
    {0, Chapter3Flag::SentToPaymaster, Chapter3Flag::HeardOfStore, Chapter3Flag::SentToDunn,
     Chapter3Flag::MillLacksFuse, Chapter3Flag::HeardOfDunn, Chapter3Flag::ToveJoined, Chapter3Flag::FoundTelegram,
     Chapter3Flag::DunnGaveKey},
    {0, Chapter4Flag::SawRaiders, Chapter4Flag::HeardOfSand, Chapter4Flag::MetDalia, Chapter4Flag::HeardOfDalia,
     Chapter4Flag::HeardOfCistern, Chapter4Flag::HeardOfTemple, Chapter4Flag::FaridAgrees,
     Chapter4Flag::DaliaAwaitsNews, Chapter4Flag::FaridDiedUnknown, Chapter4Flag::FaridDied,
     Chapter4Flag::DaliaGaveKey},
    {0, Chapter5Flag::MetKeepers, Chapter5Flag::HeardOfValveHandle, Chapter5Flag::FoundObservatory},
    {0, Chapter6Flag::MetPrisoners, Chapter6Flag::HeardOfBrassKey, Chapter6Flag::HeardOfLift,
     Chapter6Flag::MetVillagers, Chapter6Flag::GuardsHeardShot},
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
    if (!player.isPlayer || (player.Client().persistent.storyFlags & flag)) return;
    player.Client().persistent.storyFlags |= flag;
    player.storyFlags = player.Client().persistent.storyFlags;
    if (MarkJournalLine(flag)) ShowJournalSign();
    Objectives().OnStoryFlag(player, Level().chapter, flag);
}

void StoryProgress::ForgetFlags(Character& player, int32_t flags) {
    player.storyFlags = player.Client().persistent.storyFlags &= ~flags;
}

bool StoryProgress::MarkJournalLine(int32_t flag) {
    bool isNew = false;
    for (JournalEntry& line : Journal()) {
        line.isCurrent = line.flagMask == flag;
        isNew |= line.isCurrent;
    }
    return isNew;
}

void StoryProgress::ResetJournal() {
    for (auto& journal : journals)
        for (JournalEntry& line : journal)
            line.isCurrent = false;
}

void StoryProgress::ShowJournalSign() {
    if (Entity* running = World().FindNextByKind(0, JournalSign::Kind)) World().Free(*running);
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
    Awards().UnlockAchievement(achievement);
}
